#include "probelink/older/OlderBoard.h"

#include "platform/Paths.h"
#include "probelink/MemoryCheck.h"
#include "tools/common/Text.h"

#include <QFile>

#include <algorithm>
#include <chrono>
#include <thread>

struct TRegisterCodes {
    uint8_t BreakPoint, AfterFreeRun, ResetPulse, Halt, FreeRun, Step, AfterReset, GoToPC;
    uint8_t WriteRPlane, WriteFPlane, ReadSpecial, ReadRPlane, ReadFPlane, Lcd;
};

namespace {

using namespace std::chrono_literals;
void Wait(std::chrono::milliseconds time) { std::this_thread::sleep_for(time); }

constexpr TRegisterCodes UsualCodes = {0, 2, 2, 4, 6, 8, 10, 12, 24, 25, 28, 28, 29, 24};
constexpr TRegisterCodes WideCodes = {0, 6, 4, 8, 12, 16, 20, 24, 48, 50, 60, 60, 62, 48};

constexpr uint16_t NoChip = 0xFFFF;

// The chips that the board can identify. It only reports a code, which several chips can share. The chip name
// from the project is kept if it belongs to this code. Otherwise, the first name is used.
const struct {
    uint32_t Family;
    uint16_t ChipCode;
    std::vector<std::string> Names;
} KnownChips[] = {
    {10, 1, {"Corvo03", "Corvo86", "Corvo75"}},
    {10, 2, {"Corvo114"}},
    {10, 3, {"Corvo07", "Corvo05"}},
    {10, 4, {"Corvo67", "Corvo93", "Corvo94", "Corvo68", "Corvo92", "Corvo95"}},
    {10, 5, {"Corvo47"}},
    {9, 0, {"Brant09"}},
    {12, 0, {"Holt04", "Holt05"}},
};

void SetName(IceChipState &chip, const std::string &name) {
    std::fill(std::begin(chip.ChipName), std::end(chip.ChipName), 0);
    name.copy(chip.ChipName, sizeof chip.ChipName - 1);
}

} // namespace

bool SelectChip(IceChipState &chip, const std::string &name) {
    for (const auto &row : KnownChips)
        for (const std::string &known : row.Names)
            if (Lowered(known) == Lowered(name)) {
                chip.Family = row.Family;
                SetName(chip, known);
                return true;
            }
    return false;
}

TOlderBoard::TOlderBoard(IceChipState &chip, std::unique_ptr<TOlderLink> link, TShowError showError)
    : TBoard(chip), m_Link(std::move(link)), m_ShowError(std::move(showError)) {}

// ---- Start

std::string TOlderBoard::ConfigurationFile() const {
    return m_Chip.Family == 12 ? "iceinit_Holt.rbf" : "iceinit_Corvo.rbf";
}

int TOlderBoard::Initialize(uint16_t &chipCode, bool writeReports, bool configure) {
    if (!m_Link) return -2;
    while (true) {
        m_Chip.Status.ChipCode = chipCode = NoChip;
        const int result = Start(chipCode, writeReports, configure);
        if (result != -2) return result;
        if (!m_ShowError(Format("Board Initialize failure (%x) !", m_Link->Flags().Value), true))
            return result;
    }
}

int TOlderBoard::Start(uint16_t &chipCode, bool writeReports, bool configure) {
    const QString path = ProgramFolder() + QString::fromStdString(ConfigurationFile());
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        m_ShowError(" OPEN FAIL : " + path.toStdString() + " ! ", false);
        return -1;
    }
    const QByteArray logic = file.readAll();
    if (m_Link->Flags().IsUpdating) {
        m_ShowError("AP is in USB Update mode!", false);
        return -2;
    }
    if (configure) m_Link->Configure({logic.begin(), logic.end()});
    Wait(100ms);
    if (!m_Link->Flags().IsConfigured) return -2;

    m_Link->HasLatches = m_Chip.Family != 11;
    PrepareChip();
    const uint16_t code = m_Link->ChipCode();
    if (code == 15) return -2;
    m_Chip.Status.ChipCode = chipCode = code;
    if (m_Chip.Family == 10 && code == 12) m_Link->HasLatches = false;
    for (const auto &row : KnownChips) {
        const auto isShown = [&](const std::string &name) {
            return Lowered(m_Chip.ChipName).starts_with(Lowered(name));
        };
        if (row.Family == m_Chip.Family && row.ChipCode == code &&
            std::none_of(row.Names.begin(), row.Names.end(), isShown))
            SetName(m_Chip, row.Names[0]);
    }
    PrepareChip();
    if (CheckMemory(*this, *this, m_Chip, writeReports) != 0) m_ShowError("Memory Check ERROR !", false);
    Reset();
    return 1;
}

// Writes the configuration word, which chips that are connected through latches need before anything else. If
// the first attempt fails, the function tries once more.
void TOlderBoard::PrepareChip() {
    const uint16_t word = m_Chip.Family == 9 ? 0x0100 : 0x3D00;
    if (m_Link->HasLatches && !WriteConfig(word)) WriteConfig(word);
}

int TOlderBoard::Reset() {
    if (!m_Link) return -1;
    const TRegisterCodes &codes = Codes();
    for (int attempt = 0; attempt < 5; ++attempt) {
        m_Link->WriteControl(codes.Halt, 0);
        m_Link->WriteControl(codes.ResetPulse, 8);
        Wait(12ms);
        m_Link->WriteControl(codes.Halt, 0);
        Wait(12ms);
        m_Link->WriteControl(codes.AfterReset, 0);
        Wait(28ms);
        ReadStatus();
        if (m_Chip.Status.PC == 0) return Halt() ? 0 : -1;
    }
    return -1;
}

// ---- State of the CPU

