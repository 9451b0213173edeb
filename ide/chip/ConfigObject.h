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
    std::vector<_CfgOption> Options; // the options of this field: the text that the user sees, and the value

    int ValueIn(int configWord) const;
    int PutInto(int configWord, int value) const; // returns the word with this field set to the value
    const _CfgOption *OptionOf(int value) const;  // returns null if the description does not list the value
};

// A frequency that the user can choose for the chip's oscillator.
struct IRCFSelection {
    QString Value;
    int Data = 0; // the frequency that the board should measure after the calibration
    QString Name;
};

// A size that the user can choose for the data ROM, which is the last part of the ROM.
struct IAPItem {
    int Value = 0; // the ID of this size in the chip description; projects store its index in Items instead
    int Size = 0;
};

struct TIapSizeSel {
    int Address = 0, HighBit = 0, LowBit = 0, Step = 0;
    std::vector<IAPItem> Items;
};

// The register that calibrates the oscillator. The chip only has this register if HasRegisterCalIRCF is set.
struct TCalIrcf2Reg {
    QString Plane; // the plane that contains the register: "F" or "R"
    int Address = 0, HighBit = 0, LowBit = 0;
    QStringList AddrInst; // the assembler lines at the beginning of the trim program

    int Mask() const { // returns the bits from LowBit to HighBit, or all bits if this range is invalid
        const bool isRange = 0 <= LowBit && LowBit <= HighBit && HighBit < 8;
        return isRange ? (2 << HighBit) - (1 << LowBit) : 0xFF;
    }
};

// How to calibrate the chip's oscillator: the values of TConfigObject::TrimIRCFMethod. During the
// calibration, the chip executes the trim program, see MakeTrimProgram(). Other values, such as 0, need no
// special steps.
enum TTrimMethod {
    tmNone = -1,      // the oscillator cannot be calibrated
    tmResetAfter = 2, // resets the board after each measurement, unless the chip has a calibration register
    tmRunOnce = 3,    // the trim program repeats only its last instruction, and the trim values begin with 0
    tmRestart = 4,    // starts the trim program again for each measurement
    // A second configuration word can contain the trim. If the chip has a calibration register, the trim
    // program is started again for each measurement.
    tmSecondWord = 5
};

// Everything in a chip description except the registers. Most members are named after the elements of the
// description. Members whose names end with "Text" contain the original text of a number.
class TConfigObject {
public:
    std::vector<_CfgNode> ConfigBits; // the field with the highest bits comes first
    int SYSCFGSize = -1;              // number of bits in the configuration word
    QString Category, Version, ChipName;
    int RomSize = 0, StackSize = 0;
    QString RomSizeText, StackSizeText;
    int ICType = 0, DeviceIDLength = 0, IDNumber = 0, ReuseMaxAddress = 0, ProductID = 0, ObjectDefault = 0;
    QString ICTypeText, DeviceIDLengthText, IDNumberText, ReuseMaxAddressText, ProductIDText,
        ObjectDefaultText;
    int SegMax = 0, ComMax = 0; // number of LCD segments and LCD commons
    QString SegMaxText, ComMaxText;
    int BreakPoint = 0; // maximum number of breakpoints
    QString BreakPointText;
    int EVInitializeSystemConfig = 0, NotBank0GlobalRAMSize = 0, SystemConfigOrValue = 0;
    QString EVInitializeSystemConfigText, NotBank0GlobalRAMSizeText, SystemConfigOrValueText;
    QString EVBoardName; // the name of the emulator board for this chip
    int EVBoardID = 0, Rplane0fh = 0, Rplane0fhIgnore = 0, SubEVBoardID = 0, IC_REUSE_BIT = 0;
    QString EVBoardIDText, Rplane0fhText, SubEVBoardIDText, IC_REUSE_BITText;
    int DefaultConfigValue = 0, LCDStartAddress = 0;
    QString DefaultConfigValueText, LCDStartAddressText;

    // ROM pages and RAM banks. ROMPageSet and RAMBankSet contain the register and the bits that select a page
    // or bank, such as "STATUS:6:5".
    QString ROMPageSize, ROMPageNumber, ROMPageSet;
    QString RAMBankEnd, RAMGlobalSize, RAMBankSet;
    QString PAGEInstruction, BANKInstruction, RGlobal;
    QString CodeTextBlockAddress, CodeTextStabAddress, EnableCodeTextStab, MaxCodeTextBlock,
        CodeTextTBLInstOPC;

