#include "ide/chip/ConfigObject.h"

#include "ide/chip/EncipheredXml.h"
#include "platform/Dialogs.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "platform/Text.h"
#include "platform/Xml.h"

#include <QLocale>

#include <cmath>

using T = TConfigObject;

// Elements of the description that contain a single value, and the members that store this value as a number,
// as text, or as both.
static const struct {
    const char *Element;
    int T::*Number;
    QString T::*Text;
} Values[] = {
    {"Category", nullptr, &T::Category},
    {"Version", nullptr, &T::Version},
    {"ChipName", nullptr, &T::ChipName},
    {"RomSize", &T::RomSize, &T::RomSizeText},
    {"StackSize", &T::StackSize, &T::StackSizeText},
    {"ICType", &T::ICType, &T::ICTypeText},
    {"DeviceIDLength", &T::DeviceIDLength, &T::DeviceIDLengthText},
    {"IDNumber", &T::IDNumber, &T::IDNumberText},
    {"ReuseMaxAddress", &T::ReuseMaxAddress, &T::ReuseMaxAddressText},
    {"ProductID", &T::ProductID, &T::ProductIDText},
    {"ObjectDefault", &T::ObjectDefault, &T::ObjectDefaultText},
    {"SegMax", &T::SegMax, &T::SegMaxText},
    {"ComMax", &T::ComMax, &T::ComMaxText},
    {"BreakPoint", &T::BreakPoint, &T::BreakPointText},
    {"EVInitializeSystemConfig", &T::EVInitializeSystemConfig, &T::EVInitializeSystemConfigText},
    {"NotBank0GlobalRAMSize", &T::NotBank0GlobalRAMSize, &T::NotBank0GlobalRAMSizeText},
    {"SystemConfigOrValue", &T::SystemConfigOrValue, &T::SystemConfigOrValueText},
    {"EVBoardID", &T::EVBoardID, &T::EVBoardIDText},
    {"Rplane0fh", &T::Rplane0fh, &T::Rplane0fhText},
    {"Rplane0fhIgnore", &T::Rplane0fhIgnore, nullptr},
    {"SubEVBoardID", &T::SubEVBoardID, &T::SubEVBoardIDText},
    {"IC_REUSE_BIT", &T::IC_REUSE_BIT, &T::IC_REUSE_BITText},
    {"DefaultConfigValue", &T::DefaultConfigValue, &T::DefaultConfigValueText},
    {"LCDStartAddress", &T::LCDStartAddress, &T::LCDStartAddressText},
    {"ROMPageSize", nullptr, &T::ROMPageSize},
    {"ROMPageNumber", nullptr, &T::ROMPageNumber},
    {"ROMPageSet", nullptr, &T::ROMPageSet},
    {"RAMBankEnd", nullptr, &T::RAMBankEnd},
    {"RAMGlobalSize", nullptr, &T::RAMGlobalSize},
    {"RAMBankSet", nullptr, &T::RAMBankSet},
    {"PAGEInstruction", nullptr, &T::PAGEInstruction},
    {"BANKInstruction", nullptr, &T::BANKInstruction},
    {"RGlobal", nullptr, &T::RGlobal},
    {"CodeTextBlockAddress", nullptr, &T::CodeTextBlockAddress},
    {"CodeTextStabAddress", nullptr, &T::CodeTextStabAddress},
    {"EnableCodeTextStab", nullptr, &T::EnableCodeTextStab},
    {"MaxCodeTextBlock", nullptr, &T::MaxCodeTextBlock},
    {"CodeTextTBLInstOPC", nullptr, &T::CodeTextTBLInstOPC},
    {"IRCF", &T::IRCF, &T::IRCFText},
    {"SubIRCF", &T::SubIRCF, &T::SubIRCFText},
    {"IRC_OUT", &T::IRC_OUT, &T::IRC_OUTText},
    {"IRC_OUT_Default", &T::IRC_OUT_Default, nullptr},
    {"EV_Voltage_5V", &T::EV_Voltage_5V, &T::EV_Voltage_5VText},
    {"EV_Voltage_3V", &T::EV_Voltage_3V, &T::EV_Voltage_3VText},
    {"EV_Voltage_1_8V", &T::EV_Voltage_1_8V, &T::EV_Voltage_1_8VText},
    {"SpecialCase1", &T::SpecialCase1, &T::SpecialCase1Text},
    {"ConfigurationBitSpecialCase", &T::SpecialCase1, &T::SpecialCase1Text},
    {"cdmSetBp_LowByteOrValue", &T::cdmSetBp_LowByteOrValue, nullptr},
    {"DefIncFileName", nullptr, &T::DefIncFileName},
    {"ExtChipName", nullptr, &T::ExtChipName},
    {"SIRC", &T::SIRC, &T::SIRCText},
    {"CtrTrimSIRCBit", &T::CtrTrimSIRCBit, nullptr},
    {"EvChangeCFGCase", &T::EvChangeCFGCase, nullptr},
    {"RegisterRSR", &T::RegisterRSR, nullptr},
    {"IRCF_BitNumber", &T::IRCF_BitNumber, nullptr},
    {"LibraryInforAddr", &T::LibraryInforAddr, nullptr},
    {"TrimIRCFMethod", &T::TrimIRCFMethod, nullptr},
    {"DataROM", &T::DataROM, nullptr},
};

