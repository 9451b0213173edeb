#include "probelink/SoftwareBoard.h"
#include "sample/board/Firmware.h"

#include <QCoreApplication>

#include <cstdio>
#include <cstring>
#include <iostream>
#include <sstream>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

// SoftwareBoard CHIP FOLDER
//
// Simulates an emulator board with the chip CHIP. Programs that are started with ZENTRA_SOFTWARE_BOARD=FOLDER
// use this board. It runs until its standard input is closed. Tests control the board by writing commands to
// its standard input. Most of these commands simulate an error. The answer is "ok" unless another answer is
// listed:
//   fail N        the Nth transfer from now on fails
//   silent N      the Nth transfer from now on and all later transfers get no answer
//   ignore halt   a running program cannot be stopped
//   ignore config the configuration word cannot be changed
//   ignore trim   the oscillator is not measured
//   be rude       the chip behaves as badly as a real board may: see TEmulatedChip::IsRude
//   press reset   presses the reset button on the board
//   spoil rom     each download stores a wrong byte in the ROM
//   vanish        unplugs the board
//   return        plugs the board in again; program, configuration and settings ("be rude") are lost
//   replug        unplugs the board and plugs it in again, but it keeps its power supply and its data
//   transfers     answers with the number of transfers so far
//   supply        answers with the supply voltage of the circuit around the chip: "3V" or "5V"

namespace {

using TPacket = std::vector<uint8_t>;

// One of the board's two USB devices. Only one program at a time can open it.
class TDevice {
public:
    explicit TDevice(const std::string &path) : m_Path(path) {}
    ~TDevice() { Vanish(); }

    bool Appear() {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        if (m_Path.size() >= sizeof address.sun_path) return false;
        std::strcpy(address.sun_path, m_Path.c_str());
        m_Listener = ::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
        return ::bind(m_Listener, reinterpret_cast<sockaddr *>(&address), sizeof address) == 0 &&
               ::listen(m_Listener, 4) == 0;
    }
    void Vanish() {
        ::close(m_Listener);
        ::close(m_Program);
        m_Listener = m_Program = -1;
        ::unlink(m_Path.c_str());
    }

    int Listener() const { return m_Listener; }
    int Program() const { return m_Program; }
    void Accept() {
        const int program = ::accept(m_Listener, nullptr, nullptr);
        pollfd hangUp{m_Program, 0, 0};
        const bool isTaken = m_Program >= 0 && ::poll(&hangUp, 1, 0) == 0;
        if (isTaken) {
            ::close(program);
            return;
        }
        ::close(m_Program);
        m_Program = program;
    }
    TPacket Receive() {
        TPacket packet(SoftwareBoard::LargestPacket);
        const ssize_t size = ::recv(m_Program, packet.data(), packet.size(), 0);
        if (size <= 0) { // the program has closed the device
            ::close(m_Program);
            m_Program = -1;
        }
        packet.resize(std::max<ssize_t>(size, 0));
        return packet;
    }
    void Send(const TPacket &packet) { ::send(m_Program, packet.data(), packet.size(), MSG_NOSIGNAL); }

private:
    std::string m_Path;
    int m_Listener = -1, m_Program = -1;
};

class TSoftwareBoard {
public:
    explicit TSoftwareBoard(const std::string &folder)
        : m_Folder(folder), m_Hid(folder + "/" + SoftwareBoard::HidSocket),
          m_Drive(folder + "/" + SoftwareBoard::DriveSocket) {}
    ~TSoftwareBoard() {
        Vanish();
        ::rmdir(m_Folder.c_str()); // has no effect if the folder is not empty
    }

    bool Load(const QString &chip) {
        m_ChipName = chip;
        return PowerOn();
    }
    bool Appear() { return m_Hid.Appear() && m_Drive.Appear(); }
    void Vanish() {
        m_Hid.Vanish();
        m_Drive.Vanish();
    }
    void Work();

private:
    bool PowerOn() {
        m_Chip = std::make_unique<TEmulatedChip>();
        if (!m_Chip->Load(m_ChipName)) return false;
        m_Fail = m_Silent = 0;
        m_Firmware = std::make_unique<TFirmware>(*m_Chip);
        return true;
    }

    enum TOutcome { Done, Failed, Silent };
    TOutcome NextTransfer();
    void HandleReport(const TPacket &packet);
    void HandleDriveCommand(const TPacket &packet);
    bool ReadCommands();
    std::string ExecuteCommand(const std::string &line);

