// Part of TConfigurationWord: the rules for single chips.

#include "ide/settings/ConfigurationWord.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ConfigurationBits.h"
#include "ide/texts/Multilanguage.h"

#include <algorithm>
#include <optional>

namespace {

int Option(int index) { return 1 << index; }

const TBits At8MHz = Off(9) + On(8), SecondLvr = Off(11) + On(10), ThirdLvr = On(11) + Off(10);

const char LvrBecause2V9[] = "LVR change to \"threshold is 2.9V, always enable\", because IRCCLK is 8MHz.";
const char LvrAndVoltage[] = "[Error] Since IRCS is 8MHz, LVRE will be changed to \"3.1V, always enabled\" \n"
                             "and set operating voltage to 5V.";
const char LvrShouldChange[] =
    "[Error] Since IRCS is 8MHz. LVRE should be changed to \"2.9V, always enabled\" \n"
    "and set operating voltage to 5V.";
const char LvrBecause12MHz[] = "LVR change to \"threshold is 2.9V\", because IRCS is 12MHz.";
const char LvrBecauseIrc[] =
    "LVR change to \"threshold = 3.1V\", \n"
    "When the IRC is 8 MHz, the LVR can only be set to \"3.1V or Disable\" (can't use 2.2V)";
const char LvrBecauseFirc[] =
    "LVR change to \"threshold = 3.1V\", \n"
    "When the FIRC is 4MHz or 8 MHz, the LVR can only be set to \"3.1V or Disable\" (can't use 2.1V)";
const char LvrBecause3V[] = "LVR will be changed to \"2.0V, LVR disable in STOP mode\", since MODE3V is 3V.";
const char PowerSaveOff[] = "PWRSAV will be changed to \"Disable\", since LVR is \"2.9V, Always Enable\" or "
                            "\"2.3V, Always Enable\".";

} // namespace

// A rule for all chips whose SpecialCase1 (a number in the chip's description) is in the list Cases. If all
// conditions are met, the rule changes the configuration word or the supply voltage, shows a message, or
// prevents the build.
struct TConfigurationWord::TRule {
    std::vector<int> Cases;
    TRuleTrigger Trigger = Always;
    const char *Chip = nullptr;   // condition: the mapped chip
    const char *Field = nullptr;  // condition: the field that the user has changed
    int Options = ~0;             // condition: the user has chosen one of these options (bit 0: the first)
    TBits When = {}, Unless = {}; // conditions: the word has the bits "When", but not the bits "Unless"
    TBits Set = {};
    std::optional<TSupplyVoltage> Voltage = {};
    const char *Message = nullptr;
    bool StopsBuild = false;
};

