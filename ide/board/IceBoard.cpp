#include "ide/board/IceBoard.h"

#include "ide/board/ChipFrame.h"
#include "ide/chip/ChipFamily.h"
#include "ide/debugger/DebugHost.h"
#include "probelink/Probelink.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QScopedValueRollback>
#include <QThread>

#include <future>

// How often to try writing the calibration register, which may not accept a value immediately.
constexpr int Attempts = 3;
// The number that selects the USB board in FalxDLLSelectBoard().
constexpr int UsbBoardNumber = 99;

void TIceBoard::SetChipProperty(const TChipProperty &chip, const QString &mappedChip) {
    const TConfigObject &config = *chip.Config;
    FalxDLLChipFrameInfo(MakeChipFrame(chip, mappedChip));
    m_HasCalibration = config.HasRegisterCalIRCF;
    m_Calibration = config.CalIrcf2Reg;
    m_StackLevels = std::min<int>(config.StackSize, SimRegisterState().Stack.size());
    m_IsBankedChip = IsBankedChip(mappedChip);
    m_HasEepromRegisters = HasEepromRegisters(mappedChip);
    m_RamBank = {mappedChip, IceRegister(config, "EV_ADR8"), [this](int address, uint8_t bank) {
                     ThrowIfFailed(FalxDLLR_planeWriteDataRAM(&bank, uint16_t(address), 1));
                     return ReadByte(TMemorySpace::RPlane, address);
                 }};
    ClearCache();
}

void TIceBoard::ClearCache() {
    m_State.reset();
    m_RamBank.ClearCache();
}

// ---- Failures

void TIceBoard::Fail(const QString &reason) {
    ClearCache();
    if (OnError) OnError(reason);
    throw TTargetError{reason};
}

void TIceBoard::ThrowIfFailed(int result) {
    if (result == 1) return;
    switch (Status()) {
    case plNoBoard:
        Fail("The emulator board does not answer. Please check its connection.");
    case plNoPower:
        Fail("The emulator board has no power.");
    case plNotConfigured:
        Fail("The emulator board has lost its program. Please download it again.");
    default:
        Fail("Communication with the emulator board has failed. Please download the program again.");
    }
}

int TIceBoard::InBackground(const std::function<int()> &transfer) {
    const QScopedValueRollback busy(m_IsBusy, true);
    auto result = std::async(std::launch::async, transfer);
    while (result.wait_for(std::chrono::milliseconds(20)) != std::future_status::ready)
        if (WhileBusy) WhileBusy();
    return result.get();
}

void TIceBoard::Wait(int milliseconds) {
    if (!NeedsPauses) return;
    InBackground([=] {
        QThread::msleep(milliseconds);
        return 0;
    });
}

// ---- Connection

TIceBoard::TConnection TIceBoard::CheckConnection() {
    FalxDLLSelectBoard(UsbBoardNumber);
    const bool isConnected = Zentra_CheckUSB_HIDMode(nullptr) == 1;
    DetectNewConnection();
    if (isConnected) return Zentra_IsSoftwareBoard() ? SoftwareBoard : UsbBoard;
    BoardInitialisedFlag = false;
    return NoBoard;
}

void TIceBoard::DetectNewConnection() {
    const int connections = Zentra_BoardOpenings() - m_HarmlessConnections;
    if (m_Connections == connections) return;
    m_Connections = connections;
    BoardInitialisedFlag = false;
    ClearCache();
    if (OnConnected) OnConnected();
}

QString TIceBoard::ConnectionError() const { return QString::fromUtf8(Zentra_BoardObstacle()); }

void TIceBoard::Suspend() { Zentra_SuspendUSB(); }

// Does nothing while a command is using the board, because the command notices by itself if the board has
// been disconnected.
void TIceBoard::Resume() {
    if (m_IsBusy) return;
    // If the old connection still works, the board has not been unplugged while the system was asleep. In
    // this case, it still contains the same program, so the new connection is harmless.
    const bool wasConnected = Status() == 1;
    ZentraReOpenHIDDevice(nullptr);
    Zentra_ResumeUSB();
    if (wasConnected && Status() == 1) ++m_HarmlessConnections;
    DetectNewConnection();
}

