#include "ide/editor/TextSearch.h"
#include "ide/editor/SearchResultAndOutput.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

#include <ctime>

namespace {

QStringList Lines(const TSearchResultAndOutput &hits) {
    QStringList lines;
    for (auto &item : hits.Items())
        lines << item.Text;
    return lines;
}

TEST(TextSearch, AddsOneResultForEachHit) {
    static const struct {
        TTextSearch Search;
        const char *Text;
        QStringList Lines;
    } Cases[] = {
        {{"PORTA"},
         "x\r\n\tporta PORTA\ry\nPORTAB",
         {"f(2): \tporta PORTA", "f(2): \tporta PORTA", "f(4): PORTAB"}},
        {{"PORTA", true}, "porta\nPORTA", {"f(2): PORTA"}},
        {{"PORTA", false, true}, "PORTAB\n_porta\n\"porta\"", {"f(3): \"porta\""}},
        {{"count", false, true}, "计数count\n计数（count）加一", {"f(2): 计数（count）加一"}},
        {{"a->b", false, true}, "xa->b a->b", {"f(1): xa->b a->b"}},
        {{"aa"}, "aaaaa", {"f(1): aaaaa", "f(1): aaaaa"}},
        {{""}, "a", {}},
    };
    for (auto &c : Cases) {
        TSearchResultAndOutput hits;
        c.Search.FindInText(c.Text, "/p/f", "f", hits);
        EXPECT_EQ(Lines(hits), c.Lines) << c.Text;
    }
}

TEST(TextSearch, StopsAtMissingFile) {
    QTemporaryDir folder;
    QString file = folder.filePath("a):b.c");
    ASSERT_TRUE(WriteFile(file, "one\ntwo"));
    TSearchResultAndOutput hits;
    EXPECT_EQ(TTextSearch{"two"}.FindInFiles({file}, hits), "");
    ASSERT_EQ(hits.Items().size(), 1u);
    EXPECT_EQ(hits.Items()[0].FileName, file);
    EXPECT_EQ(hits.Items()[0].Line, 2);
    const QString missing = folder.filePath("missing.c");
    EXPECT_EQ(TTextSearch{"two"}.FindInFiles({missing, file}, hits), missing);
}

// The release build needs less than half a second. The limit is higher, because the sanitizers of the test
// build slow the search down. std::clock() does not include the time that other programs use.
TEST(TextSearch, SearchesLargeProjectQuickly) {
    QTemporaryDir folder;
    QStringList files;
    const QByteArray content =
        QByteArray("        movwf   counter     ; and on with the next digit\n").repeated(1000);
    for (int i = 0; i < 200; ++i) {
        files << folder.filePath(QString("%1.asm").arg(i));
        ASSERT_TRUE(WriteFile(files.back(), content + "needle\n"));
    }
    const std::clock_t start = std::clock();
    TSearchResultAndOutput hits;
    EXPECT_EQ(TTextSearch{"Needle"}.FindInFiles(files, hits), "");
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 4);
    EXPECT_EQ(hits.Items().size(), 200u);
}

} // namespace
