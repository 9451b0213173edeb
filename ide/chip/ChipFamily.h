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

// Chips with four RAM banks of 128 bytes and small ROM pages. Takes the maker's name of the chip, see
// TUiProcess::EffectiveChipName.
inline bool IsBankedChip(const QString &mappedChip) {
    return StartsWithAny(mappedChip, {"Dorsa", "Brant", "Jolo02"});
}

// The linker and new projects hold assembler programs of these chips to leaving the bits of the RAM banks
// zero ...
inline bool KeepsBankBitsZero(const QString &mappedChip) {
    return mappedChip.contains("Brant") || mappedChip.startsWith("Jolo02");
}
// ... and those of the ROM pages.
inline bool KeepsPageBitsZero(const QString &mappedChip, int romSize) {
    static const QStringList withOnePage{"Brant02", "Brant03", "Brant04", "Brant05"};
    return KeepsBankBitsZero(mappedChip) && romSize > 0x800 &&
           !withOnePage.contains(mappedChip, Qt::CaseInsensitive);
}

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
