#pragma once

#include <QStringList>

#include <functional>
#include <optional>
#include <vector>

class TConfigObject;
class TIceBoard;

// Finds the trim value with which the frequency of the chip's oscillator is closest to the desired one, by
// trying all values on the board. Call TBoardLoader::StartTrimProgram() first.
class TTrimCalibration {
public:
    // "frequency" is an index in IRCFSelections. It is only used if the chip supports several frequencies.
    TTrimCalibration(TIceBoard &board, const TConfigObject &chip, const QString &mappedChip, int chipSeries,
                     int frequency);

    // Called after each measurement with the value that was written to the board, and the frequency that the
    // board returned. Both are texts such as "0x0104".
    std::function<void(const QString &key, const QString &value)> OnMeasured;

    // These functions return false if there is no result. Error contains the reason.
    bool FindBestTrim();
    bool FindBestSlowTrim(); // call this only if HasSlowOscillator() returns true
    bool HasSlowOscillator() const;
    int WithSlowTrim(int configValue) const; // returns the configuration word with the trim BestSlow
    // Writes the best value to the chip's calibration register, if it has one. If a register of the F-plane
    // does not keep the value, sets Error.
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
