#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The connection to the older board, which needs a parallel port or a USB driver of its maker. This library
// only runs on systems that have neither, so only tests create a connection.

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
        uint8_t Value; // the status byte from which the other members were decoded
        bool IsConfigured, IsRunning, StackOverflow, StackUnderflow;
        bool IsUpdating = false; // the board is updating its firmware and does not execute commands
    };
    struct TCpu {
        uint16_t NextPC = 0, W = 0;
        uint8_t Status = 0;
        std::array<uint16_t, 8> Stack{};
    };

    virtual ~TOlderLink() = default;
    virtual TFlags Flags() = 0;
    virtual void Configure(const std::vector<uint8_t> &logic) = 0;
    virtual uint8_t ChipCode() = 0; // 0 to 14; 15: no chip answers
    virtual void WriteControl(uint8_t code, uint8_t value) = 0;
    virtual void WriteData(uint8_t high, uint8_t low) = 0; // writes the register that WriteControl() selected
    virtual void WriteRam(uint8_t code, uint8_t address, uint8_t value) {
        WriteControl(code, address);
        WriteData(0, value);
    }
    virtual uint16_t ReadRegister(uint8_t code, uint8_t address) = 0;
    // These two functions read many registers with one command. They return nothing if the connection does
    // not support this; the caller then reads each register separately.
    virtual std::optional<TCpu> ReadCpu() { return {}; }
    virtual std::vector<uint8_t> ReadFPlane() { return {}; }
    virtual void WriteRom(const uint8_t *image, size_t size) = 0;
    virtual void ReadRom(uint8_t *image, size_t size) = 0;
    virtual void WriteConfig(uint16_t config) = 0;
    virtual uint16_t ReadConfig() = 0;

    bool HasLatches = true; // false: the chip is connected directly to the port, without latches
    bool HasFailed = false; // set if a transfer fails; the caller clears it
};

// Not supported on this system: passes a message to "showError" and returns -1.
int InstallPortDriver(const std::function<void(const std::string &message)> &showError);

std::unique_ptr<TOlderLink> OnParallelPort(TParallelPort &port);
std::unique_ptr<TOlderLink> OnPipes(TPipes &pipes);
