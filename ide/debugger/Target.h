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

// What the chip's core shows after a stop.
struct SimRegisterState {
    int16_t W = 0, PC = 0;
    int16_t PageSelect = 0, BankSelect = 0;
    int16_t Z = 0, DC = 0, C = 0;
    std::array<int16_t, 16> Stack{}; // return addresses, the latest first; 0 is an unused level
    int16_t StackOverflow = 0, StackUnderflow = 0;

    int OpenCalls() const { return int(std::find(Stack.begin(), Stack.end(), 0) - Stack.begin()); }
};

enum class TMemorySpace { FPlane, RPlane, Eeprom };

// The target did not do what it was told to. Ends the command that needed it; the user has been told.
struct TTargetError : TReportedError {};

// What the debugger drives: the emulator board or the simulator. Commands do not ask which one it is.
//
// A run returns when the program has stopped. Events are processed meanwhile, so other commands may arrive;
// those that would pull something away from under the run pass their work to StopThen.
class TTarget {
public:
    virtual ~TTarget() = default;

    virtual SimRegisterState GetRegisterState() = 0;
    virtual QByteArray ReadMemory(TMemorySpace space) = 0; // the whole space
    virtual void WriteMemory(TMemorySpace space, int address, uint8_t value) = 0;

    // False: there is no such oscillator, or no device.
    virtual bool SetOscillatorOutput(int /*output*/) { return false; }

    // To one of these addresses, but at least one instruction. With a number, they count once so many of the
    // open calls have returned, and not in calls made since: 0 for a step over.
    void Run(const std::vector<uint32_t> &stops, std::optional<int> returnCount = {}) {
        TrackRun([&] { RunToStop(stops, returnCount); });
    }
    void Step() {
        TrackRun([this] { RunInstruction(); });
    }
    virtual void Halt() = 0;
    virtual void ClearCache() {} // what is known of the chip since it has stopped
    bool IsStopped() const { return !m_IsRunning; }
    // Stops a run that is in progress and does the work after everything that waits for that run has gone on;
    // at once when there is none.
    void StopThen(std::function<void()> work);
    bool IsWorkWaiting() const { return !m_WorkAfterRun.empty(); } // also for a run that has just ended

protected:
    virtual void RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) = 0;
    virtual void RunInstruction() = 0;

private:
    void TrackRun(const std::function<void()> &run);

    bool m_IsRunning = false;
    std::vector<std::function<void()>> m_WorkAfterRun;
    QObject m_Context; // work that has not begun when the target goes is dropped
};
