#include "probelink/UsbBoard.h"

#include "platform/Paths.h"
#include "probelink/Probelink.h"
#include "probelink/UsbCommands.h"

#include <QFile>

#include <algorithm>
#include <chrono>
#include <thread>

namespace {

using namespace UsbCommand;

constexpr size_t PieceSize = 512; // bytes in one transfer to or from the drive

void Wait(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

} // namespace

TUsbBoard::TUsbBoard(IceChipState &chip, TFindDevices findDevices)
    : TBoard(chip), m_FindDevices(std::move(findDevices)) {}

// ---- Connection

bool TUsbBoard::Open() {
    if (IsOpen() && StatusByte()) return true;
    Close();
    m_Devices = m_FindDevices();
    m_Hid = m_Devices->OpenHidInterface();
    if (m_Hid) m_Drive = m_Devices->OpenDrive();
    if (IsOpen()) ++m_Openings;
    return IsOpen();
}

void TUsbBoard::Close() {
    m_Hid.reset();
    m_Drive.reset();
}

bool TUsbBoard::Send(uint8_t command, std::initializer_list<int> parameters) {
    if (!m_Hid) return false;
    m_Block[7] = command;
    std::copy(parameters.begin(), parameters.end(), m_Block.begin() + 8);
    return m_Hid->Write(m_Block);
}

std::vector<uint8_t> TUsbBoard::Ask(uint8_t command, std::initializer_list<int> parameters, size_t size) {
    if (!Send(command, parameters)) return {};
    constexpr size_t report = sizeof(THidReport);
    std::vector<uint8_t> answer((size + report - 1) / report * report);
    for (size_t at = 0; at < answer.size(); at += report)
        if (!m_Hid->Read(answer.data() + at)) {
            Close();
            return {};
        }
    return answer;
}

std::optional<uint16_t> TUsbBoard::AskWord(uint8_t command, std::initializer_list<int> parameters) {
    const std::vector<uint8_t> answer = Ask(command, parameters);
    if (answer.empty()) return {};
    return answer[0] << 8 | answer[1];
}

std::optional<uint8_t> TUsbBoard::StatusByte() {
    const std::vector<uint8_t> answer = Ask(ReadStatusByte);
    if (answer.empty()) return {};
    return answer[0];
}

// ---- Start

int TUsbBoard::CheckStatus(uint16_t *status) {
    if (!IsOpen()) return plNoBoard;
    const auto byte = StatusByte();
    if (!byte) return plNoBoard;
    if (status) *status = *byte;
    if (!(*byte & UsbStatus::Powered)) return plNoPower;
    return *byte & UsbStatus::Configured ? 1 : plNotConfigured;
}

int TUsbBoard::Initialize(uint8_t &evChip) {
    constexpr uint16_t firstConfigWord = 0x0100;
    if (!Open()) return plNoBoard;
    if (const int status = CheckStatus(nullptr); status == plNoBoard || status == plNoPower) return status;

    QFile file(FindFile(ProgramFolder() + QString::fromStdString(m_Devices->Identity().ConfigurationFile)));
    if (!file.open(QIODevice::ReadOnly)) return plNoConfigurationFile;
    const QByteArray configuration = file.readAll();
    const bool isAccepted = Configure({configuration.begin(), configuration.end()});
    if (const int status = CheckStatus(nullptr); status != 1) return status;
    if (!isAccepted) return plNotConfigured;

    uint16_t config = 0;
    if (!WriteConfig(firstConfigWord) || !ReadConfig(config) || config != firstConfigWord)
        return CheckStatus(nullptr) == plNoBoard ? plNoBoard : plWrongConfigWord;
    const auto number = EvChipNumber();
    if (!number) return plNoBoard;
    evChip = *number;
    return 1;
}

bool TUsbBoard::Configure(const std::vector<uint8_t> &configuration) {
    const bool isSent = SendPieces(UsbDrive::ConfigurationData, configuration.data(), configuration.size());
    return Send(EndOfConfiguration) && isSent;
}

int TUsbBoard::Reset() {
    constexpr int pause = 12, attempts = 5;
    if (const int status = CheckStatus(nullptr); status != 1) return status;
    if (!Halt() || !ClearBreakPoints()) return plNoBoard;
    Wait(pause);
    for (int i = 0; i < attempts; ++i) {
        const bool isReset = SendControl(UsbControl::Reset);
        const auto next = ReadLocation(TBoardMemory::FPlane, 2);
        if (isReset && next && *next <= 1) return 0;
        Wait(pause);
    }
    return plNoBoard;
}

// ---- State of the CPU

bool TUsbBoard::ReadStatus() {
    if (!IsOpen() || !ReadStackFlags(false)) return false;
    const IceChipState::TRegisterLayout layout = m_Chip.RegisterLayout();
    const auto next = ReadLocation(TBoardMemory::FPlane, 2);
    const auto w = ReadLocation(TBoardMemory::RPlane, layout.WAddress);
    const auto statusRegister = ReadLocation(TBoardMemory::FPlane, 3);
    uint16_t stack[std::size(m_Chip.Status.Stack)];
    if (!next || !w || !statusRegister ||
        !ReadWords(TBoardMemory::RPlane, layout.StackAddress, layout.StackSize, stack))
        return false;

    IceBoardStatus &status = m_Chip.Status;
    status.PC = m_Chip.ShownPC(*next);
    status.W = *w & 0xFF;
    SetStatusFields(status, *statusRegister, layout.StatusMasks);
    for (int i = 0; i < layout.StackSize; ++i) {
        status.PrevStack[i] = status.Stack[i];
        status.Stack[i] = stack[i] & layout.StackMask;
    }
    return true;
}

bool TUsbBoard::ReadStackFlags(bool) {
    const auto status = StatusByte();
    if (!status) return false;
    m_Chip.Status.StackOverFlow.Value = (*status & UsbStatus::Overflow) != 0;
    m_Chip.Status.StackUnderFlow.Value = (*status & UsbStatus::Underflow) != 0;
    return true;
}

// ---- Running

bool TUsbBoard::SendControl(uint16_t control) { return Send(Control, {control >> 8, control & 0xFF}); }

bool TUsbBoard::Halt() { return SendControl(UsbControl::Halt); }
bool TUsbBoard::SetFreeRun() { return SendControl(UsbControl::FreeRun); }
bool TUsbBoard::StepNext() { return SendControl(UsbControl::Step); }
bool TUsbBoard::ClearBreakPoints() { return SendControl(UsbControl::ClearBreakPoints); }

bool TUsbBoard::SetBreakPoint(uint16_t address) {
    return Send(Write, {m_Chip.Frame.BreakPointSpace, 0, address & 0xFF, address >> 8});
}

bool TUsbBoard::IsStopped() {
    const auto status = StatusByte();
    return !status || !(*status & UsbStatus::Running);
}

bool TUsbBoard::GoToPC(uint16_t pc) {
    return WriteLocation(TBoardMemory::FPlane, 2, pc) && SendControl(UsbControl::GoToPC) && StepNext();
}

// ---- Transfers through the drive: blocks of 512 bytes, the last one padded. Shorter data are not padded.

TDriveCommand TUsbBoard::DriveCommand(uint8_t opcode, size_t length) const {
    TDriveCommand command{opcode};
    const auto &guard = m_Devices->Identity().GuardBytes;
    std::copy(guard.begin(), guard.end(), command.begin() + 1);
    command[6] = length >> 8;
    command[7] = length;
    return command;
}

bool TUsbBoard::SendPieces(uint8_t opcode, const uint8_t *data, size_t size) {
    if (!m_Drive) return false;
    const size_t length = std::min(size, PieceSize);
    for (size_t at = 0; at < size; at += length) {
        std::array<uint8_t, PieceSize> piece{};
        std::copy_n(data + at, std::min(length, size - at), piece.begin());
        if (!m_Drive->Send(DriveCommand(opcode, length), piece.data(), length)) return false;
    }
    return true;
}

bool TUsbBoard::FetchPieces(uint8_t opcode, std::vector<uint8_t> &data) {
    if (!m_Drive) return false;
    const size_t length = std::min(data.size(), PieceSize);
    for (size_t at = 0; at < data.size(); at += length) {
        std::array<uint8_t, PieceSize> piece;
        piece.fill(0x55); // a recognisable value for bytes that the board does not send
        if (!m_Drive->Fetch(DriveCommand(opcode, length), piece.data(), length)) return false;
        std::copy_n(piece.begin(), std::min(length, data.size() - at), data.begin() + at);
    }
    return true;
}

bool TUsbBoard::WriteRom(const uint8_t *image, size_t size) {
    if (!Send(OpenRom, {0x80, 5})) return false;
    const bool isSent = SendPieces(UsbDrive::RomToBoard, image, size);
    return Send(EndOfRom) && isSent;
}

bool TUsbBoard::ReadRom(uint8_t *image, size_t size) {
    if (!Send(OpenRom, {0x80, 6})) return false;
    std::vector<uint8_t> data(size);
    const bool isRead = FetchPieces(UsbDrive::RomFromBoard, data);
    if (!Send(EndOfRom) || !isRead) return false;
    std::copy(data.begin(), data.end(), image);
    return true;
}

// ---- Data memory

std::optional<uint16_t> TUsbBoard::ReadLocation(TBoardMemory space, int address) {
    return AskWord(Read, {address & 0xFF, CodesOf(space).Read, 0, 0});
}

bool TUsbBoard::WriteLocation(TBoardMemory space, int address, uint16_t value) {
    return Send(Write, {address & 0xFF, CodesOf(space).Write, value & 0xFF, value >> 8});
}

bool TUsbBoard::ReadWords(TBoardMemory space, int start, int count, uint16_t *words) {
    for (int i = 0; i < count; ++i) {
        const auto word = ReadLocation(space, start + i);
        if (!word) return false;
        words[i] = *word;
    }
    return true;
}

bool TUsbBoard::ReadBytes(TBoardMemory space, int start, int count, uint8_t *bytes) {
    for (int i = 0; i < count; ++i) {
        const auto word = ReadLocation(space, start + i);
        if (!word) return false;
        bytes[i] = *word;
    }
    return true;
}

// Continues after an error, so that as many words as possible are written.
bool TUsbBoard::WriteWords(TBoardMemory space, int start, int count, const uint16_t *words) {
    bool isWritten = true;
    for (int i = 0; i < count; ++i)
        isWritten = WriteLocation(space, start + i, words[i]) && isWritten;
    return isWritten;
}

bool TUsbBoard::WriteBytes(TBoardMemory space, int start, int count, const uint8_t *bytes) {
    bool isWritten = true;
    for (int i = 0; i < count; ++i)
        isWritten = WriteLocation(space, start + i, bytes[i] << 8 | bytes[i]) && isWritten;
    return isWritten;
}

bool TUsbBoard::ReadBlock(TBoardMemory space, int first, int last, uint16_t *words) {
    if (first > last) return false;
    const int code = CodesOf(space).Read << 8, count = last - first + 1;
    const int from = code + first, to = code + last;
    const std::vector<uint8_t> answer =
        Ask(ReadRange, {from & 0xFF, from >> 8, to & 0xFF, to >> 8}, count * 2);
    if (answer.empty()) return false;
    for (int i = 0; i < count; ++i)
        words[i] = answer[2 * i] << 8 | answer[2 * i + 1];
    return true;
}

// ---- Configuration word and oscillator

bool TUsbBoard::ReadConfig(uint16_t &config) {
    const auto word = AskWord(ReadConfigWord);
    config = word.value_or(config);
    return word.has_value();
}

bool TUsbBoard::WriteConfig(uint16_t config) { return Send(WriteConfigWord, {config & 0xFF, config >> 8}); }

std::optional<uint8_t> TUsbBoard::EvChipNumber() {
    const std::vector<uint8_t> answer = Ask(ReadEvChip);
    if (answer.empty()) return {};
    return answer[0];
}

bool TUsbBoard::SetOscillatorOutput(uint16_t value) {
    return Send(SetOscillator, {value & 0xFF, value >> 8});
}

bool TUsbBoard::MeasureOscillator(uint16_t &result) {
    const auto word = AskWord(ReadTrimResult);
    result = word.value_or(result);
    return word.has_value();
}
