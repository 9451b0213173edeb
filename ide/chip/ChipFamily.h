#pragma once

#include "ide/chip/ConfigObject.h"

#include <algorithm>

// The series of chips, with the values of TProjectManager::m_ChipSeries.
enum TChipSeries { csCorvo = 101, csGyra = 102, csBrant = 103, csDorsa = 104, csHolt = 201 };

// These functions recognise chips by a part of their names.
inline bool StartsWithAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.startsWith(QLatin1String(name)); });
}
inline bool ContainsAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.contains(QLatin1String(name)); });
}

// Product lines: groups of chips that share rules. mappedChip is the name that
// TUiProcess::EffectiveChipName() returns. Variants such as "Brant17A" belong to the same line as "Brant17".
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

// Returns false for chips that do not support the option REUSE (a second program in the same ROM) with the
// external C compiler. chipName is the name in the chip's description.
inline bool SupportsReuseInC(const QString &chipName, const QString &mappedChip) {
    return !IsBrant17Line(chipName) && !IsBrant17Line(mappedChip) && !IsJolo02Line(mappedChip);
}

// Returns true for chips with four RAM banks of 128 bytes, and ROM pages of 0x800 words.
inline bool IsBankedChip(const QString &mappedChip) {
    return StartsWithAny(mappedChip, {"Dorsa", "Brant"}) || IsJolo02Line(mappedChip);
}

// Returns true if assembler programs for this chip must not change the bits that select the RAM bank, so that
// they stay 0. The linker gets an option for this, and new projects contain a notice.
inline bool KeepsBankBitsZero(const QString &mappedChip) {
    return mappedChip.contains("Brant") || IsJolo02Line(mappedChip);
}
// Like KeepsBankBitsZero(), but for the bits that select the ROM page.
inline bool KeepsPageBitsZero(const QString &mappedChip, int romSize) {
    static const QStringList withOnePage{"Brant02", "Brant03", "Brant04", "Brant05"};
    return KeepsBankBitsZero(mappedChip) && romSize > 0x800 &&
           !withOnePage.contains(mappedChip, Qt::CaseInsensitive);
}

// ---- Rules for single models. More of them are in ConfigurationRules.cpp and EvConfigWord.cpp, and those
// for images in tools/generate/ChipGroups.h.

// The configuration word has no bit 9.
inline bool LacksBit9(const QString &mappedChip) { return mappedChip == "Corvo22"; }

// On the board, bit 15 of the configuration word starts copying the program, see RunsFromCopy(). So it must
// be 0 in the project's word. chipName is the name in the chip's description.
inline bool LeavesBit15ToBoard(const QString &chipName) { return chipName == "Corvo01"; }

// On the board, the program is executed from a second memory, into which the board has to copy it first.
inline bool RunsFromCopy(const QString &mappedChip) {
    return mappedChip == "Corvo01" || mappedChip == "Corvo02";
}

// The board has to write the EEPROM through two registers of the R-plane.
inline bool HasEepromRegisters(const QString &mappedChip) { return mappedChip == "Corvo25"; }

// The SPI clock of the chip is 24 MHz, but the board uses another one.
inline bool HasFasterSpiClock(const QString &mappedChip) { return mappedChip == "Holt07"; }

// The trim program, which runs while the oscillator is calibrated, sets the bit "cpucks". For other chips, it
// begins with the instructions in the chip's description.
inline bool HasCpuClockBit(const QString &mappedChip) { return mappedChip == "Corvo71"; }

// ---- The board

// Some emulation chips, with the numbers that the board reports.
enum TEmulationChip {
    ecOld = 0xA0,
    ecOldUpdated = 0xAB, // runs the same programs as ecOld
    ecNewer = 0xA1       // its programs do not run on ecOld
};

// The register bit with which a program selects the ROM page for its next jump or call.
struct TRomPage {
    int Register = 3;  // F-plane address
    int Bit = -1;      // -1: the chip has no such bit
    int Size = 0x1000; // number of words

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
