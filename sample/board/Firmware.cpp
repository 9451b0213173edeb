#include "sample/board/Firmware.h"

#include "probelink/SoftwareBoard.h"
#include "probelink/UsbCommands.h"

#include <algorithm>
#include <string_view>

namespace {

std::vector<uint8_t> Word(uint16_t value) { return {uint8_t(value >> 8), uint8_t(value)}; }

std::optional<TBoardMemory> SpaceOfCode(int code) {
    for (const TBoardMemory space : {TBoardMemory::FPlane, TBoardMemory::RPlane, TBoardMemory::Eeprom})
        if (code == CodesOf(space).Read || code == CodesOf(space).Write) return space;
    return {};
}

bool IsOwnConfiguration(const std::vector<uint8_t> &bytes) {
    std::string_view text(reinterpret_cast<const char *>(bytes.data()), bytes.size());
    text = text.substr(0, text.find_last_not_of('\0') + 1);
    return text.starts_with("Zentra software board\n") && text.ends_with("\nend\n");
}

} // namespace

std::vector<uint8_t> TFirmware::Command(const THidReport &block) {
    const uint8_t *const parameters = block.data() + 8;
    const uint16_t first = parameters[0] | parameters[1] << 8, second = parameters[2] | parameters[3] << 8;
    switch (block[7]) {
    case UsbCommand::ReadStatusByte:
        return {Status()};
    case UsbCommand::Control:
        Control(parameters[0] << 8 | parameters[1]);
        return {};
    case UsbCommand::Write:
        WriteLocation(parameters[1], parameters[0], second);
        return {};
    case UsbCommand::Read:
        return ReadRange(first, first);
    case UsbCommand::OpenRom:
        m_RomState = m_Chip.IsRude && m_Chip.IsRunning() ? int(Closed) : parameters[1];
        m_RomPosition = 0;
        return {};
    case UsbCommand::WriteConfigWord:
        if (!IgnoresConfigWord) m_Chip.ConfigWord = first;
        return {};
    case UsbCommand::ReadConfigWord:
        return Word(m_Chip.ConfigWord);
    case UsbCommand::ReadEvChip:
        return {uint8_t(m_Chip.Number())};
    case UsbCommand::ReadTrimResult:
        return IgnoresTrim ? std::vector<uint8_t>() : Word(m_Chip.MeasureOscillator());
    case UsbCommand::EndOfConfiguration:
        m_IsConfigured = IsOwnConfiguration(m_Configuration);
        m_Configuration.clear();
        return {};
    case UsbCommand::EndOfRom:
        if (m_RomState == ForWriting && HasBadRom) m_Rom[0] ^= 0x80;
        if (m_RomState == ForWriting) m_Chip.SetProgram(m_Rom);
        m_RomState = Closed;
        return {};
    case UsbCommand::ReadRange:
        return ReadRange(first, second);
    case UsbCommand::SetOscillator: // only the supply voltage matters to this board
        m_Has3V = first & 0x100;
        return {};
    default:
        return {};
    }
}

uint8_t TFirmware::Status() const {
    const bool bits[] = {true, m_IsConfigured, m_Chip.StackOverflow(), m_Chip.StackUnderflow(),
                         m_Chip.IsRunning()};
    uint8_t status = 0;
    for (size_t i = 0; i < std::size(bits); ++i)
        status |= bits[i] << i;
    return status;
}

void TFirmware::Control(int control) {
    switch (control) {
    case UsbControl::Halt:
        if (!IgnoresHalt) m_Chip.Halt();
        break;
    case UsbControl::FreeRun:
        m_Chip.SetFreeRun();
        break;
    case UsbControl::Step:
        m_Chip.StepNext();
        break;
    case UsbControl::Reset:
        m_Chip.Reset();
        break;
    case UsbControl::GoToPC:
        m_Chip.GoToWrittenPC();
        break;
    case UsbControl::ClearBreakPoints:
        m_Chip.ClearBreakPoints();
        break;
    }
}

void TFirmware::WriteLocation(int code, int address, uint16_t value) {
    if (code == 0)
        m_Chip.AddBreakPoint(value);
    else if (const auto space = SpaceOfCode(code))
        m_Chip.Write(*space, address, value);
}

std::vector<uint8_t> TFirmware::ReadRange(int first, int last) const {
    std::vector<uint8_t> answer;
    const auto space = SpaceOfCode(first >> 8);
    for (int address = first & 0xFF; space && address <= (last & 0xFF); ++address) {
        const std::vector<uint8_t> word = Word(m_Chip.Read(*space, address));
        answer.insert(answer.end(), word.begin(), word.end());
    }
    return answer.empty() ? Word(0) : answer; // an invalid request gets an answer, too
}

// ---- The drive

std::vector<uint8_t> TFirmware::Inquiry() const {
    std::vector<uint8_t> answer(56);
    const std::string signature = SoftwareBoard::Identity().Signature;
    std::copy(signature.begin(), signature.end(), answer.begin() + 36);
    return answer;
}

std::optional<std::vector<uint8_t>> TFirmware::DriveCommand(const TDriveCommand &command,
                                                            const std::vector<uint8_t> &data) {
    if (command[0] == UsbDrive::Inquiry) return Inquiry();
    const auto guard = SoftwareBoard::Identity().GuardBytes;
    if (!std::equal(guard.begin(), guard.end(), command.begin() + 1)) return {};

    const size_t length = command[6] << 8 | command[7];
    // The last piece of a transfer may extend beyond the end of the ROM.
    const size_t inRom = std::min(length, m_Rom.size() - m_RomPosition);
    const auto rom = m_Rom.begin() + m_RomPosition;
    if (command[0] == UsbDrive::ConfigurationData && data.size() == length) {
        m_Configuration.insert(m_Configuration.end(), data.begin(), data.end());
        return std::vector<uint8_t>{};
    }
    if (command[0] == UsbDrive::RomToBoard && m_RomState == ForWriting && data.size() == length) {
        std::copy_n(data.begin(), inRom, rom);
        m_RomPosition += inRom;
        return std::vector<uint8_t>{};
    }
    if (command[0] == UsbDrive::RomFromBoard && m_RomState == ForReading) {
        std::vector<uint8_t> answer(rom, rom + inRom);
        answer.resize(length);
        m_RomPosition += inRom;
        return answer;
    }
    return {};
}
