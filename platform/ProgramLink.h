#pragma once

#include <QByteArray>
#include <QObject>
#include <QString>

#include <functional>

// Programs of one user find each other by window class and title, and send each other small messages.
// Showing, hiding, restoring, raising and closing a window are messages too: the other program carries them
// out. KeyDown carries a function key, 112 for F1 to 123 for F12.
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

class TProgramWindow {
public:
    // The window of a running program, or one that is not valid. Any class will do when none is given.
    static TProgramWindow Find(const QString &windowClass, const QString &title);

    bool IsValid() const { return !m_Address.isEmpty(); }
    bool Post(unsigned message, std::uint64_t value = 0, const QByteArray &data = {}) const; // does not wait
    // Waits until the other program has handled it; false when it is gone or does not answer in time.
    bool Send(unsigned message, std::uint64_t value = 0, const QByteArray &data = {},
              int timeLimitMs = 5000) const;

private:
    QString m_Address; // stays the same when the title changes
};

// This program's own address under which others find it; messages arrive on the thread that made it.
class TProgramWindowServer : public QObject {
public:
    using THandler = std::function<void(unsigned message, std::uint64_t value, const QByteArray &data)>;
    TProgramWindowServer(const QString &windowClass, const QString &title, THandler handler);
    ~TProgramWindowServer() override;
    void SetTitle(const QString &title);

private:
    void Receive();

    QString m_Address, m_Class, m_Name; // m_Name is the link by which the title leads to the address
    int m_Socket = -1;
    THandler m_Handler;
};

// Held by the first program of that name until it ends, however it ends.
class TSingleInstance {
public:
    explicit TSingleInstance(const QString &name);
    ~TSingleInstance();
    TSingleInstance(const TSingleInstance &) = delete;
    TSingleInstance &operator=(const TSingleInstance &) = delete;
    bool IsFirst() const { return m_IsFirst; } // also when no lock can be made

private:
    bool m_IsFirst;
    int m_Lock; // a file lock, which the system frees with the process
};
