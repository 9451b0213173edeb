#include "ide/board/BoardLoader.h"

#include "ide/board/EvConfigWord.h"
#include "ide/board/IceBoard.h"
#include "ide/board/TrimProgram.h"
#include "ide/build/BuildHost.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Notice.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "probelink/Probelink.h"

#include <algorithm>

TBoardLoader::TBoardLoader(TIceBoard &board, TBuildHost &host, const TProjectManager &project,
                           const TChipProperty &chip, const TUiProcess &ui, TSupplyVoltage voltage)
    : m_Board(board), m_Host(host), m_Project(project), m_Chip(chip), m_Config(*chip.Config), m_Ui(ui),
      m_MappedChip(ui.EffectiveChipName(project.m_ChipType)), m_Voltage(voltage) {}

bool TBoardLoader::Error(const QStringList &lines) {
    m_Host.AddOutput(lines);
    return false;
}

// ---- Start

static QString ErrorName(int status) {
    static const std::pair<int, const char *> names[] = {{plNoBoard, "_NO_DEVICE"},
                                                         {plNoPower, "_NO_POWER"},
                                                         {plNotConfigured, "_BITFILE_DOWNLOAD_FAIL"},
                                                         {plWrongConfigWord, "_ERROR_SYS_CFG"},
                                                         {plNoConfigurationFile, "_BITFILE_OPEN_FAIL"}};
    for (const auto &[error, name] : names)
        if (error == status) return name;
    return {};
}

bool TBoardLoader::Initialize() {
    uint8_t id = 0;
    if (const int result = m_Board.Initialize(id); result != 1) {
        const QString error = ErrorName(result);
        QStringList lines{error.isEmpty() ? "Initialize ICE Board Unknow Fail!" : m_Ui.ApTitle + error + "!"};
        if (const QString why = m_Board.ConnectionError(); result == plNoBoard && !why.isEmpty())
            lines << why;
        return Error(lines);
    }
    if (id == m_Config.EVBoardID)
        m_Host.AddOutput({"Initialize ICE Board Success."});
    else if (!m_Config.SubEVBoardID || id != m_Config.SubEVBoardID)
        return Error({"ID from ICE Board does not match project's!"});
    m_Board.BoardInitialisedFlag = true;
    return true;
}

bool ResetBoard(TIceBoard &board, TBuildHost &host, const TUiProcess &ui) {
    const int result = board.Reset();
    const QString error = ErrorName(result);
    host.AddOutput({result == 0       ? "Device Reset Success !"
                    : error.isEmpty() ? "Unknown Error !"
                                      : ui.ApTitle + error + " !"});
    return result == 0;
}

bool TBoardLoader::Reset() { return ResetBoard(m_Board, m_Host, m_Ui); }

bool TBoardLoader::MakeReady(bool forCalibration) {
    static const struct {
        int Status;
        const char *Again, *AtLast;
    } lines[] = {
        {plNoBoard, "No Device, Reinitializing ...", "No Device, Return ..."},
        {plNoPower, "No Power! Reinitializing ...", "No Power! Return ..."},
        {plNotConfigured, "Bit File Download Fail, Reinitializing ...", "Bit File Download Fail, Return ..."},
        {plWrongConfigWord, "Error System Config, Reinitializing ...", "Error System Config, Return ..."},
        {0, "Unknow Error! Return ...", "Unknow Error! Return ..."},
    };
    const auto lineOf = [](int status) {
        return std::ranges::find_if(lines,
                                    [&](const auto &line) { return line.Status == status || !line.Status; });
    };

    if (!forCalibration) m_Host.AddOutput({"Check Device Status ..."});
    int status = m_Board.Status();
    if (status >= 0) return true;
    // A board that has not been used since it was connected may not be configured yet. This is not an error.
    const bool isNew = status == plNotConfigured && !m_Board.BoardInitialisedFlag;
    if (!forCalibration && !isNew) m_Host.AddOutput({lineOf(status)->Again});
    if (!lineOf(status)->Status || (status == plNoPower && !forCalibration)) return false;
    (void)Initialize(); // the next status shows whether it was successful
    status = m_Board.Status();
    if (status >= 0) return true;
    Error({lineOf(status)->AtLast});
    // New projects are set up for an emulator board, but new users may not have one.
    if (status == plNoBoard && !forCalibration)
        m_Host.AddOutput({"No board? Choose Project > Use Software Simulator."});
    return false;
}

