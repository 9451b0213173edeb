#pragma once

#include "probelink/Board.h"
#include "probelink/older/OlderLink.h"

#include <functional>
#include <string>
#include <utility>

// The board before the one on USB. Its registers have other numbers on each chip.
class TOlderBoard : public TBoard {
public:
    // Says what went wrong; gives whether the user wants another try.
    using TTell = std::function<bool(const std::string &message, bool canRetry)>;
    // Without a link every call fails.
    TOlderBoard(IceChipState &chip, std::unique_ptr<TOlderLink> link, TTell tell);

    // As FalxDLLBoardInit: 1, -1 without a file for the board's logic, -2 when the board does not take it.
    int Initialize(uint16_t &chipCode, bool writeReports, bool configure);
    int Reset() override;
    bool ReadStatus() override;
    bool ReadStackFlags(bool keepLatched) override;

    bool Halt() override;
    bool SetFreeRun() override;
    bool StepNext() override;
    bool IsStopped() override;
    bool SetBreakPoint(uint16_t address) override;
    bool ClearBreakPoints() override { return false; } // it cannot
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
    // All since the last call.
    bool TakeResult() { return m_Link && !std::exchange(m_Link->HasFailed, false); }
    bool IsWide() const { return m_Chip.Family == 12 && m_Chip.Status.ChipCode == 13; }
    uint8_t PageOf(int address) const { return IsWide() ? address >> 8 : 0; } // belongs into the code
    const struct TRegisterCodes &Codes() const;

    std::unique_ptr<TOlderLink> m_Link;
    TTell m_Tell;
};

// The chips that the older board's boards carry. False when it knows none of that name.
bool SelectChip(IceChipState &chip, const std::string &name);
