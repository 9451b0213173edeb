#include "ide/chip/CompilerOptions.h"
#include "platform/Files.h"
#include "platform/IniFile.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(CompilerOptions, HaveDefaultsOnlyIfTheFileExists) {
    QTemporaryDir folder;
    QString path = folder.filePath("CompilerSetting.ini");
    TCompilerOptions options;
    options.LoadFromFile(path);
    EXPECT_EQ(options.File_Tll, "");
    EXPECT_EQ(options.ROMPageSize, 0);

    ASSERT_TRUE(WriteFile(path, "[CML]\nROMPageSize=0x800\nNullCode=abc\nMine=1\n"));
    options.LoadFromFile(path);
    EXPECT_EQ(options.ROMPageSize, 2048);
    EXPECT_EQ(options.NullCode, 0x3FFF);
    EXPECT_EQ(options.File_Tll, "Falx.tll");

    options.Parmmeter = "-x";
    options.RAMbankEnd = 255;
    ASSERT_TRUE(options.SaveToFile(path));
    TCompilerOptions again;
    again.LoadFromFile(path);
    EXPECT_EQ(again.Parmmeter, "-x");
    EXPECT_EQ(again.RAMbankEnd, 255);
    TIniFile file(path);
    EXPECT_EQ(file.Keys("ICC").size() + file.Keys("IAS").size() + file.Keys("CML").size(), 27);
}
