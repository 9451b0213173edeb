#include "ide/chip/EncipheredXml.h"
#include "ide/chip/BinFile.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QFileInfo>
#include <QStringEncoder>
#include <QTemporaryDir>

static const QByteArray Password = "123456789012345678901234567890123456";
static const QByteArray InGb2312 = "Rlw1X6q+KsKz+fGSRsSq8qos52WSdG0cQLWK1zAwbt7Ps8UgIylPteV4zLueR3tZ";
static const QByteArray InUtf8 = "hzS+uoWk/ynNprLKsaKRrWyvEzmJFzPHof/OlT8bB7qxyBbkPX4tOC9LLdkelfe5"
                                 "bL625CsEDLofOwoPYAk/Pw==";

static QByteArray File(const QByteArray &content, const QByteArray &encoding = "utf-8") {
    return "<?xml version=\"1.0\" encoding=\"" + encoding + "\"?>\r\n<x a=\"1\">" + content + "</x>";
}

static QByteArray Wide(const QByteArray &text) {
    return "\xFF\xFE" + QByteArray(QStringEncoder("UTF-16LE")(QString::fromLatin1(text)));
}

TEST(EncipheredXml, OnlyIntactFilesAreDecrypted) {
    QByteArray broken = InUtf8;
    for (qsizetype i = 7; i < broken.size(); i += 9)
        broken.insert(i, "\r\n");
    struct {
        const char *what;
        QByteArray file;
        bool isReadable;
    } cases[] = {
        {"one line", File(InUtf8), true},
        {"many lines", File("\n " + broken + " \n"), true},
        {"an unfinished group at the end", File(InUtf8 + "QQ"), true},
        {"UTF-16", Wide(File(InUtf8, "UTF-16")), true},
        {"UTF-8 with a mark", "\xEF\xBB\xBF" + File(InUtf8), true},
        {"another encoding inside", File(InGb2312, "gb2312"), true},
        {"another encoding than declared", File(InGb2312), false},
        {"an unknown encoding", File(InUtf8, "x-none"), false},
        {"cut text", File(InUtf8.left(64)), false},
        {"cut file", File(InUtf8).chopped(3), false},
        {"altered text", File("A" + InUtf8.mid(1)), false},
        {"a plain file", File("<Chip/>"), false},
        {"two runs of text", File(InUtf8 + "<!-- -->" + InUtf8), false},
        {"blanks", File(" \r\n"), false},
        {"nothing", "", false},
    };
    for (auto &c : cases) {
        auto document = DecipherXml(c.file, Password);
        ASSERT_EQ(document.has_value(), c.isReadable) << c.what;
        if (!document) continue;
        QDomElement root = document->documentElement();
        EXPECT_EQ(root.tagName() + root.attribute("Size") + root.text(), QString("Chip2\u9AD8")) << c.what;
        EXPECT_EQ(document->childNodes().at(1), root) << c.what;
    }
    EXPECT_FALSE(DecipherXml(File(InUtf8), "1" + Password.mid(2)));
    EXPECT_TRUE(DecipherXml(EncipherXml("<Chip/>", Password), Password));
    const QByteArray ofWindows = EncipherXml("<Chip>\xE9\x46</Chip>", Password).replace("UTF-8", "GB2312");
    EXPECT_TRUE(DecipherXml(ofWindows, Password));
}

TEST(EncipheredXml, WritesADecryptedCopy) {
    QTemporaryDir folder;
    qputenv("ZENTRA_HOME", folder.path().toUtf8());
    QString path = folder.filePath("a.b/ui.xml");
    ASSERT_TRUE(QDir(folder.path()).mkdir("a.b"));
    ASSERT_TRUE(WriteFile(path, File(InGb2312, "gb2312")));
    EXPECT_EQ(TBinFile::DecryptXmlFile(path), "") << "the file with the password is missing";

    ASSERT_TRUE(WriteFile(folder.filePath("ChipFiles.ini"), "[ChipFiles]\nPassword=" + Password + "\n"));
    QString copy = TBinFile::DecryptXmlFile(path);
    EXPECT_EQ(copy, folder.filePath("a.b/ui_Dec.xml"));
    QDomDocument document;
    ASSERT_TRUE(document.setContent(*ReadFile(copy)));
    EXPECT_EQ(document.documentElement().text(), QString("\u9AD8"));

    ASSERT_TRUE(QFile::remove(copy) && WriteFile(path, "<x><Chip/></x>"));
    EXPECT_EQ(TBinFile::DecryptXmlFile(path), "");
    EXPECT_EQ(TBinFile::DecryptXmlFile(folder.filePath("none.xml")), "");
    EXPECT_FALSE(QFileInfo::exists(copy));
}
