#include "ide/chip/ConfigObject.h"
#include "ide/chip/ChipProperty.h"
#include "platform/Xml.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <functional>

static int Load(TConfigObject &config, const QByteArray &elements) {
    return config.LoadFromRoot(ReadXml("<Chip>" + elements + "</Chip>")->documentElement());
}

static QString Field(const QString &name, int startBit) {
    return QString("<F><Name>%1</Name><N>0</N><S>%2</S><C>1</C><F>True</F><Note>n</Note>"
                   "<!-- --><O value=\"0x02\"> Two </O></F>")
        .arg(name)
        .arg(startBit);
}

TEST(ConfigObject, ReadsEveryKindOfElement) {
    using C = const TConfigObject &;
    struct {
        QByteArray xml;
        std::function<QString(C)> value;
        QString expected; // "damaged" if loading must fail
    } cases[] = {
        {"<RomSize> 0x4000 </RomSize>", [](C c) { return c.RomSizeText + QString("=%1").arg(c.RomSize); },
         "0x4000=16384"},
        {"<RomSize>12k</RomSize>", {}, "damaged"},
        {"<RomSize/>", {}, "damaged"},
        {"<RomSize><x/></RomSize>", {}, "damaged"},
        {"<romsize/><Unknown/><!-- --><Category> a b </Category>", [](C c) { return c.Category; }, "a b"},
        {"<EVBoardName> a </EVBoardName>", [](C c) { return c.EVBoardName; }, " a "},
        {"<SpecialCase1>1</SpecialCase1><ConfigurationBitSpecialCase>2</ConfigurationBitSpecialCase>",
         [](C c) { return c.SpecialCase1Text; }, "2"},
        {"<ROMCompare16Bit> 1,000.6 </ROMCompare16Bit>",
         [](C c) { return QString::number(c.ROMCompare16Bit); }, "1001"},
        {"<ROMCompare16Bit/>", {}, "damaged"},
        {"<ROMCompare16Bit>nan</ROMCompare16Bit>", {}, "damaged"},
        {"<SIRCDataBit/>", [](C c) { return c.SIRCDataBit; }, ""},
        {"<LibraryProtect>01</LibraryProtect>", [](C c) { return QString::number(c.LibraryProtect); }, "0"},
        {"<LibraryProtect>1</LibraryProtect>", [](C c) { return QString::number(c.LibraryProtect); }, "1"},
        {"<RegisterCalIRCF>F:0x2B:7~0</RegisterCalIRCF><IRCFAddrInst><Inst> nop "
         "</Inst><x>y</x></IRCFAddrInst>",
         [](C c) {
             auto &reg = c.CalIrcf2Reg;
             return QString("%1 %2 %3 %4 %5")
                        .arg(reg.Plane)
                        .arg(reg.Address)
                        .arg(reg.HighBit)
                        .arg(reg.LowBit) +
                    reg.AddrInst.join('|').prepend(QString::number(c.HasRegisterCalIRCF));
         },
         "F 43 7 0 %51nop"},
        {"<RegisterCalIRCF>F:0x2B:7</RegisterCalIRCF>", {}, "damaged"},
        {"<IRCF_Selection default='1'><S value=' 8M' data='0x10'>8 MHz </S></IRCF_Selection>",
         [](C c) {
             auto &s = c.IRCFSelections.at(0);
             return s.Value + s.Name + QString("%1 %2").arg(s.Data).arg(c.IRCFSelectionDefault);
         },
         " 8M8 MHz 16 1"},
        {"<IRCF_Selection default='1'><S data='1'>8 MHz</S></IRCF_Selection>", {}, "damaged"},
        {"<IAPSizeSelect step='16'><Item value='9'>9</Item></IAPSizeSelect>"
         "<IAPSizeSelect step='0x20'><Addr>0x10:3~2</Addr><Item value='1'>32</Item><Item/></IAPSizeSelect>",
         [](C c) {
             auto &s = c.IapSizeSel;
             return QString("%1 %2 %3 %4 ").arg(s.Step).arg(s.Address).arg(s.HighBit).arg(s.LowBit) +
                    QString("%1 %2 %3").arg(s.Items.size()).arg(s.Items[0].Value).arg(s.Items[0].Size);
         },
         "32 16 3 2 1 1 32"},
        {"<ICE><!-- --><R><n> W </n><a>0x50</a></R></ICE>",
         [](C c) { return c.ICEItems.at(0).Text + QString::number(c.ICEItems[0].Value); }, "W80"},
        {("<SYSCFG Size='0x0E'>" + Field("a", 12) + Field("b", 0) + Field("c", 8) + Field("d", 8) +
          "</SYSCFG>")
             .toUtf8(),
         [](C c) {
             QString text = QString::number(c.SYSCFGSize);
             for (auto &field : c.ConfigBits)
                 text += field.Name + (field.Flag ? "+" : "-") + field.Options.at(0).Text;
             return text + QString::number(c.ConfigBits[0].Options[0].Value);
         },
         "14a+Twoc+Twod+Twob+Two2"},
        {"<SYSCFG Size='14'><F><Name>a</Name></F></SYSCFG>", {}, "damaged"},
    };
    for (auto &c : cases) {
        TScriptedDialogs dialogs;
        TConfigObject config;
        bool isDamaged = c.expected == "damaged";
        EXPECT_EQ(Load(config, c.xml), !isDamaged) << c.xml.toStdString();
        EXPECT_EQ(dialogs.Said.join('|').section('\n', 0, 0),
                  isDamaged ? "catch in TConfigObject::LoadFromFile" : "");
        EXPECT_EQ(isDamaged ? c.expected : c.value(config), c.expected) << c.xml.toStdString();
    }
}

TEST(ConfigObject, KeepsElementsBeforeAnError) {
    TScriptedDialogs dialogs;
    TConfigObject config;
    EXPECT_EQ(Load(config, "<RomSize>1</RomSize><StackSize/><SegMax>2</SegMax>"), 0);
    EXPECT_EQ(config.RomSize, 1);
    EXPECT_EQ(config.SegMax, 0);
    EXPECT_EQ(config.LoadFromFile("none.ic"), -1);
    EXPECT_EQ(dialogs.Said.size(), 1);

    Load(config, "<IRCF_Selection default='1'><S value='' data='1'/></IRCF_Selection>");
    config.ResetToDefaults();
    EXPECT_EQ(config.RomSize, 0);
    EXPECT_EQ(config.SYSCFGSize, -1);
    EXPECT_EQ(config.RegisterRSR, -1);
    EXPECT_EQ(config.IRCF_BitNumber, 5);
    EXPECT_FALSE(config.HasIRCFSelection);
    EXPECT_EQ(config.IRCFSelections.size(), 1u);
}

TEST(ConfigObject, ListsTheSelectedOptions) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    const TConfigObject chip(TChipProperty::FilePath("Corvo07"));
    EXPECT_EQ(ChosenOptions(chip, 0x3810, "%1 = %2"),
              QStringList({"EVTMR = Stop", "PROTECT = Enable", "XRSTE = Reset pin",
                           "LVR = 2.0V, LVR disable in STOP mode", "FIRC = 4 MHz", "WDTE = Disable",
                           "MODE3V = 5V"}));
    EXPECT_EQ(ChosenOptions(chip, 0x1850, "%1 = %2").size(), 6); // WDTE has no option with the value 1
}
