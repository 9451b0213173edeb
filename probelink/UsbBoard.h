#pragma once

#include "probelink/Board.h"
#include "probelink/Devices.h"

#include <functional>
#include <initializer_list>
#include <optional>
#include <vector>

// The emulator board with a USB connection. Commands and their answers are HID reports of 64 bytes. Programs
// and the configuration of the board's logic are transferred through its drive.
class TUsbBoard : public TBoard {
public:
    using TFindDevices = std::function<std::unique_ptr<TBoardDevices>()>;
    explicit TUsbBoard(IceChipState &chip, TFindDevices findDevices = FindBoardDevices);

    bool Open(); // searches for the board, unless it is already open and answering
    void Close();
    bool IsOpen() const { return m_Hid && m_Drive; }
    bool HasHid() const { return m_Hid != nullptr; }
    int Openings() const { return m_Openings; }
    std::string ConnectionError() const { return m_Devices ? m_Devices->ConnectionError : std::string(); }

    int Initialize(uint8_t &evChip); // see FalxDLLBoardInit()
    int CheckStatus(uint16_t *status);
    int Reset() override;
    bool ReadStatus() override;
    bool ReadStackFlags(bool keepLatched) override;

    bool Halt() override;
    bool SetFreeRun() override;
    bool StepNext() override;
    bool IsStopped() override;
    bool SetBreakPoint(uint16_t address) override;
    bool ClearBreakPoints() override;
    bool GoToPC(uint16_t pc) override;

    bool WriteRom(const uint8_t *image, size_t size) override;
    bool ReadRom(uint8_t *image, size_t size) override;
    bool ReadBytes(TBoardMemory space, int start, int count, uint8_t *bytes) override;
    bool WriteBytes(TBoardMemory space, int start, int count, const uint8_t *bytes) override;
    bool ReadWords(TBoardMemory space, int start, int count, uint16_t *words);
    bool WriteWords(TBoardMemory space, int start, int count, const uint16_t *words);
    bool ReadBlock(TBoardMemory space, int first, int last, uint16_t *words); // uses a single command

    bool ReadConfig(uint16_t &config) override;
    bool WriteConfig(uint16_t config) override;
    std::optional<uint8_t> EvChipNumber();
    bool SetOscillatorOutput(uint16_t value);
    bool MeasureOscillator(uint16_t &result);

private:
    bool Send(uint8_t command, std::initializer_list<int> parameters = {});
    bool SendControl(uint16_t control); // "control" is a value from UsbControl

    // Sends a command and returns its answer, or nothing if the board does not answer. In this case, the
    // connection is closed, so that a late answer is not mistaken for the answer to the next command.
    std::vector<uint8_t> Ask(uint8_t command, std::initializer_list<int> parameters = {}, size_t size = 1);
    std::optional<uint16_t> AskWord(uint8_t command, std::initializer_list<int> parameters = {});
    std::optional<uint16_t> ReadLocation(TBoardMemory space, int address);
    bool WriteLocation(TBoardMemory space, int address, uint16_t value);
    std::optional<uint8_t> StatusByte();
    bool Configure(const std::vector<uint8_t> &configuration);

    TDriveCommand DriveCommand(uint8_t opcode, size_t length) const;
    bool SendPieces(uint8_t opcode, const uint8_t *data, size_t size);
    bool FetchPieces(uint8_t opcode, std::vector<uint8_t> &data);

    TFindDevices m_FindDevices;
    std::unique_ptr<TBoardDevices> m_Devices;
    std::unique_ptr<THidDevice> m_Hid;
    std::unique_ptr<TDriveDevice> m_Drive;
    int m_Openings = 0;
    THidReport m_Block{'U', 'S', 'B', 'C'}; // the last command; unused parameters keep their values
};
