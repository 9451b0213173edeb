#pragma once

#include <QStringList>

#include <functional>
#include <optional>
#include <vector>

class TConfigObject;
class TIceBoard;

// Finds the trim value with which the chip's oscillator comes closest to its frequency, by trying all of them
// on the board. The trim program must run there.
class TTrimCalibration {
public:
    // frequency: which one is wanted, where the chip has a list of them.
    TTrimCalibration(TIceBoard &board, const TConfigObject &chip, const QString &mappedChip, int chipSeries,
                     int frequency);

    // Each measurement as it comes: the value as the board got it ("0x0104"), and the frequency.
    std::function<void(const QString &key, const QString &value)> OnMeasured;

    // False without a result: Fault tells why.
    bool FindBestTrim();
    bool FindBestSlowTrim(); // for chips that have a slow oscillator, too
    bool HasSlowOscillator() const;
    int PutSlowTrim(int configValue) const;
    // Writes the result to the chip's register, if it has one. Sets Fault if the register does not keep it.
    void StoreBestTrim();

    int Best = 0;       // as the board got it
    int BestOffset = 0; // counted from the first value
    int BestSlow = 0;   // as a configuration word
    QString Log;        // a line for each value
    QString Error;

private:
    struct TMeasurement {
        int Key;
        uint16_t Frequency;
    };
    struct TRange {
        int First, End;
    };
    TRange Range() const;
    std::optional<int> Target();
    bool TryWord(int value);
    void TryRegister(int value);
    bool WriteWord(int value, const char *fault, const char *difference);
    std::optional<uint16_t> Measure(const QString &key);
    bool Fail(const QString &fault);

    TIceBoard &m_Board;
    const TConfigObject &m_Chip;
    QString m_ChipName;
    int m_ChipSeries, m_Frequency;
    bool m_IsBanked;
    int m_Unanswered = 0; // measurements in a row
    std::vector<TMeasurement> m_Measurements;
};
