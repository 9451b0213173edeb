#include "ide/editor/SearchResultAndOutput.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

namespace {

// Each item as "text|file|line".
QStringList Rows(const TSearchResultAndOutput &list) {
    QStringList rows;
    for (auto &item : list.Items())
        rows << item.Text + "|" + item.FileName + "|" + QString::number(item.Line);
    return rows;
}

TEST(SearchResultAndOutput, LinesLeadToTheirPlace) {
    static const struct {
        const char *Line, *Row;
        bool Place;
    } Cases[] = {
        {"main.c(12): error", "main.c(12): error|main.c|12", true},
        {"a(b) c(7): x", "a(b) c(7): x|a(b) c|7", true},
        {" \t b.c(5): e(6): f ", "b.c(5): e(6): f |b.c|5", true},
        {"note: nothing here", "note: nothing here|note: nothing here|0", false},
        {"): no place", "): no place|): no place|0", false},
        {"x): y(3): z", "x): y(3): z|x): y(3): z|0", false},
        {"", "||0", false},
    };
    for (auto &c : Cases) {
        TSearchResultAndOutput list;
        EXPECT_EQ(list.AddLine(c.Line), c.Place) << c.Line;
        EXPECT_EQ(Rows(list), QStringList(c.Row));
    }
}

TEST(SearchResultAndOutput, AFileGivesItsPlacesAndGroups) {
    QTemporaryDir folder;
    QString file = folder.filePath("errors.txt");
    ASSERT_TRUE(WriteFile(file, "[FILE]main.c\r\n   main.c(12): ERROR: x\r\nnote\n[FILE]x(3): y\n"));
    TSearchResultAndOutput list;
    EXPECT_TRUE(list.LoadFromFile(file));
    const QStringList rows{"main.c||-1", "main.c(12): ERROR: x|main.c|12", "x(3): y||-1",
                           "[FILE]x(3): y|[FILE]x|3"};
    EXPECT_EQ(Rows(list), rows);
    EXPECT_TRUE(list.LoadFromFile(file));
    EXPECT_EQ(Rows(list), rows + rows);
    EXPECT_FALSE(list.LoadFromFile(folder.filePath("missing.txt")));
}

TEST(SearchResultAndOutput, IsNeverOverfilled) {
    TSearchResultAndOutput list;
    for (size_t i = 0; i < TSearchResultAndOutput::Capacity + 2; ++i)
        list.AddPlace("a.c", "a.c", int(i), "");
    EXPECT_EQ(list.Items().size(), 65535u);
}

} // namespace