// The following functions return false if the description is damaged. In this case, loading stops.

// Reads a decimal number, which may contain thousands separators and a fraction, and rounds it to an integer.
// Reads all other numbers, such as hexadecimal ones, like ReadNumber().
static bool ReadConverted(int &value, const QString &text) {
    bool isDecimal = false;
    double number = std::nearbyint(QLocale::c().toDouble(text.trimmed(), &isDecimal));
    if (!isDecimal || !(std::abs(number) <= 0x7FFFFFFF)) return ReadInto(value, text);
    value = int(number);
    return true;
}

// Reads a range of bits, such as "7~0".
static bool ReadBitRange(const QString &text, int &high, int &low) {
    qsizetype middle = text.indexOf('~');
    return middle >= 0 && ReadInto(high, text.left(middle)) && ReadInto(low, text.mid(middle + 1));
}

// Reads the plane, the address and the bits of a register, such as "F:0x2B:7~0".
static bool ReadCalibrationRegister(const QString &text, TCalIrcf2Reg &reg) {
    QStringList pieces = text.split(':');
    QString bits = pieces.takeLast();
    if (pieces.size() > 0) reg.Plane = pieces[0];
    if (pieces.size() > 1 && !ReadInto(reg.Address, pieces[1])) return false;
    return ReadBitRange(bits, reg.HighBit, reg.LowBit);
}

static void ReadInstructions(const QDomElement &list, QStringList &lines) {
    for (QDomElement line = list.firstChildElement("Inst"); !line.isNull();
         line = line.nextSiblingElement("Inst"))
        if (auto text = TextOf(line)) lines << Trimmed(*text);
}

static bool ReadSelections(const QDomElement &list, TConfigObject &config) {
    config.HasIRCFSelection = true;
    if (!ReadInto(config.IRCFSelectionDefault, list.attribute("default"))) return false;
    for (QDomElement entry = list.firstChildElement(); !entry.isNull(); entry = entry.nextSiblingElement()) {
        IRCFSelection selection{entry.attribute("value"), 0, entry.text()};
        if (!entry.hasAttribute("value") || !ReadInto(selection.Data, entry.attribute("data"))) return false;
        config.IRCFSelections.push_back(selection);
    }
    return true;
}

static bool ReadDataRomSizes(const QDomElement &list, TIapSizeSel &sizes) {
    sizes.Items.clear();
    if (!ReadConverted(sizes.Step, list.attribute("step"))) return false;
    for (QDomElement entry = list.firstChildElement(); !entry.isNull(); entry = entry.nextSiblingElement()) {
        auto text = TextOf(entry);
        if (!text) continue;
        if (entry.tagName() == "Addr") {
            qsizetype colon = text->indexOf(':');
            if (colon < 0 || !ReadInto(sizes.Address, text->left(colon)) ||
                !ReadBitRange(text->mid(colon + 1), sizes.HighBit, sizes.LowBit))
                return false;
        } else if (entry.tagName() == "Item") {
            IAPItem item;
            if (!ReadConverted(item.Value, entry.attribute("value")) || !ReadConverted(item.Size, *text))
                return false;
            sizes.Items.push_back(item);
        }
    }
    return true;
}

