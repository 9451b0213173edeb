#pragma once

#include "ide/board/RamBank.h"
#include "ide/chip/ConfigObject.h"
#include "ide/debugger/Target.h"

class TChipProperty;
class TDebugHost;

// The emulator board, driven through the library Probelink. A transfer that fails ends the command with a
// TTargetError, so that nothing which needed it passes for done.
class TIceBoard : public TTarget {
public:
    explicit TIceBoard(TDebugHost &host) : m_Host(host) {}

    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip); // of each opened project

    std::function<void(const QString &reason)> OnError; // before each TTargetError
    // Nobody knows which program a board holds that was closed, if only for a moment.
    std::function<void()> OnOpened;
    std::function<void()> WhileBusy; // called every 20 ms of a long transfer; must leave the board alone
    bool NeedsPauses = true;         // as devices do
    void Wait(int milliseconds);

    // ---- connection
    enum TConnection { NoBoard, UsbBoard, SoftwareBoard };
    TConnection LookForBoard();      // finds one that was plugged in, and misses one that was pulled out
    QString ConnectionError() const; // why the last look found none; "" when there is probably none
    void Suspend();                  // before the system sleeps
    void Resume();
    bool BoardInitialisedFlag = false; // since it was plugged in

    // ---- start. Both keep the chip's calibration register.
    int Status();                    // 1, or what is missing: a TProbelinkStatus
    int Initialize(uint8_t &chipId); // the same; with 1 the id is that of the emulation chip
    int Reset();                     // 0, or a TProbelinkStatus
    void ResetOrFail();
    uint8_t ChipId();
    QByteArray WriteProgram(const QByteArray &image); // gives what the ROM holds then
    void StartFreeRun();                              // and does not wait for its end
    void Stop(); // whoever has started it; nobody promises that the memory of a running chip can be used

    // ---- configuration word and oscillator
    bool WriteConfig(uint16_t word);
    uint16_t ReadConfig();
    bool SetOscillatorOutput(int output) override;
    std::optional<uint16_t> MeasureOscillator(); // nothing: this one has failed
    uint8_t WriteCalibration(uint8_t trim);      // gives what the register's bits hold then

    // ---- what every target does
    SimRegisterState GetRegisterState() override;
    QByteArray ReadMemory(TMemorySpace space) override;
    uint8_t ReadByte(TMemorySpace space, int address); // not of the third space
    void WriteMemory(TMemorySpace space, int address, uint8_t value) override;
    void Halt() override { m_HaltRequested = true; }
    void ClearCache() override;

protected:
    void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) override;
    void RunInstruction() override;

private:
    void StartAndWait(int modeSet);
    void ThrowIfFailed(int result); // of a library function that gives 1 for success
    [[noreturn]] void Fail(const QString &reason);
    void NoteOpening(); // after each call that may open the board
    int InBackground(const std::function<int()> &transfer);
    bool PollForStop();
    bool ResumeIfInsideCall();
    void WaitForStop();
    bool TryStop();

    std::optional<uint8_t> ReadCalibration();
    QByteArray ReadBlock(int space);
    void WriteEeprom(int address, uint8_t value);

    TDebugHost &m_Host;
    TCalIrcf2Reg m_Calibration;
    bool m_HasCalibration = false, m_IsBankedChip = false;
    int m_StackLevels = 0;
    bool m_HasEepromRegisters = false; // in the R-plane: the only way to that chip's EEPROM
    TRamBank m_RamBank{{}, {}, {}};
    std::optional<SimRegisterState> m_State; // of this stop
    int m_Openings = 0;                      // after which the board may hold another program
    int m_HarmlessOpenings = 0;              // after which it still holds the same program
    bool m_HaltRequested = false;
    std::function<bool()> m_IsInCall; // the present run does not end there
    bool m_IsBusy = false;            // with a transfer in the background
};