    std::string m_Folder;
    QString m_ChipName;
    std::unique_ptr<TEmulatedChip> m_Chip;
    std::unique_ptr<TFirmware> m_Firmware;
    TDevice m_Hid, m_Drive;
    int m_Transfers = 0;
    // The number of the transfer that fails, and of the first transfer that gets no answer; 0: none.
    int m_Fail = 0, m_Silent = 0;
};

TSoftwareBoard::TOutcome TSoftwareBoard::NextTransfer() {
    ++m_Transfers;
    if (m_Silent && m_Transfers >= m_Silent) return Silent;
    return m_Transfers == m_Fail ? Failed : Done;
}

void TSoftwareBoard::HandleReport(const TPacket &packet) {
    THidReport report{};
    if (packet.size() != report.size()) return;
    std::copy(packet.begin(), packet.end(), report.begin());
    const TOutcome outcome = NextTransfer();
    if (outcome == Silent) return;
    m_Hid.Send({outcome == Done});
    if (outcome == Failed) return;

    TPacket answer = m_Firmware->Command(report);
    answer.resize((answer.size() + sizeof report - 1) / sizeof report * sizeof report);
    for (auto at = answer.begin(); at != answer.end(); at += sizeof report) {
        const TOutcome outcome = NextTransfer();
        if (outcome == Silent) return;
        m_Hid.Send(outcome == Failed ? TPacket{0} : TPacket(at, at + sizeof report));
    }
}

void TSoftwareBoard::HandleDriveCommand(const TPacket &packet) {
    TDriveCommand command{};
    if (packet.size() < command.size()) return;
    std::copy_n(packet.begin(), command.size(), command.begin());
    const TOutcome outcome = NextTransfer();
    if (outcome == Silent) return;
    std::optional<TPacket> answer;
    if (outcome == Done)
        answer = m_Firmware->DriveCommand(command, {packet.begin() + command.size(), packet.end()});
    if (answer) answer->insert(answer->begin(), true);
    m_Drive.Send(answer.value_or(TPacket{false}));
}

std::string TSoftwareBoard::ExecuteCommand(const std::string &line) {
    std::istringstream words(line);
    std::string command;
    int count = 0;
    words >> command >> count;
    if (line == "transfers") return std::to_string(m_Transfers);
    if (line == "supply") return m_Firmware->Supply();
    if (command == "fail" && count > 0)
        m_Fail = m_Transfers + count;
    else if (command == "silent" && count > 0)
        m_Silent = m_Transfers + count;
    else if (line == "ignore halt")
        m_Firmware->IgnoresHalt = true;
    else if (line == "ignore config")
        m_Firmware->IgnoresConfigWord = true;
    else if (line == "ignore trim")
        m_Firmware->IgnoresTrim = true;
    else if (line == "be rude")
        m_Chip->IsRude = true;
    else if (line == "press reset")
        m_Chip->Reset();
    else if (line == "spoil rom")
        m_Firmware->HasBadRom = true;
    else if (line == "vanish")
        Vanish();
    else if (line == "replug")
        Vanish(), Appear();
    else if (line != "return" || !PowerOn() || !Appear())
        return "This command is unknown or has failed.";
    return "ok";
}

// Executes commands from the standard input. Returns false at the end of the input.
bool TSoftwareBoard::ReadCommands() {
    std::string line;
    do {
        if (!std::getline(std::cin, line)) return false;
        std::cout << ExecuteCommand(line) << std::endl;
    } while (std::cin.rdbuf()->in_avail() > 0);
    return true;
}

void TSoftwareBoard::Work() {
    while (true) {
        pollfd files[] = {{STDIN_FILENO, POLLIN, 0},
                          {m_Hid.Listener(), POLLIN, 0},
                          {m_Drive.Listener(), POLLIN, 0},
                          {m_Hid.Program(), POLLIN, 0},
                          {m_Drive.Program(), POLLIN, 0}};
        // While the chip is running, poll() waits for at most 1 ms. This also limits the speed of the chip.
        ::poll(files, std::size(files), m_Chip->IsRunning() ? 1 : -1);
        if (files[3].revents) HandleReport(m_Hid.Receive());
        if (files[4].revents) HandleDriveCommand(m_Drive.Receive());
        if (files[1].revents) m_Hid.Accept();
        if (files[2].revents) m_Drive.Accept();
        if (files[0].revents && !ReadCommands()) return;
        m_Chip->Run();
    }
}

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv); // required by ProgramFolder()
    if (argc != 3) {
        std::cerr << "Usage: SoftwareBoard CHIP FOLDER\n";
        return 2;
    }
    TSoftwareBoard board(argv[2]);
    if (!board.Load(argv[1])) {
        std::cerr << "SoftwareBoard: " << argv[1] << " is not a known chip, or its files cannot be read\n";
        return 1;
    }
    if (!board.Appear()) {
        std::cerr << "SoftwareBoard: " << argv[2] << ": " << std::strerror(errno) << "\n";
        return 1;
    }
    std::cout << "ok" << std::endl;
    board.Work();
}