// The rules are applied in this order. Bit 14 tells the board that the oscillator runs at 8 MHz.
const std::vector<TConfigurationWord::TRule> TConfigurationWord::SpecialCases = {
    {.Cases = {3}, .When = At8MHz + Off(5) + On(11), .Set = SecondLvr, .Message = LvrBecause2V9},
    {.Cases = {4}, .Set = On(15) + Off(14)},
    {.Cases = {8}, .Set = Off(15) + Off(14)},

    {.Cases = {5}, .Set = Off(5)},
    {.Cases = {5, 9}, .Trigger = AtOpening, .When = Off(5), .Voltage = sv5V},
    {.Cases = {5, 9}, .Trigger = AtOpening, .When = On(5), .Voltage = sv3V},
    {.Cases = {5, 9, 13},
     .Trigger = AfterChoice,
     .Field = "MODE3V",
     .Options = Option(1),
     .Unless = ThirdLvr,
     .Set = ThirdLvr,
     .Message = LvrBecause3V},
    {.Cases = {5, 9, 13},
     .Trigger = AfterChoice,
     .Field = "LVR",
     .Options = ~Option(2),
     .When = On(5),
     .Set = ThirdLvr,
     .Message = LvrBecause3V},
    {.Cases = {5, 9},
     .Trigger = AfterChoice,
     .Field = "LVR",
     .Options = ~(Option(2) | Option(3)),
     .When = On(12),
     .Set = Off(12),
     .Message = PowerSaveOff},
    {.Cases = {5, 9},
     .Trigger = AfterChoice,
     .Field = "PWRSAV",
     .Options = Option(1),
     .When = Off(11),
     .Set = Off(12),
     .Message = PowerSaveOff},
    {.Cases = {5, 9}, .Chip = "Corvo22", .Set = Off(9)},

    {.Cases = {6},
     .When = Off(5),
     .Unless = SecondLvr,
     .Set = SecondLvr,
     .Voltage = sv5V,
     .Message = LvrAndVoltage},
    {.Cases = {10},
     .When = Off(5),
     .Unless = SecondLvr,
     .Voltage = sv5V,
     .Message = LvrShouldChange,
     .StopsBuild = true},
    {.Cases = {7}, .When = Off(5) + On(11), .Set = Off(11), .Message = LvrBecause12MHz},
    {.Cases = {11}, .When = Off(5) + On(11), .Set = SecondLvr, .Message = LvrBecauseIrc},
    {.Cases = {12}, .When = At8MHz + On(11), .Set = SecondLvr, .Message = LvrBecauseFirc},

    {.Cases = {0, 1, 2, 3, 6, 7, 10}, .Set = Off(14)},
    {.Cases = {0}, .When = At8MHz + On(5), .Set = On(14)},
    {.Cases = {1, 3, 6, 7, 10}, .When = At8MHz + Off(5), .Set = On(14)},
    {.Cases = {2}, .When = At8MHz, .Set = On(14)},
    {.Cases = {2}, .Unless = At8MHz, .Set = Off(5)},
};

bool TConfigurationWord::HasSpecialCase(const std::vector<int> &cases) const {
    return !m_Chip->SpecialCase1Text.isEmpty() && std::ranges::count(cases, m_Chip->SpecialCase1);
}

bool TConfigurationWord::Applies(const TRule &rule, TRuleTrigger trigger) const {
    return HasSpecialCase(rule.Cases) && rule.Trigger & trigger &&
           (!rule.Chip || m_MappedChip == rule.Chip) && (!rule.Field || IsChanged(rule.Field)) &&
           rule.Options >> std::min(m_ChosenOption, 31) & 1 && rule.When.AreIn(ConfigValue) &&
           !(rule.Unless.Mask && rule.Unless.AreIn(ConfigValue));
}

bool TConfigurationWord::CanBeBuilt() const {
    return !m_Chip || std::ranges::none_of(SpecialCases, [&](const TRule &rule) {
        return rule.StopsBuild && Applies(rule, AtOpening);
    });
}

static const QStringList EdgeChips{"Corvo26", "Corvo27", "Corvo24", "Corvo31", "Corvo32", "Corvo33",
                                   "Corvo34", "Corvo35", "Corvo36", "Corvo28", "Corvo29", "Corvo30"};

QStringList TConfigurationWord::ApplySpecialCase(TRuleTrigger trigger) {
    if (!m_Chip) return {};
    QStringList messages;
    for (const TRule &rule : SpecialCases) {
        if (!Applies(rule, trigger)) continue;
        if (rule.Voltage) SetVoltage(*rule.Voltage);
        ConfigValue = rule.Set.PutInto(ConfigValue);
        if (rule.Message) messages << rule.Message;
    }
    if (trigger == AfterChoice && HasSpecialCase({5, 9}))
        messages += EdgeNotice(QStringList{"Corvo22", "Corvo23"} + EdgeChips);
    return messages;
}

// ---- notices

static QString Notice(int index) { return GetLangImportantMessage(g_iLanguage, index); }

