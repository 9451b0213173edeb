#pragma once

#include <QString>

#include <vector>

// Some bits of one byte of the chip's memory.
struct TMemoryField {
    int Location = 0, StartBit = 0, Length = 0, Plane = 1; // Plane 1 is the R-plane, any other the F-plane
    int ValueIn(const QByteArray &rPlane, const QByteArray &fPlane) const;
};

// The lines that drive the LCD at one value of the duty field.
struct TDutyOption {
    QString Name;
    int Value = 0, Com = 0, Seg = 0, StartCom = 0, StartSeg = 0;
};

// The LCD of one chip.
struct ConfigureObject {
    int AddressType = 1; // how its memory is laid out: see LcdMapping.cpp
    TMemoryField LcdOn{.Length = 1}, LcdDuty{};
    std::vector<TDutyOption> Options{};
};

// What LcdConfig.xml says of all chips.
class TConfigManager {
public:
    int LoadLcdConfigure(const QString &path); // 1, or 0 at a fault; the chips before it are there
    const ConfigureObject *FindChipConfig(const QString &chip) const;

private:
    struct TChip {
        QString Name;
        ConfigureObject Config;
    };
    std::vector<TChip> m_Chips;
};
