#pragma once

#include "ide/chip/ConfigObject.h"

#include <algorithm>

// The series of chips. TProjectManager::m_ChipSeries contains one of these values.
enum TChipSeries { csCorvo = 101, csGyra = 102, csBrant = 103, csDorsa = 104, csHolt = 201 };

// Helper functions that recognise chips by part of their name.
inline bool StartsWithAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.startsWith(QLatin1String(name)); });
}
inline bool ContainsAny(const QString &chip, std::initializer_list<const char *> names) {
    return std::ranges::any_of(names, [&](const char *name) { return chip.contains(QLatin1String(name)); });
}

// Product lines: groups of chips that share rules. Variants such as "Brant17A" belong to the same line as
// "Brant17". mappedChip is the original name of the chip, which some brands sell under another name. Use
// TUiProcess::EffectiveChipName() to find it.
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

// Returns false if the chip does not support the option REUSE (a second program in the same ROM) in projects
// that use the external C compiler. chipName is the name in the chip's description.
inline bool SupportsReuseInC(const QString &chipName, const QString &mappedChip) {
    return !IsBrant17Line(chipName) && !IsBrant17Line(mappedChip) && !IsJolo02Line(mappedChip);
}

// Returns true for chips with four RAM banks of 128 bytes, and ROM pages of 0x800 words.
inline bool IsBankedChip(const QString &mappedChip) {
    return StartsWithAny(mappedChip, {"Dorsa", "Brant"}) || IsJolo02Line(mappedChip);
}

// Returns true if assembler programs for this chip must not change the bits that select the RAM bank, so that
// these bits stay 0. New projects for such chips contain a notice about this rule.
inline bool KeepsBankBitsZero(const QString &mappedChip) {
    return mappedChip.contains("Brant") || IsJolo02Line(mappedChip);
}
// Like KeepsBankBitsZero(), but for the bits that select the ROM page.
inline bool KeepsPageBitsZero(const QString &mappedChip, int romSize) {
    static const QStringList withOnePage{"Brant02", "Brant03", "Brant04", "Brant05"};
    return KeepsBankBitsZero(mappedChip) && romSize > 0x800 &&
           !withOnePage.contains(mappedChip, Qt::CaseInsensitive);
}

// ---- Rules for single models. Similar rules are in ConfigurationRules.cpp and EvConfigWord.cpp, and rules
// for images are in tools/generate/ChipGroups.h.

// Returns true if the chip's configuration word has no bit 9.
inline bool LacksBit9(const QString &mappedChip) { return mappedChip == "Corvo22"; }

// Returns true if bit 15 must be 0 in the project's configuration word, because the board uses this bit to
// start copying the program, see RunsFromCopy(). chipName is the name in the chip's description.
inline bool LeavesBit15ToBoard(const QString &chipName) { return chipName == "Corvo01"; }

// Returns true if the board executes the chip's program from a second memory. After each download, the board
// has to copy the program into this memory.
inline bool RunsFromCopy(const QString &mappedChip) {
    return mappedChip == "Corvo01" || mappedChip == "Corvo02";
}

// Returns true if the board has to write the chip's EEPROM through two registers of the R-plane.
inline bool HasEepromRegisters(const QString &mappedChip) { return mappedChip == "Corvo25"; }

// Returns true if the SPI clock of the chip is 24 MHz, but the SPI clock on the board is different. For such
// chips, a notice appears after each download.
inline bool HasFasterSpiClock(const QString &mappedChip) { return mappedChip == "Holt07"; }

// Returns true if the trim program, which runs while the oscillator is calibrated, has to begin with the
// instruction "bsf cpucks". For all other chips, the chip's description contains the first instructions.
inline bool HasCpuClockBit(const QString &mappedChip) { return mappedChip == "Corvo71"; }

// Returns true if the chip is an exception to the rules of TTrimMethod: the board is always reset before the
// measurements, and the first configuration word contains the trim even if the method is tmSecondWord.
inline bool HasSpecialTrimMethod(const QString &mappedChip) { return mappedChip == "Corvo39"; }

// ---- The board

// Some of the emulation chips. The values are the numbers that the board reports for them.
enum TEmulationChip {
    ecOld = 0xA0,
    ecOldUpdated = 0xAB, // runs the same programs as ecOld
    ecNewer = 0xA1       // programs for this chip do not run on ecOld
};

// The register bit with which a program selects the ROM page for its next jump or call.
struct TRomPage {
    int Register = 3;  // the register's address in the F-plane
    int Bit = -1;      // -1 if the chip has no such bit
    int Size = 0x1000; // number of words in a ROM page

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