// A field consists of the elements Name, Number, StartBit, BitCount, Flag and Note in this order, followed by
// its options.
static bool ReadConfigField(const QDomNode &field, _CfgNode &node) {
    QDomNodeList children = field.childNodes();
    QString texts[6];
    for (int i = 0; i < 6; ++i) {
        auto text = TextOf(children.at(i));
        if (!text) return false;
        texts[i] = Trimmed(*text);
    }
    node.Name = texts[0];
    node.Flag = texts[4].toUpper() == "TRUE";
    node.Note = texts[5];
    if (!ReadInto(node.Number, texts[1]) || !ReadInto(node.StartBit, texts[2]) ||
        !ReadInto(node.BitCount, texts[3]))
        return false;
    for (int i = 6; i < children.size(); ++i) {
        QDomElement choice = children.at(i).toElement();
        if (choice.isNull()) continue;
        _CfgOption option{Trimmed(choice.text())};
        if (!ReadConverted(option.Value, choice.attribute("value"))) return false;
        node.Options.push_back(option);
    }
    return true;
}

static bool ReadConfigWord(const QDomElement &word, TConfigObject &config) {
    if (!ReadConverted(config.SYSCFGSize, word.attribute("Size"))) return false;
    for (QDomElement field = word.firstChildElement(); !field.isNull(); field = field.nextSiblingElement()) {
        _CfgNode node;
        if (!ReadConfigField(field, node)) return false;
        int index = 0;
        auto &bits = config.ConfigBits;
        bool append = config.FindConfigBitInsertPos(node.StartBit, index);
        bits.insert(append ? bits.end() : bits.begin() + index, node);
    }
    return true;
}

static bool ReadEmulatorRegisters(const QDomElement &list, std::vector<_CfgOption> &registers) {
    for (QDomElement entry = list.firstChildElement(); !entry.isNull(); entry = entry.nextSiblingElement()) {
        auto name = TextOf(entry.childNodes().at(0)), address = TextOf(entry.childNodes().at(1));
        _CfgOption reg{Trimmed(name.value_or(QString()))};
        if (!name || !address || !ReadInto(reg.Value, *address)) return false;
        registers.push_back(reg);
    }
    return true;
}

static bool ReadValue(const QDomElement &element, TConfigObject &config) {
    auto text = TextOf(element);
    for (auto &value : Values) {
        if (element.tagName() != value.Element) continue;
        if (!text) return false;
        if (value.Text) config.*value.Text = Trimmed(*text);
        return !value.Number || ReadInto(config.*value.Number, *text);
    }
    return true;
}

static bool ReadElement(const QDomElement &element, TConfigObject &config) {
    QString name = element.tagName();
    auto text = TextOf(element);
    if (name == "SYSCFG") return ReadConfigWord(element, config);
    if (name == "ICE") return ReadEmulatorRegisters(element, config.ICEItems);
    if (name == "IRCF_Selection") return ReadSelections(element, config);
    if (name == "IAPSizeSelect") return ReadDataRomSizes(element, config.IapSizeSel);
    if (name == "ROMCompare16Bit") return ReadConverted(config.ROMCompare16Bit, element.text());
    if (name == "RegisterCalIRCF" && text) {
        config.HasRegisterCalIRCF = true;
        return ReadCalibrationRegister(Trimmed(*text), config.CalIrcf2Reg);
    }
    if (name == "IRCFAddrInst") {
        ReadInstructions(element, config.CalIrcf2Reg.AddrInst);
    } else if (name == "SIRCDataBit") {
        config.SIRCDataBit = Trimmed(text.value_or(QString()));
    } else if (name == "EVBoardName" || name == "LibraryProtect") {
        if (!text) return false;
        if (name == "EVBoardName")
            config.EVBoardName = *text;
        else
            config.LibraryProtect = Trimmed(*text) == "1";
    } else {
        return ReadValue(element, config);
    }
    return true;
}

