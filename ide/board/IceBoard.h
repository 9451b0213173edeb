#pragma once

#include "ide/board/RamBank.h"
#include "ide/chip/ConfigObject.h"
#include "ide/debugger/Target.h"

class TChipProperty;
class TDebugHost;

// The emulator board, which is controlled through the library Probelink. If a transfer fails, functions that
// do not return an error throw a TTargetError. This exception ends the current command, so that the command
// cannot report success.
class TIceBoard : public TTarget {
public:
    explicit TIceBoard(TDebugHost &host) : m_Host(host) {}

    // Call this each time a project is opened.
    void SetChipProperty(const TChipProperty &chip, const QString &mappedChip);

    std::function<void(const QString &reason)> OnError; // called before a TTargetError is thrown
    // Called after a new connection to the board has been made. The board may then contain a different
    // program, even if it was only disconnected for a moment.
    std::function<void()> OnConnected;
    // The error message if the board was disconnected for a moment while it contained the user's program.
    static constexpr char ConnectionLost[] =
        "The connection to the emulator board was interrupted. Please download the program again.";
    // Called repeatedly while the IDE waits for the board. The callback must not use the board.
    std::function<void()> WhileBusy;
    bool NeedsPauses = true; // false: Wait() returns immediately, which saves time in tests
    void Wait(int milliseconds);

    // ---- connection
    enum TConnection { NoBoard, UsbBoard, SoftwareBoard };
    TConnection CheckConnection(); // call this regularly to notice when a board is plugged in or removed
    // Returns why CheckConnection() has not found a board, or "" if no board seems to be plugged in.
    QString ConnectionError() const;
    void Suspend();                    // call this before the system goes to sleep
    void Resume();                     // call this after the system has woken up
    bool BoardInitialisedFlag = false; // true if the board has been configured since it was connected

    // ---- start. Initialize() and Reset() preserve the value of the chip's calibration register.
    int Status(); // returns 1 if the board is ready, otherwise a TProbelinkStatus
    // Configures the board, and stores the number of its emulation chip in chipId. Returns 1 for success,
    // otherwise a TProbelinkStatus.
    int Initialize(uint8_t &chipId);
    int Reset(); // returns 0 for success, otherwise a TProbelinkStatus
    void ResetOrFail();
    uint8_t ChipId();
    QByteArray WriteProgram(const QByteArray &image); // returns what it has read back from the ROM
    void StartFreeRun();                              // starts the program, and returns immediately
    // Stops the program, no matter how it was started. Call this before using the chip's memory, which may
    // not be accessible while the program is running.
    void Stop();

    // ---- configuration word and oscillator
    bool WriteConfig(uint16_t word);
    uint16_t ReadConfig();
    bool SetOscillatorOutput(int output) override;
    std::optional<uint16_t> MeasureOscillator(); // returns nothing if the measurement has failed
    // Returns the value of the chip's calibration register. Returns nothing if the chip does not have this
    // register, the board is not ready, or the program cannot be stopped.
    std::optional<uint8_t> ReadCalibration();
    // Writes "trim" to the chip's calibration register, and returns the value that it reads back. If the chip
    // does not have this register, returns "trim".
    uint8_t WriteCalibration(uint8_t trim);

    // ---- what every target does
    SimRegisterState GetRegisterState() override;
    QByteArray ReadMemory(TMemorySpace space) override;
    uint8_t ReadByte(TMemorySpace space, int address); // does not support the EEPROM
    void WriteMemory(TMemorySpace space, int address, uint8_t value) override;
    void Halt() override;
    void ClearCache() override;

protected:
    void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) override;
    void RunInstruction() override;

private:
    void StartAndWait(int modeSet);
    void ThrowIfFailed(int result); // result: of a library function that returns 1 for success
    [[noreturn]] void Fail(const QString &reason);
    // Calls OnConnected if there is a new connection. Call this after library functions that may connect to
    // the board.
    void DetectNewConnection();
    int InBackground(const std::function<int()> &transfer);
    bool PollForStop();
    bool ResumeIfInsideCall();
    void WaitForStop();
    bool TryStop();

    QByteArray ReadBlock(int space);
    void WriteEeprom(int address, uint8_t value);

    TDebugHost &m_Host;
    TCalIrcf2Reg m_Calibration;
    bool m_HasCalibration = false, m_IsBankedChip = false;
    int m_StackLevels = 0;
    bool m_HasEepromRegisters = false; // see HasEepromRegisters() in ChipFamily.h
    TRamBank m_RamBank{{}, {}, {}};
    std::optional<SimRegisterState> m_State; // cached until the program runs again
    int m_Connections = 0;                   // number of connections, except the harmless ones
    int m_HarmlessConnections = 0;           // connections that have not changed the board's program
    bool m_HaltRequested = false;
    std::function<bool()> m_IsInCall; // returns true if the stop was in a new call, so the run continues
    bool m_IsBusy = false;            // a transfer is in progress in the background
};