// ---- Start

int TIceBoard::Status() { return FalxDLL_CheckDeviceStatus(nullptr); }

int TIceBoard::Initialize(uint8_t &chipId) {
    const auto calibration = ReadCalibration();
    FalxDLLSelectBoard(UsbBoardNumber);
    uint16_t id = 0;
    const int result = InBackground([&] { return FalxDLLBoardInit(1, nullptr, &id, nullptr, 1, 0); });
    chipId = uint8_t(id);
    DetectNewConnection();
    ClearCache();
    if (result == 1 && calibration) WriteCalibration(*calibration);
    return result;
}

void TIceBoard::ResetOrFail() { ThrowIfFailed(Reset() == 0); }

int TIceBoard::Reset() {
    const auto calibration = ReadCalibration();
    ClearCache();
    if (const int result = FalxDLLBoardReset()) return result;
    Stop();
    if (calibration) WriteCalibration(*calibration);
    return 0;
}

uint8_t TIceBoard::ChipId() {
    constexpr uint8_t unread = 0xFF;
    const uint8_t id = FalxDLL_ReadEVchipNumber();
    ThrowIfFailed(id != unread);
    return id;
}

QByteArray TIceBoard::WriteProgram(const QByteArray &image) {
    Stop();
    const auto size = unsigned(image.size());
    QByteArray sent = image, readBack(image.size(), 0);
    ThrowIfFailed(InBackground(
        [&] { return FalxDLLWritePromramROM(reinterpret_cast<unsigned char *>(sent.data()), size); }));
    Wait(100);
    ThrowIfFailed(InBackground(
        [&] { return FalxDLLReadPromramROM(reinterpret_cast<unsigned char *>(readBack.data()), size); }));
    return readBack;
}

void TIceBoard::StartFreeRun() {
    ClearCache();
    ThrowIfFailed(FalxDLLClearBreakPoint());
    ThrowIfFailed(FalxDLLSetFreeRunMode());
    ThrowIfFailed(FalxDLLStepNext());
}

// ---- Configuration word and oscillator

bool TIceBoard::WriteConfig(uint16_t word) { return FalxDLLBoardWriteConfig(word) == 1; }

uint16_t TIceBoard::ReadConfig() {
    uint16_t word = 0;
    ThrowIfFailed(FalxDLLBoardReadConfig(&word));
    return word;
}

bool TIceBoard::SetOscillatorOutput(int output) { return FalxDLL_ZentraICE_IRC_OUT(uint16_t(output)) == 1; }

// The library disconnects from a board that does not answer. If CheckConnection() finds the board again, only
// this measurement has failed, and the calibration can continue.
std::optional<uint16_t> TIceBoard::MeasureOscillator() {
    uint16_t frequency = 0;
    if (FalxDLL_ZentraICE_TRIM_IRC(&frequency) == 1) return frequency;
    if (CheckConnection() == NoBoard) ThrowIfFailed(0);
    return {};
}

static TMemorySpace SpaceOf(const TCalIrcf2Reg &reg) {
    return reg.Plane == "R" ? TMemorySpace::RPlane : TMemorySpace::FPlane;
}

std::optional<uint8_t> TIceBoard::ReadCalibration() {
    if (!m_HasCalibration || Status() != 1 || !TryStop()) return {};
    return ReadByte(SpaceOf(m_Calibration), m_Calibration.Address);
}

uint8_t TIceBoard::WriteCalibration(uint8_t trim) {
    if (!m_HasCalibration) return trim;
    Stop();
    const TMemorySpace space = SpaceOf(m_Calibration);
    const int bits = m_Calibration.Mask(); // reading the other bits may return any value
    int readBack = -1;
    for (int i = 0; i < Attempts && readBack != (trim & bits); ++i) {
        WriteMemory(space, m_Calibration.Address, trim);
        if (m_IsBankedChip && space == TMemorySpace::RPlane) QThread::msleep(5);
        readBack = ReadByte(space, m_Calibration.Address) & bits;
    }
    return uint8_t(readBack);
}