// ---- The emulation chip

// Returns true if several emulation chips have this number. VerifyChipIdentity() distinguishes these chips.
static bool HasIdentityRegister(int chipId) { return chipId == ecOld || chipId == ecNewer || chipId == 0x20; }

bool TBoardLoader::CheckChip(int chipId) {
    const int own = m_Config.EVBoardID, other = m_Config.SubEVBoardID;
    const QString wrong = "ERROR : ID from EV Board does not match project's!";
    if (chipId == own) return !HasIdentityRegister(chipId) || VerifyChipIdentity() || Error({wrong});
    if (chipId == ecOld && own == ecNewer) return Error({wrong, "Please Update the newest EV Board."});
    if (chipId == ecOld && own == ecOldUpdated) {
        m_Host.AddOutput({"Wanring : It is old EV Board, Please Update the newest EV Board."});
        return true;
    }
    if (chipId == ecOldUpdated && own == ecOld) return true;
    return (other && chipId == other) || Error({wrong});
}

// Checks the register that distinguishes emulation chips with the same number. If the register has the wrong
// value, a program may have changed it. In this case, resets the board and checks the register again.
bool TBoardLoader::VerifyChipIdentity() {
    constexpr int identity = 0x0F;
    const auto isRight = [&] {
        return m_Board.ReadByte(TMemorySpace::RPlane, identity) == (m_Config.Rplane0fh & 0xFF);
    };
    return isRight() || m_Config.Rplane0fhIgnore || (Reset() && isRight());
}

bool TBoardLoader::WriteConfig(int word) {
    m_Board.WriteConfig(uint16_t(word));
    if (m_Board.ReadConfig() == word) return true;
    ShowNotice("Config values do not match\n");
    return false;
}

void TBoardLoader::SetOscillatorOutput() {
    if (!m_Board.SetOscillatorOutput(OscillatorOutput(m_Config, m_Project.m_ConfigValue, m_Voltage)))
        ShowNotice("Fail to FalxDLL_HalvoICE_IRC_OUT!");
}

// ---- The project's program

bool TBoardLoader::Load(const QString &image) {
    if (!ReadProgram(image)) return Error({".bin File Not Found !"});
    if (!MakeReady(false)) return false;
    const int chipId = m_Board.ChipId();
    m_Host.AddOutput({"Writing Config Value (0x" + HexText(m_Project.m_ConfigValue & 0xFFFF, 4) + ")..."});
    m_ConfigWord = EvConfigWord(m_Project, m_Chip, m_MappedChip, chipId);
    if (!WriteConfig(m_ConfigWord)) return false;
    if (m_Project.m_BestIrcfValue >= 0) m_Board.WriteCalibration(uint8_t(m_Project.m_BestIrcfValue));
    m_Board.Wait(1000);
    // The circuit of another chip may not tolerate the supply voltage of this project, so check the chip
    // before the voltage is changed. But write the configuration word first, because the chip's clock may not
    // run with the previous one.
    if (!CheckChip(chipId)) return false;
    SetOscillatorOutput();

    m_Host.AddOutput({"Downloading ..."});
    bool isLoaded = false;
    try {
        isLoaded = DownloadProgramRom();
    } catch (const TTargetError &) {
    }
    if (isLoaded) return true;
    m_Host.AddOutput({"Fail to Download To ICE !"});
    if (m_Project.GetChipSeriesCode() == csBrant)
        m_Host.AddOutput({m_Ui.IsOwnBrand ? "Please check Device that use Halvo." : "Please check Device."});
    return false;
}

