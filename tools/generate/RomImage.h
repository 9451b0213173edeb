#pragma once

#include <cstdint>
#include <string>
#include <vector>

// An ".obj", ".mtp" or ".otp" image: a header of 32 bytes, then the words of code and device ID.
struct TRomImage {
    std::string ChipText; // the header keeps 16 bytes of it
    std::uint16_t Config = 0;
    std::uint16_t Checksum = 0;
    std::vector<std::uint16_t> Words;

    std::string Bytes() const;
};

// Bits 15 and 14 make the ones in each half of a word odd in number. For ctDorsa, bit 0 of the address
// counts, too; only ctDorsa and ctCorvo have check bits.
std::uint16_t WithCheckBits(std::uint16_t word, std::size_t address, int chipType);
void AddCheckBits(std::vector<std::uint16_t> &words, int romSize, int chipType);

// A reusable ROM is programmed a second time behind its first program: moves the code up behind the last
// address of the first area and leaves blank words in its place.
TRomImage CopyImageForReuse(TRomImage image, int lastAddress, int deviceIdLength);

// The oscillator's trim value lies in the word behind the ROM.
void PatchIrcfWord(TRomImage &image, int romSize, int ircf);
