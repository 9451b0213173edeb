#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The way to the registers of the older board, which hung on a parallel port or on its maker's own USB
// driver. No system that this library runs on offers either, so its programs never get one.

class TParallelPort {
public:
    virtual ~TParallelPort() = default;
    virtual void WriteData(uint8_t value) = 0;
    virtual void WriteControl(uint8_t value) = 0;
    virtual uint8_t ReadData() = 0;
    virtual uint8_t ReadStatus() = 0;
};

class TPipes {
public:
    virtual ~TPipes() = default;
    virtual bool Write(const uint8_t *data, size_t size) = 0;
    virtual bool Read(uint8_t *data, size_t size) = 0;
};

class TOlderLink {
public:
    struct TFlags {
        uint8_t Value; // as the board gives it
        bool IsConfigured, IsRunning, StackOverflow, StackUnderflow;
        bool IsUpdating = false; // the board's own firmware; it does nothing else meanwhile
    };
    struct TCpu {
        uint16_t NextPC = 0, W = 0;
        uint8_t Status = 0;
        std::array<uint16_t, 8> Stack{};
    };

    virtual ~TOlderLink() = default;
    virtual TFlags Flags() = 0;
    virtual void Configure(const std::vector<uint8_t> &logic) = 0;
    virtual uint8_t ChipCode() = 0; // 4 bits, 15 when no chip answers
    virtual void WriteControl(uint8_t code, uint8_t value) = 0;
    virtual void WriteData(uint8_t high, uint8_t low) = 0; // for the register that WriteControl named
    virtual void WriteRam(uint8_t code, uint8_t address, uint8_t value) {
        WriteControl(code, address);
        WriteData(0, value);
    }
    virtual uint16_t ReadRegister(uint8_t code, uint8_t address) = 0;
    // All at once, where the way to the board offers that; else nothing, and each register is read by itself.
    virtual std::optional<TCpu> ReadCpu() { return {}; }
    virtual std::vector<uint8_t> ReadFPlane() { return {}; }
    virtual void WriteRom(const uint8_t *image, size_t size) = 0;
    virtual void ReadRom(uint8_t *image, size_t size) = 0;
    virtual void WriteConfig(uint16_t config) = 0;
    virtual uint16_t ReadConfig() = 0;

    // Some chips hang on the port directly, the others behind latches.
    bool HasLatches = true;
    bool HasFailed = false; // a transfer, since somebody looked here
};

// A parallel port needs a driver of its own, which this system does not take. Says so, and gives -1.
int InstallPortDriver(const std::function<void(const std::string &message)> &tell);

std::unique_ptr<TOlderLink> OnParallelPort(TParallelPort &port);
std::unique_ptr<TOlderLink> OnPipes(TPipes &pipes);