// ---- Registers and memory

SimRegisterState TIceBoard::GetRegisterState() {
    if (m_State) return *m_State;
    ThrowIfFailed(Status()); // a board that was unplugged in the meantime has lost its state
    IceBoardStatus status;
    ThrowIfFailed(FalxDLLBoardReadStatus(&status));
    SimRegisterState state;
    state.W = int16_t(status.W);
    state.PC = int16_t(status.PC);
    int16_t *const fields[] = {&state.PageSelect, &state.BankSelect, &state.Z, &state.DC, &state.C};
    for (size_t i = 0; i < std::size(fields); ++i)
        *fields[i] = int16_t(status.Status[i].Value);
    std::copy(std::begin(status.Stack), std::end(status.Stack), state.Stack.begin());
    state.StackOverflow = int16_t(status.StackOverFlow.Value);
    state.StackUnderflow = int16_t(status.StackUnderFlow.Value);
    m_State = state;
    return state;
}

enum TLibrarySpace { FPlaneWords = 1, RPlaneWords, EepromWords };

QByteArray TIceBoard::ReadBlock(int space) {
    std::array<uint16_t, 256> words{};
    ThrowIfFailed(Zentra_DLLReadDataByWordFastBlock(words.data(), 0, uint16_t(words.size() - 1), space));
    QByteArray bytes;
    for (uint16_t word : words)
        bytes += char(word);
    return bytes;
}

// For the F-plane, returns both halves (see TRamBank) with 256 bytes each. If the chip only has the first
// half, the second half is filled with zeros.
QByteArray TIceBoard::ReadMemory(TMemorySpace space) {
    if (space != TMemorySpace::FPlane)
        return ReadBlock(space == TMemorySpace::RPlane ? RPlaneWords : EepromWords);
    m_RamBank.Select(0);
    const QByteArray firstHalf = ReadBlock(FPlaneWords);
    if (!m_IsBankedChip) return firstHalf + QByteArray(firstHalf.size(), 0);
    m_RamBank.Select(2);
    return firstHalf + ReadBlock(FPlaneWords);
}

uint8_t TIceBoard::ReadByte(TMemorySpace space, int address) {
    uint8_t byte = 0;
    if (space == TMemorySpace::FPlane) {
        m_RamBank.Select(address / 128);
        ThrowIfFailed(FalxDLLReadDataRAM(&byte, uint16_t(address % 256), 1));
    } else {
        ThrowIfFailed(FalxDLLR_PlaneReadDataRAM(&byte, uint16_t(address), 1));
    }
    return byte;
}

void TIceBoard::WriteEeprom(int address, uint8_t value) {
    if (m_HasEepromRegisters) {
        constexpr int dataRegister = 0x1A, addressRegister = 0x1B;
        WriteMemory(TMemorySpace::RPlane, addressRegister, uint8_t(address));
        WriteMemory(TMemorySpace::RPlane, dataRegister, value);
        WriteMemory(TMemorySpace::RPlane, addressRegister, uint8_t(address));
        ReadByte(TMemorySpace::RPlane, dataRegister);
        return;
    }
    uint16_t word = value;
    ThrowIfFailed(
        Zentra_DLLWriteDataByWord(reinterpret_cast<unsigned char *>(&word), short(address), 1, EepromWords));
}

void TIceBoard::WriteMemory(TMemorySpace space, int address, uint8_t value) {
    ClearCache(); // the address may belong to a register of the CPU
    if (space == TMemorySpace::FPlane) {
        if (address >= 256 && !m_IsBankedChip) return; // otherwise, this would overwrite address % 256
        m_RamBank.Select(address / 128);
        ThrowIfFailed(FalxDLLWriteDataRAM(&value, uint16_t(address % 256), 1));
    } else if (space == TMemorySpace::RPlane) {
        ThrowIfFailed(FalxDLLR_planeWriteDataRAM(&value, uint16_t(address), 1));
    } else {
        WriteEeprom(address, value);
    }
}

