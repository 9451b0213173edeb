#include "probelink/SoftwareBoard.h"
#include "probelink/UsbCommands.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <vector>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

// A connection to one of the two devices of a software board. The socket does not block, because connecting
// could otherwise wait forever for a software board that no longer accepts connections.
class TConnection {
public:
    explicit TConnection(const std::string &path)
        : m_Socket(::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        if (path.size() < sizeof address.sun_path) std::strcpy(address.sun_path, path.c_str());
        m_IsOpen = ::connect(m_Socket, reinterpret_cast<sockaddr *>(&address), sizeof address) == 0;
    }
    ~TConnection() { ::close(m_Socket); }
    TConnection(const TConnection &) = delete;

    bool IsOpen() const { return m_IsOpen; }
    bool Send(const std::vector<uint8_t> &packet) {
        return ::send(m_Socket, packet.data(), packet.size(), MSG_NOSIGNAL) == ssize_t(packet.size());
    }
    // Returns the next packet, or nothing if no packet arrives within AnswerTime. In this case, the
    // connection is closed, so that a late answer is not mistaken for the answer to the next command.
    std::vector<uint8_t> Receive() {
        pollfd wait{m_Socket, POLLIN, 0};
        std::vector<uint8_t> packet(SoftwareBoard::LargestPacket);
        const ssize_t size = TEMP_FAILURE_RETRY(::poll(&wait, 1, AnswerTime)) > 0
                                 ? ::recv(m_Socket, packet.data(), packet.size(), 0)
                                 : 0;
        packet.resize(std::max<ssize_t>(size, 0));
        if (packet.empty()) ::shutdown(m_Socket, SHUT_RDWR);
        return packet;
    }

private:
    int m_Socket;
    bool m_IsOpen;
};

class TSoftwareHid : public THidDevice {
public:
    explicit TSoftwareHid(const std::string &path) : m_Board(path) {}
    bool IsOpen() const { return m_Board.IsOpen(); }

    bool Write(const THidReport &report) override {
        return m_Board.Send({report.begin(), report.end()}) && m_Board.Receive() == std::vector<uint8_t>{1};
    }
    bool Read(uint8_t *report) override {
        const std::vector<uint8_t> answer = m_Board.Receive();
        if (answer.size() != sizeof(THidReport)) return false;
        std::copy(answer.begin(), answer.end(), report);
        return true;
    }

private:
    TConnection m_Board;
};

class TSoftwareDrive : public TDriveDevice {
public:
    explicit TSoftwareDrive(const std::string &path) : m_Board(path) {}
    bool IsOpen() const { return m_Board.IsOpen(); }

    bool Send(const TDriveCommand &command, const uint8_t *data, size_t length) override {
        std::vector<uint8_t> packet(command.begin(), command.end());
        packet.insert(packet.end(), data, data + length);
        return m_Board.Send(packet) && m_Board.Receive() == std::vector<uint8_t>{1};
    }
    bool Fetch(const TDriveCommand &command, uint8_t *data, size_t length) override {
        if (!m_Board.Send({command.begin(), command.end()})) return false;
        const std::vector<uint8_t> answer = m_Board.Receive();
        if (answer.size() != length + 1 || answer[0] != 1) return false;
        std::copy(answer.begin() + 1, answer.end(), data);
        return true;
    }

private:
    TConnection m_Board;
};

class TSoftwareBoardDevices : public TBoardDevices {
public:
    explicit TSoftwareBoardDevices(const std::string &folder) : m_Folder(folder + "/") {}
    const TBoardIdentity &Identity() const override { return m_Identity; }

    std::unique_ptr<THidDevice> OpenHidInterface() override {
        auto hid = std::make_unique<TSoftwareHid>(m_Folder + SoftwareBoard::HidSocket);
        return hid->IsOpen() ? std::move(hid) : nullptr;
    }
    std::unique_ptr<TDriveDevice> OpenDrive() override {
        auto drive = std::make_unique<TSoftwareDrive>(m_Folder + SoftwareBoard::DriveSocket);
        return drive->IsOpen() && IsBoardDrive(*drive, m_Identity.Signature) ? std::move(drive) : nullptr;
    }

private:
    std::string m_Folder;
    TBoardIdentity m_Identity = SoftwareBoard::Identity();
};

} // namespace

std::unique_ptr<TBoardDevices> SoftwareBoardDevices(const std::string &folder) {
    return std::make_unique<TSoftwareBoardDevices>(folder);
}

static std::string SoftwareBoardFolder() {
    const char *const folder = std::getenv(SoftwareBoard::FolderVariable);
    return folder ? folder : "";
}

bool IsSoftwareBoard() { return !SoftwareBoardFolder().empty(); }

std::unique_ptr<TBoardDevices> FindBoardDevices() {
    return IsSoftwareBoard() ? SoftwareBoardDevices(SoftwareBoardFolder()) : UsbDevices();
}

bool IsBoardDrive(TDriveDevice &drive, std::string signature) {
    constexpr int AnswerLength = 56, SignatureOffset = 36, SignatureLength = 7;
    std::array<char, AnswerLength> answer{};
    if (signature.empty() || signature.size() > SignatureLength) return false;
    signature.resize(SignatureLength, ' '); // drives pad their answer with blanks
    return drive.Fetch({UsbDrive::Inquiry, 0, 0, 0, AnswerLength}, reinterpret_cast<uint8_t *>(answer.data()),
                       answer.size()) &&
           std::equal(signature.begin(), signature.end(), answer.begin() + SignatureOffset);
}
