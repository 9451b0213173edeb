#pragma once

#include <QString>

#include <vector>

// A field of bits within one byte of the chip's memory.
struct TMemoryField {
    int Location = 0, StartBit = 0, Length = 0, Plane = 1; // Plane: 1 for the R-plane, otherwise the F-plane
    // Returns the field's value in a copy of the chip's memory, or 0 if the copy does not contain the field.
    int ValueIn(const QByteArray &rPlane, const QByteArray &fPlane) const;
};

// A duty cycle of the LCD, such as 1/4. The debugged program selects it by writing "Value" to the field
// LcdDuty. The chip then drives the LCD with the given COM and SEG lines.
struct TDutyOption {
    QString Name;
    // Com and Seg: the number of lines that are used; StartCom and StartSeg: the first of these lines.
    int Value = 0, Com = 0, Seg = 0, StartCom = 0, StartSeg = 0;
};

// The LCD controller of one chip.
struct ConfigureObject {
    int AddressType = 1; // the layout of the LCD memory: see LayoutOf() in LcdMapping.cpp
    // LcdOn is 0 while the LCD is switched off. LcdDuty contains the value of the current duty option.
    TMemoryField LcdOn{.Length = 1}, LcdDuty{};
    std::vector<TDutyOption> Options{};
};

// The chips that are described in LcdConfig.xml.
class TConfigManager {
public:
    // Returns 1, or 0 if the file contains an error. The chips before the error can still be used.
    int LoadLcdConfigure(const QString &path);
    const ConfigureObject *FindChipConfig(const QString &chip) const; // null if there is none

private:
    struct TChip {
        QString Name;
        ConfigureObject Config;
    };
    std::vector<TChip> m_Chips;
};
