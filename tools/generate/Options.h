#pragma once

#include <cstdint>
#include <span>
#include <string>

// What the build driver says of the chip and the project. Numbers keep the width of the command line; the
// functions below give them as the images hold them.
struct TImageOptions {
    std::string InputPath; // the linker's code file, or a raw image (".bin")
    std::string ChipName;
    std::string IdeVersion;
    std::int32_t IcType = 0;
    std::int32_t DeviceIdLength = 0; // words appended to the image
    std::int32_t IdNumber = 0;
    std::uint16_t ReuseMaxAddress = 0; // last word of the reusable ROM area; 0 for none
    std::int32_t ProductId = 0;
    std::int32_t ObjectDefault = 0;
    std::int32_t RomSize = 0;
    std::int32_t ReuseBit = 0; // set in the configuration word: the ROM is not reused
    std::int32_t ConfigValue = 0;
    std::int32_t SystemConfigOrValue = 0;
    std::int32_t Ircf = 0;
    std::int32_t DataRom = 0; // blocks at the end of the ROM
    std::int32_t DataRomStepRange = 0;
    std::string DataRomAddr;          // "<shift>_<highest bit>" of the data ROM's field
    std::int32_t LibInforAddress = 0; // not 0: the library marker moves

    std::uint16_t Config() const { return static_cast<std::uint16_t>(ConfigValue | SystemConfigOrValue); }
    std::uint16_t BlankWord() const { return static_cast<std::uint16_t>(ObjectDefault); }
    bool IsReuseActive() const { return ReuseMaxAddress != 0 && (Config() & ReuseBit) == 0; }
    // Images with a short ID block are programmed once (OTP).
    bool HasShortId() const {
        return DeviceIdLength == 4 || DeviceIdLength == 5 || DeviceIdLength == 6 || DeviceIdLength == 8;
    }
};

// Either one argument that holds all options by name, or their 21 values alone. Returns 0 or the exit code.
int ReadOptions(std::span<const std::string> arguments, TImageOptions &options);
