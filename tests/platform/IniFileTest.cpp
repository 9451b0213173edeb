#include "platform/IniFile.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(IniFile, IgnoresCaseAndReturnsDefaultsForInvalidValues) {
    QTemporaryDir folder;
    QString path = folder.filePath("a.ini");
    ASSERT_TRUE(WriteFile(path, "stray\n; FontSize=1\n[Font]\nfontsize = 12\nHex=0x10\nDollar=$10\nName=a=b\n"
                                "Broken=abc\nEmpty=\nOn=1\nOff=0\n[Open\nx=1"));
    TIniFile file(path);
    EXPECT_EQ(file.ReadInteger("FONT", "FontSize", 0), 12);
    EXPECT_EQ(file.ReadInteger("Font", "Hex", 0), 16);
    EXPECT_EQ(file.ReadInteger("Font", "Dollar", 0), 16);
    EXPECT_EQ(file.ReadInteger("Font", "Broken", 7), 7);
    EXPECT_EQ(file.ReadInteger("Font", "Empty", 7), 7);
    EXPECT_EQ(file.ReadInteger("Font", "Missing", 7), 7);
    EXPECT_EQ(file.ReadString("Font", "Name"), "a=b");
    EXPECT_EQ(file.ReadString("Font", "Empty", "x"), "");
    EXPECT_TRUE(file.ReadBool("Font", "On", false));
    EXPECT_FALSE(file.ReadBool("Font", "Off", true));
    EXPECT_TRUE(file.ReadBool("Font", "Broken", true));
    EXPECT_EQ(file.ReadInteger("Open", "x", 0), 1);
}

TEST(IniFile, KeepsEverythingThatItDoesNotWrite) {
    QTemporaryDir folder;
    QString path = folder.filePath("a.ini");
    ASSERT_TRUE(WriteFile(path, "; mine\r\n[B]\r\nkey = old\r\nother=1\r\n\r\n[A]\r\nx=\xE9"));
    TIniFile file(path);
    file.WriteString("b", "KEY", "new\n[C]");
    file.WriteInteger("B", "Added", -3);
    file.WriteBool("New", "On", true);
    ASSERT_TRUE(file.Save());
    EXPECT_EQ(ReadFile(path),
              QByteArray("; mine\r\n[B]\r\nKEY=new [C]\r\nother=1\r\nAdded=-3\r\n\r\n[A]\r\nx=\xE9\r\n"
                         "[New]\r\nOn=1\r\n"));
    EXPECT_FALSE(TIniFile(folder.filePath("missing/a.ini")).Save());
    EXPECT_FALSE(TIniFile(folder.path()).Save());
}