TOlderLink::TCpu TOlderBoard::ReadCpu() {
    if (const auto cpu = m_Link->ReadCpu()) return *cpu;
    const TRegisterCodes &codes = Codes();
    const uint8_t w = IsWide() ? 0x80 : 0x40, stack = 0x38;
    TOlderLink::TCpu cpu;
    cpu.NextPC = m_Link->ReadRegister(codes.ReadFPlane, 2);
    cpu.W = m_Link->ReadRegister(codes.ReadSpecial, w);
    cpu.Status = m_Link->ReadRegister(codes.ReadFPlane, 3);
    const int levels = std::min<int>(m_Chip.RegisterLayout().StackSize, cpu.Stack.size());
    for (int i = 0; i < levels; ++i)
        cpu.Stack[i] = m_Link->ReadRegister(codes.ReadSpecial, stack + i);
    return cpu;
}

bool TOlderBoard::ReadStatus() {
    if (!m_Link) return false;
    const TOlderLink::TCpu cpu = ReadCpu();
    if (!TakeSuccess()) return false;
    const uint16_t pcMask = IsWide()                                             ? 0x3FFF
                            : m_Chip.Family == 11 && m_Chip.Status.ChipCode == 5 ? 0x0FFF
                                                                                 : 0x1FFF;
    const IceChipState::TRegisterLayout layout = m_Chip.RegisterLayout();
    IceBoardStatus &status = m_Chip.Status;

    const uint16_t next = cpu.NextPC & pcMask;
    status.PC = next ? next - 1 : m_Chip.ResetAddress;
    status.W = cpu.W;
    SetStatusFields(status, cpu.Status, layout.StatusMasks);
    for (int i = 0; i < std::min<int>(layout.StackSize, cpu.Stack.size()); ++i) {
        status.PrevStack[i] = status.Stack[i];
        status.Stack[i] = cpu.Stack[i] & layout.StackMask;
    }
    return ReadStackFlags(false);
}

bool TOlderBoard::ReadStackFlags(bool keepLatched) {
    if (!m_Link) return false;
    IceBoardStatus &status = m_Chip.Status;
    if (keepLatched && (status.StackOverFlow.Value || status.StackUnderFlow.Value)) return true;
    const TOlderLink::TFlags flags = m_Link->Flags();
    if (!TakeSuccess()) return false;
    status.StackOverFlow.Value = flags.StackOverflow;
    status.StackUnderFlow.Value = flags.StackUnderflow;
    return true;
}

// ---- Running

const TRegisterCodes &TOlderBoard::Codes() const { return IsWide() ? WideCodes : UsualCodes; }

bool TOlderBoard::Control(uint8_t code, uint8_t value) {
    if (m_Link) m_Link->WriteControl(code, value);
    return TakeSuccess();
}

bool TOlderBoard::Halt() { return Control(Codes().Halt); }
bool TOlderBoard::SetFreeRun() { return Control(Codes().FreeRun) && Control(Codes().AfterFreeRun); }
bool TOlderBoard::StepNext() { return Control(Codes().Step); }

bool TOlderBoard::IsStopped() {
    const bool isRunning = m_Link && m_Link->Flags().IsRunning;
    return !TakeSuccess() || !isRunning;
}

bool TOlderBoard::SetBreakPoint(uint16_t address) {
    if (!m_Link || !Control(Codes().BreakPoint, m_Link->HasLatches ? 8 : 0)) return false;
    m_Link->WriteData(address >> 8, address);
    return TakeSuccess();
}

bool TOlderBoard::GoToPC(uint16_t pc) {
    if (!Control(Codes().WriteFPlane, 2)) return false;
    m_Link->WriteData(pc >> 8, pc);
    return Control(Codes().GoToPC) && StepNext();
}

// ---- Memory

bool TOlderBoard::WriteRom(const uint8_t *image, size_t size) {
    if (m_Link) m_Link->WriteRom(image, size);
    return TakeSuccess();
}

bool TOlderBoard::ReadRom(uint8_t *image, size_t size) {
    if (m_Link) m_Link->ReadRom(image, size);
    return TakeSuccess();
}

bool TOlderBoard::ReadBytes(TBoardMemory space, int start, int count, uint8_t *bytes) {
    if (!m_Link) return false;
    if (space == TBoardMemory::FPlane && count > 1)
        if (const auto image = m_Link->ReadFPlane(); start >= 0 && start + count <= int(image.size())) {
            std::copy_n(image.begin() + start, count, bytes);
            return TakeSuccess();
        }
    const uint8_t code = space == TBoardMemory::FPlane ? Codes().ReadFPlane
                         : space == TBoardMemory::Lcd  ? Codes().Lcd
                                                       : Codes().ReadRPlane;
    for (int i = 0; i < count; ++i)
        bytes[i] = m_Link->ReadRegister(code | PageOf(start + i), start + i);
    return TakeSuccess();
}

bool TOlderBoard::WriteBytes(TBoardMemory space, int start, int count, const uint8_t *bytes) {
    const uint8_t code = space == TBoardMemory::FPlane ? Codes().WriteFPlane
                         : space == TBoardMemory::Lcd  ? Codes().Lcd
                                                       : Codes().WriteRPlane;
    for (int i = 0; i < count && m_Link; ++i)
        m_Link->WriteRam(code | PageOf(start + i), start + i, bytes[i]);
    return TakeSuccess();
}

// ---- Configuration word

bool TOlderBoard::ReadConfig(uint16_t &config) {
    if (m_Link) config = m_Link->ReadConfig();
    return TakeSuccess();
}

bool TOlderBoard::WriteConfig(uint16_t config) {
    if (m_Link) m_Link->WriteConfig(config);
    return TakeSuccess() && m_Link->ReadConfig() == config;
}
