#pragma once

#include "probelink/Devices.h"
#include "sample/board/EmulatedChip.h"

#include <optional>
#include <vector>

// Executes the commands that the software board receives through its two USB devices.
class TFirmware {
public:
    explicit TFirmware(TEmulatedChip &chip) : m_Chip(chip), m_Rom(chip.RomSize()) {}

    // Executes a command and returns its answer, which the caller sends as one or more reports.
    std::vector<uint8_t> Command(const THidReport &block);
    // Executes a command for the drive and returns its answer, which may be empty. Returns nothing if the
    // command is invalid.
    std::optional<std::vector<uint8_t>> DriveCommand(const TDriveCommand &command,
                                                     const std::vector<uint8_t> &data);

    const char *Supply() const { return m_Has3V ? "3V" : "5V"; }

    bool IgnoresHalt = false, IgnoresConfigWord = false, IgnoresTrim = false, HasBadRom = false;

private:
    uint8_t Status() const;
    void Control(int control);
    void WriteLocation(int code, int address, uint16_t value);
    std::vector<uint8_t> ReadRange(int first, int last) const;
    std::vector<uint8_t> Inquiry() const;

    TEmulatedChip &m_Chip;
    std::vector<uint8_t> m_Configuration, m_Rom;
    bool m_IsConfigured = false, m_Has3V = false;
    enum { Closed = 0, ForWriting = 5, ForReading = 6 };
    int m_RomState = Closed;
    // The position in the ROM at which the next piece of a transfer begins. The addresses in the
    // commands are ignored.
    size_t m_RomPosition = 0;
};
