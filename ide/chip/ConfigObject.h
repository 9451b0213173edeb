#pragma once

#include <QDomElement>
#include <QString>
#include <QStringList>

#include <optional>
#include <vector>

struct _CfgOption {
    QString Text;
    int Value = 0;
};

// A field of the chip's configuration word.
struct _CfgNode {
    QString Name;
    int Number = 0;
    int StartBit = 0, BitCount = 0;
    bool Flag = false;
    QString Note;
    std::vector<_CfgOption> Options; // label and field value

    int ValueIn(int configWord) const;
    int PutInto(int configWord, int value) const; // gives the word with that value
    const _CfgOption *OptionOf(int value) const;  // null when the description does not list the value
};

struct IRCFSelection {
    QString Value;
    int Data = 0;
    QString Name;
};

struct IAPItem {
    int Value = 0; // code of the choice
    int Size = 0;  // of the data ROM, which ends where the ROM ends
};

struct TIapSizeSel {
    int Address = 0, HighBit = 0, LowBit = 0, Step = 0;
    std::vector<IAPItem> Items;
};

// The oscillator calibration register; meaningful when HasRegisterCalIRCF is set.
struct TCalIrcf2Reg {
    QString Plane; // "F" or "R"
    int Address = 0, HighBit = 0, LowBit = 0;
    QStringList AddrInst; // assembler lines that address it

    int Mask() const { // of its bits, or the whole byte
        const bool isRange = 0 <= LowBit && LowBit <= HighBit && HighBit < 8;
        return isRange ? (2 << HighBit) - (1 << LowBit) : 0xFF;
    }
};

// Everything that a chip description says about a chip, apart from its registers. Members are named after
// the description's elements; ...Text is the element's text as written.
class TConfigObject {
public:
    std::vector<_CfgNode> ConfigBits; // highest bits first
    int SYSCFGSize = -1;              // bits of the configuration word
    QString Category, Version, ChipName;
    int RomSize = 0, StackSize = 0;
    QString RomSizeText, StackSizeText;
    int ICType = 0, DeviceIDLength = 0, IDNumber = 0, ReuseMaxAddress = 0, ProductID = 0, ObjectDefault = 0;
    QString ICTypeText, DeviceIDLengthText, IDNumberText, ReuseMaxAddressText, ProductIDText,
        ObjectDefaultText;
    int SegMax = 0, ComMax = 0; // LCD segments and commons
    QString SegMaxText, ComMaxText;
    int BreakPoint = 0; // the most breakpoints that may be set
    QString BreakPointText;
    int EVInitializeSystemConfig = 0, NotBank0GlobalRAMSize = 0, SystemConfigOrValue = 0;
    QString EVInitializeSystemConfigText, NotBank0GlobalRAMSizeText, SystemConfigOrValueText;
    QString EVBoardName; // the emulator board that carries the chip
    int EVBoardID = 0, Rplane0fh = 0, Rplane0fhIgnore = 0, SubEVBoardID = 0, IC_REUSE_BIT = 0;
    QString EVBoardIDText, Rplane0fhText, SubEVBoardIDText, IC_REUSE_BITText;
    int DefaultConfigValue = 0, LCDStartAddress = 0;
    QString DefaultConfigValueText, LCDStartAddressText;

    // What the tools need to know of pages and banks. ROMPageSet and RAMBankSet name a register and its
    // bits, "STATUS:6:5".
    QString ROMPageSize, ROMPageNumber, ROMPageSet;
    QString RAMBankEnd, RAMGlobalSize, RAMBankSet;
    QString PAGEInstruction, BANKInstruction, RGlobal;
    QString CodeTextBlockAddress, CodeTextStabAddress, EnableCodeTextStab, MaxCodeTextBlock,
        CodeTextTBLInstOPC;

    int IRCF = 0, SubIRCF = 0, IRC_OUT = 0, IRC_OUT_Default = 0; // oscillator trim
    QString IRCFText, SubIRCFText, IRC_OUTText;
    int EV_Voltage_5V = 0, EV_Voltage_3V = 0, EV_Voltage_1_8V = 0; // 1: this supply voltage may be chosen
    QString EV_Voltage_5VText, EV_Voltage_3VText, EV_Voltage_1_8VText;
    int SpecialCase1 = 0;
    QString SpecialCase1Text;
    int cdmSetBp_LowByteOrValue = 0;
    std::vector<_CfgOption> ICEItems; // the emulator's special registers: name and address
    QString DefIncFileName, ExtChipName;
    int ROMCompare16Bit = 0;
    int SIRC = 0; // slow oscillator
    QString SIRCText, SIRCDataBit;
    int CtrTrimSIRCBit = 0, EvChangeCFGCase = 0;
    int RegisterRSR = -1; // F-plane address of the R-plane's pointer register, -1 without one
    bool HasRegisterCalIRCF = false;
    TCalIrcf2Reg CalIrcf2Reg;
    int IRCF_BitNumber = 5;
    bool HasIRCFSelection = false;
    std::vector<IRCFSelection> IRCFSelections;
    int IRCFSelectionDefault = 0;
    bool LibraryProtect = false;
    int LibraryInforAddr = 0, TrimIRCFMethod = 0;
    int DataROM = 0; // 1: the chip has a data ROM area of selectable size
    TIapSizeSel IapSizeSel;

    TConfigObject() = default;
    explicit TConfigObject(const QString &path) { LoadFromFile(path); }

    void ResetToDefaults(); // keeps IRCFSelections and the place of CalIrcf2Reg

    // 1 read to the end, 0 damaged (a message says so; what stood before the damage is kept), -1 no file.
    int LoadFromFile(const QString &path);
    int LoadFromRoot(const QDomElement &root); // the same from a description that is already read

    // Where a field that starts at this bit belongs: true at the end, false before the one at index.
    bool FindConfigBitInsertPos(int startBit, int &index) const;

    int ConfigWordMask() const; // the bits that the configuration word has on the chip
};

// Whether a field of the configuration word trims the oscillator; the first of them, null without one.
bool IsTrimField(const _CfgNode &field);
const _CfgNode *TrimField(const TConfigObject &config);
// What a configuration word holds there; 0 when the chip has no such field.
int OscillatorTrim(const TConfigObject &config, quint32 configValue);

// What a configuration word chooses, field by field: format it as "%1 = %2". The trim is no choice, for it
// differs from chip to chip.
QStringList ChosenOptions(const TConfigObject &config, int configValue, const QString &format,
                          qsizetype nameWidth = 0);

// The R-plane address of one of the emulator's special registers: "Stack", "W", "EV_ADR8" (selects the data
// memory's bank), "SPout" (the stack pointer). Nothing when the chip has none of that name.
std::optional<int> IceRegister(const TConfigObject &config, const QString &name);
