#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

// The USB board appears to the system as two devices: a HID device for commands, and a drive for large data.

// A transfer fails if the board does not answer within AnswerTime. Writing to the drive of a real board may
// take longer.
constexpr int AnswerTime = 2000; // ms

using THidReport = std::array<uint8_t, 64>;

class THidDevice {
public:
    virtual ~THidDevice() = default;
    virtual bool Write(const THidReport &report) = 0;
    virtual bool Read(uint8_t *report) = 0; // reads sizeof(THidReport) bytes
};

using TDriveCommand = std::array<uint8_t, 12>;

class TDriveDevice {
public:
    virtual ~TDriveDevice() = default;
    virtual bool Send(const TDriveCommand &command, const uint8_t *data, size_t length) = 0;
    virtual bool Fetch(const TDriveCommand &command, uint8_t *data, size_t length) = 0;
};

// The values by which the board is recognised, and the values that its firmware expects.
struct TBoardIdentity {
    uint16_t VendorId = 0, ProductId = 0; // 0: not configured, so the library does not search for a board
    std::string Signature;                // up to 7 characters of the drive's answer to INQUIRY
    std::array<uint8_t, 5> GuardBytes{};  // part of each command to the drive
    std::string ConfigurationFile;        // file in the program folder that configures the board's logic
};

class TBoardDevices {
public:
    virtual ~TBoardDevices() = default;
    virtual const TBoardIdentity &Identity() const = 0;
    virtual std::unique_ptr<THidDevice> OpenHidInterface() = 0; // null if there is no board
    virtual std::unique_ptr<TDriveDevice> OpenDrive() = 0;

    std::string ConnectionError; // message for the user: why no board could be opened
};

// Returns true if a software board has been started for this program. FindBoardDevices() then only returns
// the devices of the software board; otherwise, it only returns those of a real board.
bool IsSoftwareBoard();
std::unique_ptr<TBoardDevices> FindBoardDevices();
std::unique_ptr<TBoardDevices> UsbDevices();
std::unique_ptr<TBoardDevices> SoftwareBoardDevices(const std::string &folder);

// Returns true if the drive's answer to INQUIRY contains the board's signature.
bool IsBoardDrive(TDriveDevice &drive, std::string signature);
