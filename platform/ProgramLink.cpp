#include "platform/ProgramLink.h"

#include "platform/PrivateFolder.h"

#include <QDir>
#include <QFile>
#include <QSocketNotifier>
#include <QUuid>

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

// Each message is one packet, which consists of this header and the data.
struct THeader {
    std::uint64_t Value;
    std::uint32_t Message;
    std::uint32_t WantsReply; // 1 if the sender waits for a reply, which is a single byte; otherwise 0
};

struct TSocket {
    int Handle;
    ~TSocket() {
        if (Handle >= 0) ::close(Handle);
    }
};

int OpenSocket() { return ::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | SOCK_NONBLOCK, 0); }

// Calls bind() or connect() with the path of a socket. Also returns false if the path is too long for
// a socket.
bool Attach(int (*attach)(int, const sockaddr *, socklen_t), int socket, const QString &path) {
    QByteArray name = QFile::encodeName(path);
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    if (socket < 0 || name.isEmpty() || name.size() >= qsizetype(sizeof address.sun_path)) return false;
    std::memcpy(address.sun_path, name.constData(), name.size());
    return attach(socket, reinterpret_cast<sockaddr *>(&address), sizeof address) == 0;
}

bool IsSameUser(int socket) {
    ucred peer{};
    socklen_t size = sizeof peer;
    return ::getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == ::geteuid();
}

bool WaitFor(int socket, int timeLimitMs) {
    pollfd wanted{socket, POLLIN, 0};
    return ::poll(&wanted, 1, timeLimitMs) == 1;
}

bool Deliver(const QString &address, THeader header, const QByteArray &data, int timeLimitMs) {
    TSocket socket{OpenSocket()};
    if (!Attach(::connect, socket.Handle, address) || !IsSameUser(socket.Handle)) return false;
    QByteArray packet(reinterpret_cast<const char *>(&header), sizeof header);
    packet += data;
    if (::send(socket.Handle, packet.constData(), packet.size(), MSG_NOSIGNAL) != packet.size()) return false;
    char handled;
    return !header.WantsReply ||
           (WaitFor(socket.Handle, timeLimitMs) && ::recv(socket.Handle, &handled, 1, 0) == 1);
}

// Returns true if a program is listening at this address, even if it is too busy to accept a connection.
bool IsListening(const QString &address) {
    TSocket socket{OpenSocket()};
    return Attach(::connect, socket.Handle, address) || (errno != ECONNREFUSED && errno != ENOENT);
}

// Each program has a link to its socket. The name of the link contains the title and class of the program's
// window. This function returns the paths of the sockets whose links match the name pattern "links", the
// oldest socket first. It also removes the links and sockets of programs that have crashed.
QStringList LiveAddresses(const QString &links) {
    QStringList addresses;
    if (PrivateFolder().isEmpty()) return addresses;
    QDir folder(PrivateFolder());
    // QDir::System includes links to sockets, and links whose socket is missing.
    for (const QString &name :
         folder.entryList({links}, QDir::Files | QDir::System, QDir::Time | QDir::Reversed)) {
        const QString link = folder.filePath(name), address = QFile::symLinkTarget(link);
        if (IsListening(address)) {
            addresses << address;
        } else {
            QFile::remove(link);
            QFile::remove(address);
        }
    }
    return addresses;
}

} // namespace

TProgramWindow TProgramWindow::Find(const QString &windowClass, const QString &title) {
    TProgramWindow window;
    const auto named = [](const QString &name) { return name.isEmpty() ? "*" : HashedFileName(name); };
    window.m_Address = LiveAddresses(named(title) + "-" + named(windowClass) + "-*").value(0);
    return window;
}

bool TProgramWindow::Post(unsigned message, std::uint64_t value, const QByteArray &data) const {
    return IsValid() && Deliver(m_Address, {value, message, 0}, data, 0);
}

bool TProgramWindow::Send(unsigned message, std::uint64_t value, const QByteArray &data,
                          int timeLimitMs) const {
    return IsValid() && Deliver(m_Address, {value, message, 1}, data, timeLimitMs);
}

TProgramWindowServer::TProgramWindowServer(const QString &windowClass, const QString &title, THandler handler)
    : m_Class(windowClass), m_Socket(OpenSocket()), m_Handler(std::move(handler)) {
    QString folder = PrivateFolder();
    if (folder.isEmpty()) return;
    LiveAddresses("*-*-*"); // removes the links and sockets of crashed programs
    // The name is short, because the path of a socket cannot have more than 107 bytes.
    m_Address = folder + QUuid::createUuid().toString(QUuid::Id128).left(16);
    if (!Attach(::bind, m_Socket, m_Address) || ::listen(m_Socket, SOMAXCONN) != 0) return;
    auto *notifier = new QSocketNotifier(m_Socket, QSocketNotifier::Read, this);
    connect(notifier, &QSocketNotifier::activated, this, &TProgramWindowServer::Receive);
    SetTitle(title);
}

TProgramWindowServer::~TProgramWindowServer() {
    for (const QString &path : {m_Link, m_Address})
        if (!path.isEmpty()) QFile::remove(path);
    if (m_Socket >= 0) ::close(m_Socket);
}

void TProgramWindowServer::SetTitle(const QString &title) {
    if (!m_Link.isEmpty()) QFile::remove(m_Link);
    QFileInfo address(m_Address);
    m_Link = address.path() + "/" + HashedFileName(title) + "-" + HashedFileName(m_Class) + "-" +
             address.fileName();
    QFile::link(m_Address, m_Link);
}

void TProgramWindowServer::Receive() {
    TSocket sender{::accept4(m_Socket, nullptr, nullptr, SOCK_CLOEXEC)};
    // Waits for the packet, so that messages are handled in the order in which the connections arrive. This
    // does not take long, because senders send the packet immediately after they have connected.
    if (sender.Handle < 0 || !IsSameUser(sender.Handle) || !WaitFor(sender.Handle, 1000)) return;
    ssize_t size = ::recv(sender.Handle, nullptr, 0, MSG_PEEK | MSG_TRUNC);
    if (size < ssize_t(sizeof(THeader))) return;
    QByteArray packet(size, 0);
    if (::recv(sender.Handle, packet.data(), size, 0) != size) return;
    THeader header;
    std::memcpy(&header, packet.constData(), sizeof header);

    THandler handler = m_Handler; // a copy, because the handler may delete this object
    handler(header.Message, header.Value, packet.mid(sizeof header));
    if (header.WantsReply) ::send(sender.Handle, "", 1, MSG_NOSIGNAL);
}

TInstanceLock::TInstanceLock(const QString &name) {
    QString folder = PrivateFolder();
    QByteArray path = QFile::encodeName(folder + "instance-" + HashedFileName(name));
    m_LockFile = folder.isEmpty() ? -1 : ::open(path, O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    m_IsFirst = ::flock(m_LockFile, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

TInstanceLock::~TInstanceLock() {
    if (m_LockFile >= 0) ::close(m_LockFile);
}
