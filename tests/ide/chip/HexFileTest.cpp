#include "ide/chip/HexFile.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tools/common/HexRecord.h"

#include <QTemporaryDir>

TEST(HexFile, ReadsImagesAndReportsErrors) {
    const QByteArray word1000 = HexWordRecord(0x1000, 0x3412).c_str();
    const QByteArray low = ":0400080001020304EA", blank("\xFF\x3F\xFF\x3F\xFF\x3F\xFF\x3F", 8);
    const QByteArray image = blank + "\x01\x02\x03\x04";
    struct {
        QByteArray content;
        QString message;
        qsizetype size;
        QByteArray tail;
    } cases[] = {
        {low, "", 12, image},
        {low + "\r:00000001FF\r" + word1000, "", 12, image},
        {word1000 + "\r\n" + low, "", 0x2002, "\x12\x34"}, // the highest address determines the size
        {HexWordRecord(0x9000, 0).c_str(), "Hex address over range, line: 1", 0, ""},
        {":04FFFE0001020304F5", "Hex address over range, line: 1", 0, ""},
        {":020000040000FA\n" + low, "", 12, image},
        {low + "\n:020000040001F9\n" + low, "Hex address over range, line: 2", 12, image},
        {low + " ", "Hex format error, line: 1", 0, ""},
        {low + "\n\n:0400080001020304EB", "Hex line checksum error, line: 3", 12, image},
        {"x" + low, "Hex has incorrect start symbol, line: 1", 0, ""},
    };
    QTemporaryDir folder;
    for (auto &c : cases) {
        QString path = folder.filePath("a.HEX");
        ASSERT_TRUE(WriteFile(path, c.content));
        TScriptedDialogs dialogs;
        THexFile file;
        file.Stream = "old";
        EXPECT_EQ(file.Open(path), c.message.isEmpty());
        EXPECT_EQ(dialogs.Said.join('|'), c.message) << c.content.toStdString();
        EXPECT_EQ(file.Stream.size(), c.size) << c.content.toStdString();
        EXPECT_TRUE(file.Stream.endsWith(c.tail)) << c.content.toStdString();
    }
}

TEST(HexFile, ReadsRawImagesUnchanged) {
    QTemporaryDir folder;
    TScriptedDialogs dialogs;
    THexFile file;
    ASSERT_TRUE(WriteFile(folder.filePath("a.BIN"), "raw") && WriteFile(folder.filePath("a.txt"), "text"));
    file.Open(folder.filePath("a.BIN"));
    file.Open(folder.filePath("a.txt"));
    file.Open(folder.filePath("b.hex"));
    EXPECT_EQ(file.Stream, "raw");
    EXPECT_EQ(dialogs.Said, QStringList({"File format not supported.", "File is not exists."}));
    EXPECT_TRUE(file.CheckLineSum(":00000001FF"));
    EXPECT_FALSE(file.CheckLineSum(":00000001FE"));
}
