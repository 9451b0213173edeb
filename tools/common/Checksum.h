#pragma once

#include <cstdint>
#include <span>

// The checksum of ROM images: CRC-16 with the polynomial 0x8005, starting from 0xFFFF, each word most
// significant bit first. The mask (0x3FFF for 14-bit chips) applies to every word and to the result.
std::uint16_t ComputeImageChecksum(std::span<const std::uint16_t> words, std::uint16_t mask = 0xFFFF);
