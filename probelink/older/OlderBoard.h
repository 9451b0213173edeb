#pragma once

#include "probelink/Board.h"
#include "probelink/older/OlderLink.h"

#include <functional>
#include <string>
#include <utility>

// The emulator board that was made before the USB board. Its register codes depend on the chip.
class TOlderBoard : public TBoard {
public:
    // Shows an error message. Returns true if the user wants to try again.
    using TShowError = std::function<bool(const std::string &message, bool canRetry)>;
    // If "link" is null, every call fails.
    TOlderBoard(IceChipState &chip, std::unique_ptr<TOlderLink> link, TShowError showError);

    // Returns 1 for success, -1 if the file for the board's logic is missing, -2 for all other errors.
    int Initialize(uint16_t &chipCode, bool writeReports, bool configure);
    int Reset() override;
    bool ReadStatus() override;
    bool ReadStackFlags(bool keepLatched) override;

    bool Halt() override;
    bool SetFreeRun() override;
    bool StepNext() override;
    bool IsStopped() override;
    bool SetBreakPoint(uint16_t address) override;
    bool ClearBreakPoints() override { return false; } // not supported by this board
    bool GoToPC(uint16_t pc) override;

    bool WriteRom(const uint8_t *image, size_t size) override;
    bool ReadRom(uint8_t *image, size_t size) override;
    bool ReadBytes(TBoardMemory space, int start, int count, uint8_t *bytes) override;
    bool WriteBytes(TBoardMemory space, int start, int count, const uint8_t *bytes) override;

    bool ReadConfig(uint16_t &config) override;
    bool WriteConfig(uint16_t config) override;

private:
    int Start(uint16_t &chipCode, bool writeReports, bool configure);
    std::string ConfigurationFile() const;
    void PrepareChip();
    TOlderLink::TCpu ReadCpu();
    bool Control(uint8_t code, uint8_t value = 0);
    // Returns true if all transfers since the last call have succeeded.
    bool TakeSuccess() { return m_Link && !std::exchange(m_Link->HasFailed, false); }
    bool IsWide() const { return m_Chip.Family == 12 && m_Chip.Status.ChipCode == 13; }
    // Returns the upper address bits, which chips with a wide address space expect in the register code.
    // Returns 0 for all other chips.
    uint8_t PageOf(int address) const { return IsWide() ? address >> 8 : 0; }
    const struct TRegisterCodes &Codes() const;

    std::unique_ptr<TOlderLink> m_Link;
    TShowError m_ShowError;
};

// Selects the chip with this name. Returns false if the older board does not support it.
bool SelectChip(IceChipState &chip, const std::string &name);
