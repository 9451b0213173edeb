#pragma once

#include <QString>

#include <vector>

// A field of bits within one byte of the chip's memory.
struct TMemoryField {
    int Location = 0, StartBit = 0, Length = 0, Plane = 1; // Plane 1: the R-plane, otherwise the F-plane
    // Returns the field's value in a copy of the chip's memory, or 0 if the copy does not contain the field.
    int ValueIn(const QByteArray &rPlane, const QByteArray &fPlane) const;
};

// The program selects the LCD's duty, for example 1/4, with a field of bits. This is one value of the field,
// and the lines that drive the LCD then.
struct TDutyOption {
    QString Name;
    // Com and Seg: how many lines are used; StartCom and StartSeg: the first of them.
    int Value = 0, Com = 0, Seg = 0, StartCom = 0, StartSeg = 0;
};

// The LCD controller of one chip.
struct ConfigureObject {
    int AddressType = 1; // the layout of the LCD memory: see LayoutOf() in LcdMapping.cpp
    TMemoryField LcdOn{.Length = 1}, LcdDuty{}; // LcdOn is 0 while the LCD is switched off
    std::vector<TDutyOption> Options{};
};

// The chips that are described in LcdConfig.xml.
class TConfigManager {
public:
    int LoadLcdConfigure(const QString &path); // returns 0 at the first error, but keeps the chips before it
    const ConfigureObject *FindChipConfig(const QString &chip) const; // null if there is none

private:
    struct TChip {
        QString Name;
        ConfigureObject Config;
    };
    std::vector<TChip> m_Chips;
};
