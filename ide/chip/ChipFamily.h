#pragma once

#include "ide/chip/ConfigObject.h"

// Chips with four RAM banks of 128 bytes and small ROM pages. Takes the maker's name of the chip, see
// TUiProcess::EffectiveChipName.
inline bool IsBankedChip(const QString &mappedName) {
    for (const char *family : {"Dorsa", "Brant", "Jolo02"})
        if (mappedName.startsWith(QLatin1String(family))) return true;
    return false;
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
