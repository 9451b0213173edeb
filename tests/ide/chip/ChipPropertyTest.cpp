#include "ide/chip/ChipProperty.h"
#include "ide/chip/EncipheredXml.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QDir>
#include <QTemporaryDir>

static QString Describe(const TChipProperty &chip) {
    const TConfigObject &config = *chip.Config;
    QString text = QString("%1: %2 words, stack %3, %4 breakpoints, LCD %5 x %6\n")
                       .arg(chip.ChipName)
                       .arg(chip.RomSize)
                       .arg(chip.StackSize)
                       .arg(chip.BreakPoint)
                       .arg(config.SegMax)
                       .arg(config.ComMax);
    const std::pair<const char *, const TRegisterObject *> planes[] = {
        {"F1", chip.FPlane1.get()}, {"F2", chip.FPlane2.get()}, {"F3", chip.FPlane3.get()},
        {"F4", chip.FPlane4.get()}, {"R", chip.RPlane.get()},   {"EEPROM", chip.EEPROM.get()}};
    for (auto &[name, plane] : planes)
        if (plane->Size)
            text += QString("%1 %2-%3, %4 names; ")
                        .arg(name)
                        .arg(plane->StartAddress)
                        .arg(plane->Size - 1)
                        .arg(plane->Registers.size());
    text += QString("\n%1 bits:").arg(config.SYSCFGSize);
    for (const _CfgNode &field : config.ConfigBits) {
        int value = config.DefaultConfigValue >> field.StartBit & ((1 << field.BitCount) - 1);
        QString choice = "?";
        for (const _CfgOption &option : field.Options)
            if (option.Value == value) choice = option.Text;
        text += " " + field.Name + "=" + choice + ";";
    }
    return text;
}

TEST(ChipProperty, LoadsTheSampleChips) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    const std::pair<QString, QString> chips[] = {
        {"Corvo01",
         "Corvo01: 4096 words, stack 8, 8 breakpoints, LCD 20 x 4\n"
         "F1 0-127, 91 names; F2 32-127, 4 names; F3 32-127, 0 names; F4 32-127, 0 names; "
         "R 0-95, 37 names; EEPROM 0-127, 0 names; \n"
         "14 bits: PROTECT=Disable; XRSTE=Reset pin; LVR=3.1V, Always Enable; FIRC=2 MHz; WDTE=Disable; "
         "3V/5V Selection=5V; nREUSE=First time program; SUT=16 ms; SCKTYPE=Internal, 32 kHz;"},
        {"Corvo07",
         "Corvo07: 2048 words, stack 6, 4 breakpoints, LCD 0 x 0\n"
         "F1 0-127, 48 names; R 0-63, 18 names; \n"
         "15 bits: EVTMR=Stop; PROTECT=Disable; XRSTE=Reset pin; LVR=2.0V, LVR disable in STOP mode; "
         "FIRC=4 MHz; WDTE=Disable; MODE3V=5V; IRCF=0x10;"},
        {"Brant02",
         "Brant02: 4096 words, stack 8, 8 breakpoints, LCD 0 x 0\n"
         "F1 0-127, 63 names; F2 0-127, 15 names; F3 0-127, 5 names; F4 0-127, 4 names; "
         "R 0-63, 5 names; EEPROM 0-255, 0 names; \n"
         "16 bits: PROTECT=Disable; XRSTE=Reset pin; LVR=2.1V; PWRTE=Enable; FOSC=Internal oscillator; "
         "WDTE=Disable; 3V/5V Selection=5V; DBGPIN=Port; IRCF=0x10;"},
    };
    for (auto &[name, expected] : chips) {
        TScriptedDialogs dialogs;
        TChipProperty chip;
        EXPECT_TRUE(chip.Load(PROGRAM_FOLDER "/ChipList/" + name + ".ic"));
        EXPECT_EQ(dialogs.Said.join('|'), "");
        EXPECT_EQ(Describe(chip), expected);
    }
}

TEST(ChipProperty, ReportsUnreadableDescriptions) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    QByteArray password = ChipFilePassword(PROGRAM_FOLDER "/ChipFiles.ini");
    QByteArray whole = *ReadFile(PROGRAM_FOLDER "/ChipList/Corvo07.ic");
    QByteArray plain = "<Chip><ChipName>A</ChipName><RomSize/><FPlane1 Size=\"9\"><Header/></FPlane1></Chip>";
    const QString unreadable = "catch in TConfigObject::LoadFromFile";
    struct {
        const char *what;
        std::optional<QByteArray> file;
        QString message;
        int planeSize;
    } cases[] = {{"no file", {}, "", 0},
                 {"a cut file", whole.left(whole.size() / 2), unreadable, 0},
                 {"a plain file", plain, unreadable, 0},
                 {"a damaged configuration", EncipherXml(plain, password), unreadable + "\nA: RomSize", 9}};
    for (auto &c : cases) {
        QTemporaryDir folder;
        QString path = folder.filePath("a.ic");
        ASSERT_TRUE(!c.file || WriteFile(path, *c.file));
        TScriptedDialogs dialogs;
        TChipProperty chip;
        EXPECT_FALSE(chip.Load(path)) << c.what;
        EXPECT_EQ(dialogs.Said.join('|'), c.message) << c.what;
        EXPECT_EQ(chip.FPlane1->Size, c.planeSize) << c.what;
        EXPECT_TRUE(chip.FPlane4 && chip.EEPROM && chip.RPlane) << c.what;
        EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), c.file ? 1 : 0) << c.what;
    }
}
