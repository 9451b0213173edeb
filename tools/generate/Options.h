#pragma once

#include <cstdint>
#include <span>
#include <string>

// The data of the chip and the project, which the IDE passes on the command line.
struct TImageOptions {
    std::string InputPath; // the linker's code file, or a raw image (".bin")
    std::string ChipName;
    std::string IdeVersion;
    std::int32_t IcType = 0;
    std::int32_t DeviceIdLength = 0; // the number of words in the device ID (see DeviceId.h)
    std::int32_t IdNumber = 0;
    // The last address of the first program if the ROM has room for a second program, otherwise 0.
    std::uint16_t ReuseMaxAddress = 0;
    std::int32_t ProductId = 0;
    std::int32_t ObjectDefault = 0; // the blank word, which is the value of unused ROM words
    std::int32_t RomSize = 0;       // in words
    std::int32_t ReuseBit = 0;      // this bit of the configuration word is 0 for a second program
    std::int32_t ConfigValue = 0;
    std::int32_t SystemConfigOrValue = 0; // bits that are always set in the configuration word
    std::int32_t Ircf = 0;                // the trim value of the oscillator, in bits 8 to 12
    std::int32_t DataRom = 0;             // the number of blocks at the end of the ROM that contain data
    std::int32_t DataRomStepRange = 0;    // the number of words in each of these blocks
    // The bits of a device ID word that contain DataRom: "<lowest bit>_<highest bit>".
    std::string DataRomAddr;
    std::int32_t LibInforAddress = 0; // if not 0, the library marker is word 11 of the device ID, not word 0

    std::uint16_t Config() const { return static_cast<std::uint16_t>(ConfigValue | SystemConfigOrValue); }
    std::uint16_t BlankWord() const { return static_cast<std::uint16_t>(ObjectDefault); }
    // Returns whether the image is a second program, for a chip that already contains a first one.
    bool IsReuseActive() const { return ReuseMaxAddress != 0 && (Config() & ReuseBit) == 0; }
    // Returns whether the device ID has a short layout. Chips with such a layout can only be programmed
    // once (OTP).
    bool HasShortId() const {
        return DeviceIdLength == 4 || DeviceIdLength == 5 || DeviceIdLength == 6 || DeviceIdLength == 8;
    }
};

// Reads the command line: either one argument that contains all options with their names, or 21 arguments
// that only contain the values. Returns 0 or a TExitCode.
int ReadOptions(std::span<const std::string> arguments, TImageOptions &options);
