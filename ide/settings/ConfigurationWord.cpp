#include "ide/settings/ConfigurationWord.h"

#include "platform/Numbers.h"

#include <algorithm>

TConfigurationWord::TConfigurationWord(const TConfigObject &chip, const QString &name,
                                       const QString &mappedChip, bool isExternalC)
    : m_Chip(&chip), m_Name(name), m_MappedChip(mappedChip), m_bIsExternalC(isExternalC) {}

const std::vector<_CfgNode> &TConfigurationWord::Fields() const {
    static const std::vector<_CfgNode> none;
    return m_Chip ? m_Chip->ConfigBits : none;
}

QString TConfigurationWord::ValueText() const {
    return HexText(m_Chip ? ConfigValue & m_Chip->ConfigWordMask() : 0, 4);
}

QString TConfigurationWord::SystemBitsText() const { return HexText(ConfigValue & 0xC000, 4); }

bool TConfigurationWord::IsChanged(const char *field) const {
    return m_ChangedField < int(Fields().size()) && Fields()[m_ChangedField].Name == field;
}

// ---- the supply voltage

static bool IsVoltageField(const _CfgNode &field) {
    return field.Name == "3V/5V Selection" || field.Name == "1.8V/3V/5V Selection";
}
static const char *TextOf(TSupplyVoltage voltage) { return voltage == sv5V ? "5V" : "3V"; }

static int IndexOf(const _CfgNode &field, TSupplyVoltage voltage) {
    const auto option = std::ranges::find(field.Options, TextOf(voltage), &_CfgOption::Text);
    return option == field.Options.end() ? -1 : int(option - field.Options.begin());
}

// Sets the supply voltage, and changes the configuration word if it has a field for the voltage.
void TConfigurationWord::SetVoltage(TSupplyVoltage voltage) {
    if (SupplyVoltage == voltage) return;
    SupplyVoltage = voltage;
    for (const _CfgNode &field : Fields())
        if (const int option = IndexOf(field, voltage); IsVoltageField(field) && option >= 0)
            ConfigValue = field.PutInto(ConfigValue, field.Options[option].Value);
}

// Sets the supply voltage that this field selects. Does nothing if the field is not for the voltage.
void TConfigurationWord::ApplyVoltageOf(const _CfgNode &field) {
    const _CfgOption *option = field.OptionOf(field.ValueIn(ConfigValue));
    if (!option) return;
    for (const TSupplyVoltage voltage : {sv5V, sv3V}) {
        const bool isByIndex = field.Name == "MODE3V" && option == field.Options.data() + voltage;
        if (isByIndex || (IsVoltageField(field) && option->Text == TextOf(voltage))) SetVoltage(voltage);
    }
}

bool TConfigurationWord::CanChooseVoltage(TSupplyVoltage voltage) const {
    if (!m_Chip || HasSpecialCase({5, 9})) return false; // a field of the word selects the voltage instead
    const QString &text = voltage == sv5V ? m_Chip->EV_Voltage_5VText : m_Chip->EV_Voltage_3VText;
    const int value = voltage == sv5V ? m_Chip->EV_Voltage_5V : m_Chip->EV_Voltage_3V;
    return text.isEmpty() || value == 1;
}

// ---- what the user does

QStringList TConfigurationWord::Open(int configValue) {
    ConfigValue = configValue;
    m_ChangedField = 0;
    if (CanChooseVoltage(sv3V) && !CanChooseVoltage(sv5V)) SupplyVoltage = sv3V;
    const QStringList messages = ApplySpecialCase(AtOpening);
    for (const _CfgNode &field : Fields())
        if (IsVoltageField(field)) ApplyVoltageOf(field);
    return messages + NoticesAtOpening();
}

QStringList TConfigurationWord::OpenDefault() {
    if (!m_Chip) return {};
    const int oldTrim = OscillatorTrim(*m_Chip, ConfigValue);
    const QStringList messages = Open(m_Chip->DefaultConfigValue);
    // Open() ignores the field MODE3V. Apply it here, because the project may have used another voltage.
    for (const _CfgNode &field : Fields())
        ApplyVoltageOf(field);
    const int trim = OscillatorTrim(*m_Chip, ConfigValue);
    if (trim != oldTrim) BestIrcfOffset = trim; // as if the user had chosen this trim
    if (SecondConfigValue != -1) MakeSecondWord();
    return messages;
}

QStringList TConfigurationWord::Choose(int field, int option) {
    m_ChangedField = field;
    m_ChosenOption = option;
    const _CfgNode &changed = Fields()[field];
    ConfigValue = changed.PutInto(ConfigValue, changed.Options[option].Value);
    if (IsTrimField(changed)) BestIrcfOffset = changed.Options[option].Value;
    QStringList messages = NoticesAfterChoice();
    messages += ApplySpecialCase(AfterChoice);
    if (m_Chip->TrimIRCFMethod == tmSecondWord) MakeSecondWord();
    ApplyVoltageOf(changed); // after the rules, because they may have changed this field again
    return messages;
}

QStringList TConfigurationWord::ChooseVoltage(TSupplyVoltage voltage) {
    SetVoltage(voltage);
    // If the word has a field for the voltage, act as if the user had chosen the voltage in this field.
    for (int i = 0; i < int(Fields().size()); ++i)
        if (const int option = IndexOf(Fields()[i], voltage); IsVoltageField(Fields()[i]) && option >= 0)
            return Choose(i, option);
    return {};
}
