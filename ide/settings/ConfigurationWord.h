#pragma once

#include "ide/chip/ConfigObject.h"

#include <QStringList>

enum TSupplyVoltage { sv5V, sv3V }; // of the emulator's main board

// A chip's configuration word while the user edits it, together with the supply voltage, which many chips
// keep in their word, and the rules that some chips have beyond their description. A rule may replace a
// choice. The functions that act give what the user has to be told, in order.
class TConfigurationWord {
public:
    TConfigurationWord() = default; // of no chip: it has no fields
    // Another brand calls the chip by a name of its own.
    TConfigurationWord(const TConfigObject &chip, const QString &name, const QString &mappedChip,
                       bool isExternalC);

    int ConfigValue = 0;
    int SecondConfigValue = -1; // for chips that keep the oscillator's trim in a word of its own; -1: none
    int BestIrcfOffset = 0;     // the trim that the calibration found or the user chose
    TSupplyVoltage SupplyVoltage = sv5V;

    const QString &MappedChip() const { return m_MappedChip; } // of the chip
    const std::vector<_CfgNode> &Fields() const;
    QString ValueText() const;      // as many bits as the chip has, "3FFF"
    QString SystemBitsText() const; // bits 15 and 14, in their places

    QStringList Open(int configValue);
    QStringList OpenDefault();
    QStringList Choose(int field, int place); // both as places in their lists
    QStringList ChooseVoltage(TSupplyVoltage voltage);
    QStringList Cancel() const;
    void SetBestIrcf(int offset); // puts it where the chip has its trim

    bool CanChooseVoltage(TSupplyVoltage voltage) const;
    bool CanBeBuilt() const; // false if the build refuses this word

private:
    bool IsBitSet(int bit) const { return ConfigValue >> bit & 1; }
    bool IsChanged(const char *field) const;
    void SetVoltage(TSupplyVoltage voltage);
    void FollowField(const _CfgNode &field);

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
    int m_ChangedField = 0, m_ChosenPlace = 0;
};

// The part of the board's oscillator output that chooses the voltage.
constexpr int SupplyOutput(TSupplyVoltage voltage) { return voltage == sv3V ? 0x100 : 0; }

// What the board's oscillator output is set to for a chip with this word.
int OscillatorOutput(const TConfigObject &chip, int configValue, TSupplyVoltage voltage);

// Some chips reset at another voltage than their first series did: an entry of GetLangImportantMessage, 0 for
// all others.
int LowVoltageResetNotice(const QString &chip);
