#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An ".obj", ".mtp" or ".otp" image: a header of 32 bytes, then the code and the device ID.
struct TRomImage {
    std::string ChipText; // the name of the chip and the version of the IDE: "Corvo11v2.0.1"
    std::uint16_t Config = 0;
    std::uint16_t Checksum = 0;
    std::vector<std::uint16_t> Words;

    std::string Bytes() const;
};

// Returns the word with its two check bits. Bit 15 is set or cleared so that bits 15 and 13 to 7 contain an
// odd number of ones. Bit 14 does the same for bits 14 and 6 to 0. For ctDorsa, bit 0 of the address is
// counted as well for bit 14.
// Only chips of the types ctDorsa and ctCorvo have check bits. For other chips, the word is returned
// unchanged. For ctCorvo, the blank word 0xFFFF is also returned unchanged.
std::uint16_t WithCheckBits(std::uint16_t word, std::size_t address, int chipType);
// Sets the check bits of the first romSize words.
void AddCheckBits(std::vector<std::uint16_t> &words, int romSize, int chipType);

// Returns the image of a second program, for a ROM that already contains a first program. Moves the code up,
// so that it begins after lastAddress, the last address that the first program or its device ID uses. Leaves
// blank words at the old addresses.
TRomImage CopyImageForReuse(TRomImage image, int lastAddress, int deviceIdLength);

// Writes the oscillator's trim value, which is in bits 8 to 12 of "ircf", to the word after the ROM.
void PatchIrcfWord(TRomImage &image, int romSize, int ircf);
