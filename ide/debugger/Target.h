#pragma once

#include "platform/Guard.h"

#include <QByteArray>
#include <QObject>

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

// The registers of the chip's core after a stop.
struct SimRegisterState {
    int16_t W = 0, PC = 0;
    int16_t PageSelect = 0, BankSelect = 0;
    int16_t Z = 0, DC = 0, C = 0;
    std::array<int16_t, 16> Stack{}; // return addresses, the latest first; 0: the level is not used
    int16_t StackOverflow = 0, StackUnderflow = 0;

    int OpenCalls() const { return int(std::find(Stack.begin(), Stack.end(), 0) - Stack.begin()); }
};

enum class TMemorySpace { FPlane, RPlane, Eeprom };

// Thrown if the target did not execute a request. If the error is not caught, the command ends without
// another message, because the user has already seen one.
struct TTargetError : TReportedError {};

// The common interface of the emulator board and the simulator.
//
// Run() and Step() return when the program has stopped. They do nothing if it is already running. While they
// wait, they process events, so another command can run before they return: see TDebugTarget.
class TTarget {
public:
    virtual ~TTarget() = default;

    virtual SimRegisterState GetRegisterState() = 0;
    virtual QByteArray ReadMemory(TMemorySpace space) = 0; // reads the whole space
    virtual void WriteMemory(TMemorySpace space, int address, uint8_t value) = 0;

    // Selects the oscillator signal and the supply voltage of the board. Returns false if there is no board,
    // or if the board does not support the selection.
    virtual bool SetOscillatorOutput(int /*output*/) { return false; }

    // Runs until the program reaches one of "stops", but for at least one instruction. With returnCount,
    // stops are ignored until that many open calls have returned, and also inside new calls. Pass 0 for a
    // step over and 1 for a step out.
    void Run(const std::vector<uint32_t> &stops, std::optional<int> returnCount = {}) {
        TrackRun([&] { RunToStop(stops, returnCount); });
    }
    void Step() {
        TrackRun([this] { RunInstruction(); });
    }
    virtual void Halt() = 0; // asks the program to stop; Run() returns soon afterwards
    // Clears the cached registers and memory. Call this if they may have changed on the chip.
    virtual void ClearCache() {}
    bool IsStopped() const { return !m_IsRunning; }
    // Stops the run and calls "work" after the interrupted command has returned. If nothing is running, calls
    // "work" immediately. Commands use TDebugTarget::StopThen() instead.
    void StopThen(std::function<void()> work);
    // Returns true if StopThen() has been called during a run and its "work" has not started yet.
    bool IsWorkWaiting() const { return !m_WorkAfterRun.empty(); }

protected:
    virtual void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) = 0;
    virtual void RunInstruction() = 0;

private:
    void TrackRun(const std::function<void()> &run);

    bool m_IsRunning = false;
    std::vector<std::function<void()>> m_WorkAfterRun;
    QObject m_Context; // cancels waiting work when the target is destroyed
};