void TConfigObject::ResetToDefaults() {
    TConfigObject fresh;
    fresh.IRCFSelections = IRCFSelections;
    fresh.CalIrcf2Reg = CalIrcf2Reg;
    fresh.CalIrcf2Reg.AddrInst.clear();
    *this = fresh;
}

int TConfigObject::LoadFromFile(const QString &path) {
    if (FindFile(path).isEmpty()) return -1;
    QDomDocument description = ReadEncipheredXml(path).value_or(QDomDocument());
    return LoadFromRoot(description.documentElement());
}

int TConfigObject::LoadFromRoot(const QDomElement &root) {
    IRCFSelections.clear();
    QDomElement element = root.firstChildElement();
    while (!element.isNull() && ReadElement(element, *this))
        element = element.nextSiblingElement();
    if (!root.isNull() && element.isNull()) return 1;
    QString message = "catch in TConfigObject::LoadFromFile";
    if (!element.isNull())
        message += "\n" + root.firstChildElement("ChipName").text().trimmed() + ": " + element.tagName();
    ShowMessageBox({}, message);
    return 0;
}

bool TConfigObject::FindConfigBitInsertPos(int startBit, int &index) const {
    int i = int(ConfigBits.size());
    while (i > 0 && startBit > ConfigBits[i - 1].StartBit)
        --i;
    index = i;
    return i == int(ConfigBits.size());
}

int TConfigObject::ConfigWordMask() const {
    return SYSCFGSize == 16 ? 0xFFFF : SYSCFGSize == 15 ? 0x7FFF : 0x3FFF;
}

static quint32 MaskOf(const _CfgNode &field) {
    if (field.StartBit < 0 || field.StartBit > 31 || field.BitCount < 1) return 0;
    return quint32(((Q_UINT64_C(1) << std::min(field.BitCount, 32)) - 1) << field.StartBit);
}

int _CfgNode::ValueIn(int configWord) const {
    const quint32 mask = MaskOf(*this);
    return mask ? int((quint32(configWord) & mask) >> StartBit) : 0;
}

int _CfgNode::PutInto(int configWord, int value) const {
    const quint32 mask = MaskOf(*this);
    return mask ? int((quint32(configWord) & ~mask) | (quint32(value) << StartBit & mask)) : configWord;
}

const _CfgOption *_CfgNode::OptionOf(int value) const {
    for (const _CfgOption &option : Options)
        if (option.Value == value) return &option;
    return nullptr;
}

bool IsTrimField(const _CfgNode &field) {
    static const QStringList names{"FIRCF",           "IRCF",     "IRC_FINE", "FIRC_FINE",
                                   "FIRC Adjustment", "IRC_Find", "FIRC_Find"};
    return names.contains(field.Name);
}

const _CfgNode *TrimField(const TConfigObject &config) {
    for (const _CfgNode &field : config.ConfigBits)
        if (IsTrimField(field)) return &field;
    return nullptr;
}

int OscillatorTrim(const TConfigObject &config, quint32 configValue) {
    const _CfgNode *field = TrimField(config);
    return field ? field->ValueIn(int(configValue)) : 0;
}

QStringList ChosenOptions(const TConfigObject &config, int configValue, const QString &format,
                          qsizetype nameWidth) {
    QStringList lines;
    for (const _CfgNode &field : config.ConfigBits)
        if (const _CfgOption *option = field.OptionOf(field.ValueIn(configValue));
            option && !IsTrimField(field))
            lines << format.arg(field.Name.leftJustified(nameWidth), option->Text);
    return lines;
}

std::optional<int> IceRegister(const TConfigObject &config, const QString &name) {
    for (const _CfgOption &item : config.ICEItems)
        if (item.Text == name) return item.Value;
    return {};
}
