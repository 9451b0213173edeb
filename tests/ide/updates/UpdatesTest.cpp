#include "ide/updates/ProductPage.h"
#include "ide/updates/UpdateQuery.h"
#include "ide/updates/VersionList.h"
#include "platform/Files.h"
#include "platform/IniFile.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(ProductPage, FindsTheVersionInTheFileName) {
    const struct {
        QString Page, Version;
    } cases[] = {
        {"<a href=\"/get/Zentra_IDEVersionV203Build06.exe\">Zentra_IDEVersionV203Build06.exe</a>", "203.06"},
        {"Zentra_IDE\n<td>x.exe</td>\n<a href=\"?id=7\">Zentra_IDEVersionV2.06Build0012.exe</a>",
         "2.06.0012"},
        {"Zentra_IDE for everybody: Zentra_IDE/Zentra_IDEVersionV203Build06.exe</a>", "203.06"},
        {"<h1>Zentra_IDE</h1>", ""},
        {"<a href=\"Zentra_IDEVersionV203Build06.exe\">Get it</a>", ""},
        {"", ""}};
    for (const auto &[page, version] : cases)
        EXPECT_EQ(ScanProductPage(page), version);
    EXPECT_TRUE(IsNewerVersion("203.06", "203.05"));
    EXPECT_TRUE(IsNewerVersion("2.10", "2.9.9.9"));
    EXPECT_FALSE(IsNewerVersion("203.05", "203.05"));
    EXPECT_FALSE(IsNewerVersion("", "1.0.0.0"));
    EXPECT_FALSE(IsNewerVersion("100.00", "1.0.0.0"));
    EXPECT_TRUE(IsNewerVersion("100.01", "1.0.0.0"));
    EXPECT_TRUE(IsNewerVersion("2.0.0.0", "100.00"));
}

TEST(UpdateQuery, IsDueAfter30DaysAndShownAgainAfter60) {
    const QDate today(2026, 3, 31);
    const struct {
        QString Begin, NoShow;
        bool IsDue, IsSuppressed;
        QString NewBegin, NewNoShow;
    } cases[] = {{"", "", false, false, "2026-03-31", "FALSE"},
                 {"2026-03-02", "TRUE", false, true, "2026-03-02", "TRUE"},
                 {"2026-03-01", "FALSE", true, false, "2026-03-01", "FALSE"},
                 {"2026-01-31", "TRUE", true, true, "2026-01-31", "TRUE"},
                 {"2026-01-30", "TRUE", true, false, "2026-03-01", "FALSE"}, // the question is shown again
                 {"31/1/26", "TRUE", false, false, "", "FALSE"}};
    QTemporaryDir folder;
    const QString settings = folder.filePath("default.ini");
    for (const auto &[begin, noShow, isDue, isSuppressed, newBegin, newNoShow] : cases) {
        SCOPED_TRACE(begin.toStdString());
        ASSERT_TRUE(
            WriteFile(settings, QString("[UpdateQuery]\nUpdateDate=%1\nNoShow=%2\n[Font]\nFontSize=9\n")
                                    .arg(begin, noShow)
                                    .toUtf8()));
        const TUpdateQueryState state = ReadUpdateQueryState(settings, today);
        EXPECT_EQ(state.IsDue, isDue);
        EXPECT_EQ(state.IsSuppressed, isSuppressed);
        EXPECT_EQ(TIniFile(settings).ReadString("UpdateQuery", "UpdateDate"), newBegin);
        EXPECT_EQ(TIniFile(settings).ReadString("UpdateQuery", "NoShow"), newNoShow);
    }
    EXPECT_TRUE(WriteUpdateQueryNoShow(settings, true));
    EXPECT_EQ(TIniFile(settings).ReadString("UpdateQuery", "NoShow"), "TRUE");
    EXPECT_EQ(TIniFile(settings).ReadInteger("Font", "FontSize", 0), 9);
    EXPECT_FALSE(ReadUpdateQueryState(folder.filePath("none/default.ini"), today).IsDue);
}

TEST(VersionList, ReadsItemsAndCreatesTheRequest) {
    QTemporaryDir folder;
    const QString path = folder.filePath("VersionList.ini");
    const struct {
        QByteArray Content;
        int Items; // -1: the file cannot be read
    } cases[] = {{"", -1},
                 {"<List>", -1},
                 {"<?xml version=\"1.0\"?><List/>", 0},
                 {"<List><Item><Name>a</Name><Id/></Item></List>", -1},
                 {"<List><Item><Name>a</Name><Id>P&amp;Q</Id><Ver>2.7</Ver><Build>31</Build></Item>"
                  "<Item><Name>b</Name></Item></List>",
                  2}};
    EXPECT_FALSE(ReadVersionList(path));
    for (const auto &[content, items] : cases) {
        ASSERT_TRUE(WriteFile(path, content));
        const auto list = ReadVersionList(path);
        EXPECT_EQ(list ? int(list->size()) : -1, items) << content.toStdString();
    }
    EXPECT_EQ(UpdateRequest(ReadVersionList(path)->first(), "https://maker.example/"),
              "<?xml version=\"1.0\" encoding=\"utf-8\" ?>"
              "<soap:Envelope xmlns:xsi='http://www.w3.org/2001/XMLSchema-instance'"
              "  xmlns:xsd='http://www.w3.org/2001/XMLSchema'"
              "  xmlns:soap='http://schemas.xmlsoap.org/soap/envelope/' >"
              "<soap:Body><GetNewFiles2 xmlns='https://maker.example/'><clientXmlstr>"
              "&lt;?xml version='1.0' encoding='utf-8'?&gt;\n &lt;root&gt;\n &lt;oldFileInfo&gt;"
              "\n  &lt;progid&gt;P&amp;amp;Q&lt;/progid&gt; "
              "\n  &lt;verno&gt;2.7&lt;/verno&gt; "
              "\n  &lt;buildno&gt;31&lt;/buildno&gt;"
              "\n &lt;/oldFileInfo&gt; \n &lt;/root&gt; \n"
              "</clientXmlstr></GetNewFiles2></soap:Body></soap:Envelope>");
}
