#pragma once

#include <cstdint>
#include <span>

// Returns the checksum of a ROM image: a CRC-16 with the polynomial 0x8005 and the initial value 0xFFFF,
// which begins with the most significant bit of each word. The mask is applied to every word and to the
// result. Pass 0x3FFF for chips with 14-bit checksums.
std::uint16_t ComputeImageChecksum(std::span<const std::uint16_t> words, std::uint16_t mask = 0xFFFF);
