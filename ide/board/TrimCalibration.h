#pragma once

#include <QStringList>

#include <functional>
#include <optional>
#include <vector>

class TConfigObject;
class TIceBoard;

// Finds the trim value that brings the chip's oscillator closest to the desired frequency, by trying all
// values on the board. Call TBoardLoader::StartTrimProgram() first.
class TTrimCalibration {
public:
    // "frequency" is an index in IRCFSelections. It is only used if the chip supports several frequencies.
    TTrimCalibration(TIceBoard &board, const TConfigObject &chip, const QString &mappedChip, int chipSeries,
                     int frequency);

    // Called after each successful measurement. "key" is the value that was written to the board, such as
    // "0x0104", or "S_0x0104" for the slow oscillator. "value" is the frequency that the board has measured.
    std::function<void(const QString &key, const QString &value)> OnMeasured;

    // These functions return false if they cannot find a result. Error then contains the reason.
    bool FindBestTrim();
    bool FindBestSlowTrim(); // call this only if HasSlowOscillator() returns true
    bool HasSlowOscillator() const;
    int WithSlowTrim(int configValue) const; // returns the configuration word with the trim BestSlow
    // Writes the best value to the chip's calibration register, if the chip has one. Sets Error if the
    // register is in the F-plane and does not keep the value.
    void StoreBestTrim();

    int Best = 0;       // the best value, as it was written to the board
    int BestOffset = 0; // Best minus the first value that was tried
    int BestSlow = 0;   // a configuration word that contains the best trim of the slow oscillator
    QString Log;        // one line for each measurement except the first one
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
    bool WriteWord(int value, const char *error, const char *difference);
    std::optional<uint16_t> Measure(const QString &key);
    bool Fail(const QString &error);

    TIceBoard &m_Board;
    const TConfigObject &m_Chip;
    QString m_MappedChip;
    int m_ChipSeries, m_Frequency;
    bool m_IsBanked;
    int m_Unanswered = 0; // number of measurements that have failed since the last successful one
    std::vector<TMeasurement> m_Measurements;
};