bool TBoardLoader::FinishLoad() {
    if (RunsFromCopy(m_MappedChip) && !CopyCode()) return false;
    m_Host.AddOutput({"Download To ICE Success !"});
    if (HasFasterSpiClock(m_MappedChip)) {
        const QString border(113, '*');
        m_Host.AddOutput(
            {border,
             "[Notice] In real chip, SPI CLOCK source is 24MHz, and its value is different from the "
             "one in ICE !",
             border});
    }
    return true;
}

// Makes the board copy the program into the memory from which it is executed, see RunsFromCopy().
bool TBoardLoader::CopyCode() {
    constexpr int copyBit = 0x8000, copyOutput = 0xC0, statusRegister = 0x37;
    enum { Busy = 0, Failed = 0x20, Done = 0x40, RamFailed = 0x60 };
    const QString &chip = m_Project.m_ChipType;
    const int voltage = SupplyVoltageBit(m_Voltage);
    const bool isStarted = m_Board.WriteConfig(uint16_t(m_ConfigWord | copyBit)) &&
                           m_Board.SetOscillatorOutput(copyOutput | voltage);
    int status = isStarted ? Busy : Failed;
    for (int i = 0; i < 10 && status == Busy; ++i) {
        m_Board.Wait(5);
        status = m_Board.ReadByte(TMemorySpace::RPlane, statusRegister) & RamFailed;
    }
    m_ConfigWord &= ~copyBit;
    const bool hasConfig = WriteConfig(m_ConfigWord);
    const bool isRestored = m_Board.SetOscillatorOutput(voltage) && hasConfig;
    if (status == Done && !isRestored) status = Failed;
    switch (status) {
    case Done:
        m_Host.AddOutput({chip + "  copy code to Evchip success!"});
        return true;
    case Failed:
        return Error({"Error, " + chip + " copy code to Evchip fail!"});
    case RamFailed:
        return Error({"Error, " + chip + " copy code to Evchip \"Ram Fail\"!"});
    default:
        return Error({"Error, " + chip + " copy code to Evchip fail. Maybe hardware fail !"});
    }
}

// ---- The ROM

// Reads the program into m_Program, and truncates it or pads it with zeros to the size of the ROM. If the
// last words of the ROM contain the device ID, they are left out.
bool TBoardLoader::ReadProgram(const QString &path) {
    const auto file = ReadFile(path);
    const bool hasDeviceId = m_Config.DeviceIDLength == 4 && (m_Config.IDNumber & 0xF00) != 0x100;
    const int size = 2 * (m_Chip.RomSize - (hasDeviceId ? m_Config.DeviceIDLength : 0));
    m_Program = file.value_or(QByteArray()).left(size);
    m_Program.resize(size, 0);
    m_ReadBackFile = ReplaceFileExtension(path, "_R.BIN");
    return file.has_value();
}

bool TBoardLoader::DownloadProgramRom() {
    const QByteArray readBack = m_Board.WriteProgram(m_Program);
    (void)WriteFile(m_ReadBackFile, readBack); // so that users can compare the file with the program
    const bool isVerified = VerifyReadBack(readBack);
    return Reset() && isVerified;
}

bool TBoardLoader::VerifyReadBack(const QByteArray &readBack) {
    constexpr int mostMessages = 4;
    int differences = 0;
    for (int i = 0; i < readBack.size() && differences < mostMessages; ++i) {
        // Most program words have 14 bits, so their high byte (at odd addresses) only has 6 bits.
        const int mask = i % 2 && !m_Config.ROMCompare16Bit ? 0x3F : 0xFF;
        if (!((m_Program[i] ^ readBack[i]) & mask)) continue;
        ++differences;
        m_Host.ShowMessage("Download Program ROM Fail !");
    }
    return differences == 0;
}

// ---- The program for the calibration

bool TBoardLoader::StartTrimProgram(const QString &image) {
    if (!ReadProgram(image) || !MakeReady(true) || !CheckChip(m_Board.ChipId())) return false;
    SetOscillatorOutput();
    if (!WriteConfig(TrimProgramConfig(m_MappedChip)) || !DownloadProgramRom()) return false;
    if (m_Config.HasRegisterCalIRCF && !Reset()) return false;
    m_Board.StartFreeRun();
    return true;
}
