#pragma once

#include <QByteArray>
#include <QObject>
#include <QString>

#include <functional>

// Programs that the same user has started can find each other by the class and title of their windows, and
// send each other small messages. The messages from Show to Close ask the other program to show, hide,
// restore, raise or close its window. KeyDown sends a function key: its value is 112 for F1 to 123 for F12.
namespace ProgramMessage {
enum : unsigned {
    CopyData = 74,
    KeyDown = 256,
    User = 1024,
    Show = 0x9001,
    Hide,
    Restore,
    BringToFront,
    Close
};
}

// The window of another program, to which messages can be sent.
class TProgramWindow {
public:
    // Searches for the window of a running program. Check IsValid() to see if it was found. An empty class or
    // title matches every window. If several windows match, returns the window of the program that was
    // started first. So if the user starts a second LCD editor, the first one still receives the IDE's
    // messages.
    static TProgramWindow Find(const QString &windowClass, const QString &title);

    bool IsValid() const { return !m_Address.isEmpty(); }
    // Sends a message without waiting until the other program has handled it. Returns false if the message
    // could not be sent.
    bool Post(unsigned message, std::uint64_t value = 0, const QByteArray &data = {}) const;
    // Sends a message and waits until the other program has handled it. Returns false if the program has
    // ended or does not answer in time.
    bool Send(unsigned message, std::uint64_t value = 0, const QByteArray &data = {},
              int timeLimitMs = 5000) const;

private:
    QString m_Address; // path of the other program's socket, which stays the same if the title changes
};

// Lets other programs find this program, and receives their messages. The handler is called in the thread
// that created this object.
class TProgramWindowServer : public QObject {
public:
    using THandler = std::function<void(unsigned message, std::uint64_t value, const QByteArray &data)>;
    TProgramWindowServer(const QString &windowClass, const QString &title, THandler handler);
    ~TProgramWindowServer() override;
    void SetTitle(const QString &title);

private:
    void Receive();

    QString m_Address, m_Class;
    // The path of a link to the socket. The link's name contains the title and class, so that other programs
    // can find it.
    QString m_Link;
    int m_Socket = -1;
    THandler m_Handler;
};

// Finds out whether another instance of a program is already running. Each instance creates an object with
// the same name. The first instance owns this name until its object is destroyed, or until the program ends
// or crashes.
class TInstanceLock {
public:
    explicit TInstanceLock(const QString &name);
    ~TInstanceLock();
    TInstanceLock(const TInstanceLock &) = delete;
    TInstanceLock &operator=(const TInstanceLock &) = delete;
    bool IsFirst() const { return m_IsFirst; } // also true if no lock can be created

private:
    bool m_IsFirst;
    int m_LockFile; // a locked file, which the system unlocks when the program ends
};
