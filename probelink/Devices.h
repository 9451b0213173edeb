#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

// The two devices that the USB board shows to the system: one takes commands, the other one bulk data.
// A transfer that gets no answer for AnswerTime has failed. Only data that go to a drive on USB have longer.
constexpr int AnswerTime = 2000; // ms

using THidReport = std::array<uint8_t, 64>;

class THidDevice {
public:
    virtual ~THidDevice() = default;
    virtual bool Write(const THidReport &report) = 0;
    virtual bool Read(uint8_t *report) = 0; // the size of a THidReport
};

using TDriveCommand = std::array<uint8_t, 12>;

class TDriveDevice {
public:
    virtual ~TDriveDevice() = default;
    virtual bool Send(const TDriveCommand &command, const uint8_t *data, size_t length) = 0;
    virtual bool Fetch(const TDriveCommand &command, uint8_t *data, size_t length) = 0;
};

// How the devices are recognised, and what the board's firmware expects to hear.
struct TBoardIdentity {
    uint16_t VendorId = 0, ProductId = 0; // 0: nobody has named them, so no board is looked for
    std::string Signature;                // up to 7 characters of the drive's INQUIRY answer
    std::array<uint8_t, 5> GuardBytes{};  // in each command that the drive gets
    std::string ConfigurationFile;        // for the board's logic, beside the program
};

class TBoardDevices {
public:
    virtual ~TBoardDevices() = default;
    virtual const TBoardIdentity &Identity() const = 0;
    virtual std::unique_ptr<THidDevice> OpenHidInterface() = 0; // null when there is none
    virtual std::unique_ptr<TDriveDevice> OpenDrive() = 0;

    std::string ConnectionError; // for the user: why a board that may well be there was not opened
};

// Real devices, or the software board alone where one was started for this program.
bool IsSoftwareBoard();
std::unique_ptr<TBoardDevices> FindBoardDevices();
std::unique_ptr<TBoardDevices> UsbDevices();
std::unique_ptr<TBoardDevices> SoftwareBoardDevices(const std::string &folder);

// Whether the drive says in its INQUIRY answer that it is the board's.
bool IsBoardDrive(TDriveDevice &drive, std::string signature);
