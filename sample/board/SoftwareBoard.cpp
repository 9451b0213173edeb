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
// Stands in for an emulator board with that chip. Programs that are started with ZENTRA_SOFTWARE_BOARD=FOLDER
// find it there. Lines on the standard input bring trouble, for tests; each is answered by "ok":
//   fail N        the Nth transfer from now on fails
//   silent N      ... and all later ones get no answer at all
//   ignore halt   a program that runs goes on
//   vanish        the cable is pulled out
//   return        ... and put in again; the board has lost what it held

namespace {

using TPacket = std::vector<uint8_t>;

// One of the two devices; one program at a time uses it.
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
        ::close(m_Program);
        m_Program = ::accept(m_Listener, nullptr, nullptr);
    }
    TPacket Receive() {
        TPacket packet(SoftwareBoard::LargestPacket);
        const ssize_t size = ::recv(m_Program, packet.data(), packet.size(), 0);
        if (size <= 0) { // it closed the device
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
        : m_Hid(folder + "/" + SoftwareBoard::HidSocket), m_Drive(folder + "/" + SoftwareBoard::DriveSocket) {
    }

    bool Load(const QString &chip) {
        m_ChipName = chip;
        return PowerOn();
    }
    bool Appear() { return m_Hid.Appear() && m_Drive.Appear(); }
    void Work();

private:
    bool PowerOn() {
        m_Chip = std::make_unique<TEmulatedChip>();
        if (!m_Chip->Load(m_ChipName)) return false;
        m_Firmware = std::make_unique<TFirmware>(*m_Chip);
        return true;
    }

    enum TOutcome { Done, Failed, Silent };
    TOutcome NextTransfer();
    void TakeReport(const TPacket &packet);
    void TakeDriveCommand(const TPacket &packet);
    void ReadOrders();
    bool Obey(const std::string &line);

    QString m_ChipName;
    std::unique_ptr<TEmulatedChip> m_Chip;
    std::unique_ptr<TFirmware> m_Firmware;
    TDevice m_Hid, m_Drive;
    int m_Fail = 0, m_Silent = 0; // transfers until then, 0: never
    bool m_HasInput = true;
};

TSoftwareBoard::TOutcome TSoftwareBoard::NextTransfer() {
    if (m_Silent && (m_Silent == 1 || --m_Silent == 1)) return Silent;
    return m_Fail && --m_Fail == 0 ? Failed : Done;
}

void TSoftwareBoard::TakeReport(const TPacket &packet) {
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

void TSoftwareBoard::TakeDriveCommand(const TPacket &packet) {
    TDriveCommand command{};
    if (packet.size() < command.size()) return;
    std::copy_n(packet.begin(), command.size(), command.begin());
    const TOutcome outcome = NextTransfer();
    if (outcome == Silent) return;
    std::optional<TPacket> answer;
    if (outcome == Done)
        answer = m_Firmware->DriveCommand(command, {packet.begin() + command.size(), packet.end()});
    TPacket reply{answer.has_value()};
    if (answer) reply.insert(reply.end(), answer->begin(), answer->end());
    m_Drive.Send(reply);
}

bool TSoftwareBoard::Obey(const std::string &line) {
    std::istringstream words(line);
    std::string order;
    int count = 1;
    words >> order;
    if (order == "fail" && words >> count) return m_Fail = count, true;
    if (order == "silent" && words >> count) return m_Silent = count + 1, true;
    if (line == "ignore halt") return m_Firmware->IgnoresHalt = true;
    if (line == "vanish") return m_Hid.Vanish(), m_Drive.Vanish(), true;
    if (line != "return") return false;
    m_Fail = m_Silent = 0;
    return PowerOn() && Appear();
}

void TSoftwareBoard::ReadOrders() {
    std::string line;
    do {
        m_HasInput = bool(std::getline(std::cin, line));
        if (m_HasInput) std::cout << (Obey(line) ? "ok" : "What?") << std::endl;
    } while (m_HasInput && std::cin.rdbuf()->in_avail() > 0);
}

void TSoftwareBoard::Work() {
    while (true) {
        pollfd files[] = {{m_HasInput ? STDIN_FILENO : -1, POLLIN, 0},
                          {m_Hid.Listener(), POLLIN, 0},
                          {m_Drive.Listener(), POLLIN, 0},
                          {m_Hid.Program(), POLLIN, 0},
                          {m_Drive.Program(), POLLIN, 0}};
        ::poll(files, std::size(files),
               m_Chip->IsRunning() ? 1 : -1); // the chip is no faster than a real one
        if (files[3].revents) TakeReport(m_Hid.Receive());
        if (files[4].revents) TakeDriveCommand(m_Drive.Receive());
        if (files[1].revents) m_Hid.Accept();
        if (files[2].revents) m_Drive.Accept();
        if (files[0].revents) ReadOrders();
        m_Chip->Run();
    }
}

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv); // the program folder is found through it
    if (argc != 3) {
        std::cerr << "Usage: SoftwareBoard CHIP FOLDER\n";
        return 2;
    }
    TSoftwareBoard board(argv[2]);
    if (!board.Load(argv[1])) {
        std::cerr << "SoftwareBoard: there is no chip " << argv[1] << "\n";
        return 1;
    }
    if (!board.Appear()) {
        std::cerr << "SoftwareBoard: " << argv[2] << ": " << std::strerror(errno) << "\n";
        return 1;
    }
    std::cout << "ok" << std::endl;
    board.Work();
}