// ---- Running

constexpr int HaltTime = 2000, PollInterval = 5;
static const char NoHalt[] = "The program on the emulator board could not be stopped.";

bool TIceBoard::TryStop() {
    ThrowIfFailed(FalxDLLSetStepRunMode());
    for (const QDeadlineTimer limit(HaltTime); !PollForStop();) {
        if (limit.hasExpired()) return false;
        if (WhileBusy) WhileBusy();
        QThread::msleep(PollInterval);
    }
    return true;
}

void TIceBoard::Stop() {
    if (!TryStop()) Fail(NoHalt);
}

void TIceBoard::RunToStop(const std::vector<uint32_t> &stops, std::optional<int> returnCount) {
    const int maxOpenCalls = returnCount ? GetRegisterState().OpenCalls() - *returnCount : 0;
    // OpenCalls() counts the stack levels before the first 0, but unused levels are not always 0. If no level
    // is 0, the number of open calls is unknown, and the run ends at the first stop.
    const std::function<bool()> isInCall = [&] {
        const SimRegisterState state = GetRegisterState();
        const int calls = state.OpenCalls();
        return returnCount && calls > maxOpenCalls && calls < m_StackLevels &&
               std::ranges::count(stops, uint16_t(state.PC));
    };
    const QScopedValueRollback ofThisRun(m_IsInCall, isInCall);
    ThrowIfFailed(FalxDLLClearBreakPoint());
    for (uint32_t address : stops)
        ThrowIfFailed(FalxDLLSetBreakPoint(uint16_t(address)));
    StartAndWait(FalxDLLSetFreeRunMode());
}

void TIceBoard::RunInstruction() { StartAndWait(FalxDLLSetStepRunMode()); }

void TIceBoard::StartAndWait(int modeSet) {
    m_HaltRequested = false;
    ClearCache();
    ThrowIfFailed(modeSet);
    ThrowIfFailed(FalxDLLStepNext());
    WaitForStop();
}

// FalxDLLIsBreak() also returns true if the board has been disconnected, so Status() has to confirm the stop.
bool TIceBoard::PollForStop() {
    if (!FalxDLLIsBreak()) return false;
    ThrowIfFailed(Status());
    return FalxDLLIsBreak();
}

// The board stops at each breakpoint, even if the program is inside a new call, where the run should not end.
// In this case, resumes the program and returns true.
bool TIceBoard::ResumeIfInsideCall() {
    if (m_HaltRequested || !m_IsInCall || !m_IsInCall()) return false;
    ClearCache();
    ThrowIfFailed(FalxDLLSetFreeRunMode());
    ThrowIfFailed(FalxDLLStepNext());
    return true;
}

// Stops the program immediately. Otherwise, it would run on if the caller asks the user a question next,
// because WaitForStop() cannot continue until he answers. Errors are ignored here, because WaitForStop()
// sends the command again if the program is still running.
void TIceBoard::Halt() {
    m_HaltRequested = true;
    if (!IsStopped()) FalxDLLSetStepRunMode();
}

// Waits until the program stops. While this function processes events, Halt() may be called.
void TIceBoard::WaitForStop() {
    const int connections = m_Connections;
    QElapsedTimer sinceHalt;
    while (!PollForStop() || ResumeIfInsideCall()) {
        if (sinceHalt.isValid() && sinceHalt.hasExpired(HaltTime)) Fail(NoHalt);
        if (m_HaltRequested && !sinceHalt.isValid()) {
            ThrowIfFailed(FalxDLLSetStepRunMode());
            sinceHalt.start();
        }
        m_Host.ProcessEvents();
        // The chip does not stop by itself after a stack overflow or underflow.
        if (FalxDLLReadStackOverUnderFlowFlag(0, nullptr, nullptr) && m_Host.WarnsOfStackErrors()) Halt();
        if (m_Connections != connections) {
            ThrowIfFailed(Status());
            Fail(ConnectionLost);
        }
        QThread::msleep(PollInterval);
    }
}
