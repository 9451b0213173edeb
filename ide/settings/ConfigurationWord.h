#pragma once

#include "ide/chip/ConfigObject.h"

#include <QStringList>

enum TSupplyVoltage { sv5V, sv3V }; // the supply voltage of the emulator's main board

// The configuration word of a chip while it is being edited. It includes the supply voltage, because many
// chips have a field for the voltage. Some chips have additional rules, which may change an option that the
// user has chosen. If a function returns a QStringList, the caller has to show its messages to the user.
class TConfigurationWord {
public:
    TConfigurationWord() = default; // has no chip and no fields
    // name: the name under which the chip is sold. isExternalC: the project uses the external C compiler.
    TConfigurationWord(const TConfigObject &chip, const QString &name, const QString &mappedChip,
                       bool isExternalC);

    int ConfigValue = 0;
    int SecondConfigValue = -1; // the second word of some chips, which contains the oscillator trim; -1: none
    int BestIrcfOffset = 0;     // the trim that the calibration has found or the user has chosen
    TSupplyVoltage SupplyVoltage = sv5V;

    const QString &MappedChip() const { return m_MappedChip; }
    const std::vector<_CfgNode> &Fields() const;
    // These functions return the word as hexadecimal text, such as "1810". ValueText() only includes the bits
    // that the chip has, and SystemBitsText() only includes bits 15 and 14.
    QString ValueText() const;
    QString SystemBitsText() const;

    QStringList Open(int configValue);
    QStringList OpenDefault();
    QStringList Choose(int field, int option); // option: index in the field's Options
    QStringList ChooseVoltage(TSupplyVoltage voltage);
    QStringList NoticesAtCancel() const;
    void SetBestIrcf(int offset); // also updates the configuration word, if it contains the trim

    bool CanChooseVoltage(TSupplyVoltage voltage) const;
    bool CanBeBuilt() const; // returns false if one of the rules prevents a build

private:
    bool IsBitSet(int bit) const { return ConfigValue >> bit & 1; }
    bool IsChanged(const char *field) const;
    void SetVoltage(TSupplyVoltage voltage);
    void ApplyVoltageOf(const _CfgNode &field);

    // ---- the rules: ConfigurationRules.cpp
    enum TRuleTrigger { AtOpening = 1, AfterChoice = 2, Always = 3 };
    struct TRule;
    static const std::vector<TRule> SpecialCases;

    bool HasSpecialCase(const std::vector<int> &cases) const;
    bool Applies(const TRule &rule, TRuleTrigger trigger) const;
    QStringList ApplySpecialCase(TRuleTrigger trigger);
    QStringList NoticesAtOpening() const;
    QStringList NoticesAfterChoice();
    QStringList OscillatorNotice(const QString &chip) const;
    QStringList EdgeNotice(const QStringList &chips) const;
    bool IsReuseImpossible() const;
    void MakeSecondWord();

    const TConfigObject *m_Chip = nullptr;
    QString m_Name, m_MappedChip;
    bool m_bIsExternalC = false;
    int m_ChangedField = 0, m_ChosenOption = 0;
};

// Returns the bit that selects this supply voltage in the value for TTarget::SetOscillatorOutput().
constexpr int SupplyVoltageBit(TSupplyVoltage voltage) { return voltage == sv3V ? 0x100 : 0; }

// Returns the value for TTarget::SetOscillatorOutput() that a chip needs with this configuration word.
int OscillatorOutput(const TConfigObject &chip, int configValue, TSupplyVoltage voltage);

// The options for the low voltage reset of some chips have changed. For these chips, returns the index of a
// notice in GetLangImportantMessage(). Returns 0 for all other chips.
int LowVoltageResetNotice(const QString &chip);