int LowVoltageResetNotice(const QString &chip) {
    static const std::pair<const char *, int> notices[] = {{"Corvo75", imLvrChangedReuseRemoved},
                                                           {"Corvo76", imLvrRaised},
                                                           {"Corvo77", imLvrChanged},
                                                           {"Corvo78", imLvrChanged},
                                                           {"Corvo86", imLvrChanged},
                                                           {"Corvo87", imLvrChanged}};
    for (const auto &[name, notice] : notices)
        if (chip == name) return notice;
    return 0;
}

QStringList TConfigurationWord::OscillatorNotice(const QString &chip) const {
    return chip == "Corvo70" && IsChanged("LVR") && IsBitSet(11) ? QStringList(Notice(imFircLimited))
                                                                 : QStringList();
}

// Returns a notice if the user selects rising edges for INT0, which the emulation chip does not support.
QStringList TConfigurationWord::EdgeNotice(const QStringList &chips) const {
    if (!IsChanged("INT0EDGE") || !IsBitSet(8) || !chips.contains(m_MappedChip)) return {};
    return {"Evron04 don't support rising edge,\n" + (m_MappedChip == "Corvo34" ? m_Name : m_MappedChip) +
            " can support rising/falling edge by setting this bit."};
}

bool TConfigurationWord::IsReuseImpossible() const {
    return m_bIsExternalC && !SupportsReuseInC(m_Chip->ChipName, m_MappedChip);
}

QStringList TConfigurationWord::NoticesAtOpening() const {
    if (!m_Chip) return {};
    QStringList notices = OscillatorNotice(m_Chip->ChipName);
    if (const int notice = LowVoltageResetNotice(m_Chip->ChipName)) notices << Notice(notice);
    if (IsReuseImpossible()) notices << Notice(imNoReuseInC);
    return notices;
}

QStringList TConfigurationWord::NoticesAfterChoice() {
    QStringList notices = OscillatorNotice(m_MappedChip);
    if (const int notice = LowVoltageResetNotice(m_Chip->ChipName); notice && IsChanged("LVR"))
        notices << Notice(notice);
    if (IsReuseImpossible() && (IsChanged("REUSE") || IsChanged("nREUSE"))) {
        notices << Notice(imNoReuseInC);
        ConfigValue |= On(14).Value;
    }
    return notices + EdgeNotice(EdgeChips);
}

QStringList TConfigurationWord::NoticesAtCancel() const {
    return m_Chip ? OscillatorNotice(m_Chip->ChipName) : QStringList();
}

// ---- the oscillator

// Creates the second word, whose lowest bits contain the oscillator trim.
void TConfigurationWord::MakeSecondWord() {
    const int bit4 = IsBitSet(4);
    SecondConfigValue = (ConfigValue & ~0x3F) | bit4 << 5 | (BestIrcfOffset & 0x1F);
}

void TConfigurationWord::SetBestIrcf(int offset) {
    BestIrcfOffset = offset;
    const int method = m_Chip->TrimIRCFMethod;
    const bool isInRegister = m_Chip->HasRegisterCalIRCF;
    if (isInRegister && method == tmSecondWord && !HasSpecialTrimMethod(m_MappedChip)) {
        MakeSecondWord();
        ConfigValue &= ~0xF; // the calibration register contains the trim instead
        return;
    }
    if (isInRegister && method != tmRestart && method != tmSecondWord) return;
    if (const _CfgNode *field = TrimField(*m_Chip)) ConfigValue = field->PutInto(ConfigValue, offset);
    if (SecondConfigValue != -1) MakeSecondWord();
}

int OscillatorOutput(const TConfigObject &chip, int configValue, TSupplyVoltage voltage) {
    int output = chip.IRC_OUT;
    if (!chip.SpecialCase1Text.isEmpty() && chip.SpecialCase1 == 2)
        output = (At8MHz + On(5)).AreIn(configValue) ? 0x60 : chip.IRC_OUT_Default;
    return (output & 0xFFFF) | SupplyVoltageBit(voltage);
}
