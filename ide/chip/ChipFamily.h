#pragma once

#include "ide/chip/ConfigObject.h"

#include <algorithm>

// The series of chips, by the numbers that projects know them by.
enum TChipSeries { csCorvo = 101, csGyra = 102, csBrant = 103, csDorsa = 104, csHolt = 201 };

// Chips that have something in common are told by their names.
inline bool StartsWithAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.startsWith(QLatin1String(name)); });
}
inline bool ContainsAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.contains(QLatin1String(name)); });
}

// Lines of models that share rules. They take the maker's name of the chip, see
// TUiProcess::EffectiveChipName. A variant such as "Brant17A" belongs to the line of its model.
inline bool IsBrant12Line(const QString &mappedChip) {
    return ContainsAny(mappedChip, {"Brant12", "Brant13", "Brant14"});
}
inline bool IsBrant17Line(const QString &mappedChip) {
    return ContainsAny(mappedChip, {"Brant17", "Brant18"});
}
inline bool IsCorvo62Line(const QString &mappedChip) {
    return ContainsAny(mappedChip, {"Corvo62", "Corvo63", "Corvo64", "Corvo65", "Corvo66"});
}
inline bool IsJolo02Line(const QString &mappedChip) { return mappedChip.contains("Jolo02"); }

// Returns false if a program of the external C compiler cannot share the chip's ROM with a second program.
// chipName is the name in the chip's description.
inline bool SupportsReuseInC(const QString &chipName, const QString &mappedChip) {
    return !IsBrant17Line(chipName) && !IsBrant17Line(mappedChip) && !IsJolo02Line(mappedChip);
}

// Chips with four RAM banks of 128 bytes and small ROM pages.
inline bool IsBankedChip(const QString &mappedChip) {
    return StartsWithAny(mappedChip, {"Dorsa", "Brant"}) || IsJolo02Line(mappedChip);
}

// The linker and new projects hold assembler programs of these chips to leaving the bits of the RAM banks
// zero ...
inline bool KeepsBankBitsZero(const QString &mappedChip) {
    return mappedChip.contains("Brant") || IsJolo02Line(mappedChip);
}
// ... and those of the ROM pages.
inline bool KeepsPageBitsZero(const QString &mappedChip, int romSize) {
    static const QStringList withOnePage{"Brant02", "Brant03", "Brant04", "Brant05"};
    return KeepsBankBitsZero(mappedChip) && romSize > 0x800 &&
           !withOnePage.contains(mappedChip, Qt::CaseInsensitive);
}

// ---- Rules for single models. More of them are in ConfigurationRules.cpp and EvConfigWord.cpp, and those
// for images in tools/generate/ChipGroups.h.

// The configuration word has no bit 9.
inline bool LacksBit9(const QString &mappedChip) { return mappedChip == "Corvo22"; }

// The board uses bit 15 of the configuration word to copy the program, so the project leaves it clear. Takes
// the name in the chip's description.
inline bool LeavesBit15ToBoard(const QString &chipName) { return chipName == "Corvo01"; }

// On the board, the program runs from a memory into which the board copies it.
inline bool RunsFromCopy(const QString &mappedChip) {
    return mappedChip == "Corvo01" || mappedChip == "Corvo02";
}

// The board writes the EEPROM through two registers.
inline bool HasEepromRegisters(const QString &mappedChip) { return mappedChip == "Corvo25"; }

// The SPI clock has 24 MHz, but not on the board.
inline bool HasFasterSpiClock(const QString &mappedChip) { return mappedChip == "Holt07"; }

// The trim program sets the bit "cpucks" in place of the instructions in the chip's description.
inline bool HasCpuClockBit(const QString &mappedChip) { return mappedChip == "Corvo71"; }

// ---- The board

// Emulation chips, by the number that the board reports. Others have no special rules.
enum TEmulationChip {
    ecOld = 0xA0,
    ecOldUpdated = 0xAB, // runs the same programs as ecOld
    ecNewer = 0xA1       // its programs do not run on ecOld
};

// How a program selects the upper ROM page for its next jump or call.
struct TRomPage {
    int Register = 3; // F-plane address
    int Bit = -1;     // of that register, -1 when the chip has no such bit
    int Size = 0x1000;

    TRomPage() = default;
    TRomPage(const TConfigObject &config, bool isBanked) {
        if (isBanked) Register = 10, Size = 0x800;
        const QString &text = config.ROMPageSet;
        const int digit = text.lastIndexOf(':') + 1;
        if (digit > 0 && digit < text.size() && text[digit] >= '0' && text[digit] <= '7')
            Bit = text[digit].unicode() - '0';
    }

    int Mask() const { return Bit < 0 ? 0 : 1 << Bit; }
};