    // For the calibration: IRCF is the frequency that the board should measure, or SubIRCF if the board has
    // the emulation chip SubEVBoardID. IRC_OUT is the value for TTarget::SetOscillatorOutput().
    int IRCF = 0, SubIRCF = 0, IRC_OUT = 0, IRC_OUT_Default = 0;
    QString IRCFText, SubIRCFText, IRC_OUTText;
    // The user can choose a supply voltage if its value is 1 or missing from the description.
    int EV_Voltage_5V = 0, EV_Voltage_3V = 0, EV_Voltage_1_8V = 0;
    QString EV_Voltage_5VText, EV_Voltage_3VText, EV_Voltage_1_8VText;
    int SpecialCase1 = 0; // selects the rules in ConfigurationRules.cpp
    QString SpecialCase1Text;
    int cdmSetBp_LowByteOrValue = 0;
    std::vector<_CfgOption> ICEItems; // the names and addresses of the emulator's special registers
    QString DefIncFileName, ExtChipName;
    int ROMCompare16Bit = 0;
    int SIRC = 0; // the frequency that the board should measure for the slow oscillator; 0: none
    QString SIRCText, SIRCDataBit;
    // EvChangeCFGCase selects how EvConfigWord() adapts the configuration word to the board's emulation chip.
    int CtrTrimSIRCBit = 0, EvChangeCFGCase = 0;
    int RegisterRSR = -1; // F-plane address of the register that points into the R-plane; -1: none
    bool HasRegisterCalIRCF = false;
    TCalIrcf2Reg CalIrcf2Reg;
    int IRCF_BitNumber = 5;
    bool HasIRCFSelection = false;
    std::vector<IRCFSelection> IRCFSelections;
    int IRCFSelectionDefault = 0;
    bool LibraryProtect = false;
    // TrimIRCFMethod selects how the oscillator is calibrated, see TTrimMethod.
    int LibraryInforAddr = 0, TrimIRCFMethod = 0;
    int DataROM = 0; // 1 if the user can choose the size of the chip's data ROM
    TIapSizeSel IapSizeSel;

    TConfigObject() = default;
    explicit TConfigObject(const QString &path) { LoadFromFile(path); }

    // Resets all members except IRCFSelections. In CalIrcf2Reg, only AddrInst is reset.
    void ResetToDefaults();

    // Reads a description. Returns 1 for success, and -1 if there is no file. If the file is damaged, shows a
    // message, keeps the elements before the error, and returns 0.
    int LoadFromFile(const QString &path);
    int LoadFromRoot(const QDomElement &root); // like LoadFromFile(), for a parsed description

    // Finds the position in ConfigBits for a new field that begins at startBit. Returns true if the field has
    // to be appended, or false if it has to be inserted before the field at "index".
    bool FindConfigBitInsertPos(int startBit, int &index) const;

    int ConfigWordMask() const; // returns a mask of the bits that the chip's configuration word has
};

// Returns true if this field of the configuration word trims the oscillator.
bool IsTrimField(const _CfgNode &field);
// Returns the first field that trims the oscillator, or null if there is none.
const _CfgNode *TrimField(const TConfigObject &config);
// Returns the oscillator trim in a configuration word, or 0 if the word does not contain it.
int OscillatorTrim(const TConfigObject &config, quint32 configValue);

// Returns a line of text for each field of the configuration word. In "format", %1 stands for the name of the
// field, and %2 for the selected option. Names are padded with spaces to nameWidth. Leaves out the oscillator
// trim, which differs from chip to chip, and fields whose value is not in the description.
QStringList ChosenOptions(const TConfigObject &config, int configValue, const QString &format,
                          qsizetype nameWidth = 0);

// Returns the R-plane address of one of the emulator's special registers: "Stack", "W", "EV_ADR8" (selects
// the bank of the data memory) or "SPout" (the stack pointer). Returns nothing if the chip does not have it.
std::optional<int> IceRegister(const TConfigObject &config, const QString &name);
