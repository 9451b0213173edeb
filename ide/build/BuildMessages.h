#pragma once

#include <QStringList>

#include <optional>

// What a tool has written. It names files and quotes sources, which have encodings of their own: where the
// whole is not in UTF-8, each piece counts by itself.
QString DecodeMessages(const QByteArray &output);

// The lines of a tool's message file that are not empty; none when there is no such file. What a tool writes
// without end is cut off.
QStringList ReadMessages(const QString &path);

// What must be seen of a build that succeeded: its warnings, and the files that could not be written.
QStringList WarningsAmong(const QStringList &output);

// What the linker has to say: of its message file, the lines that are messages.
class TLinkOutput {
public:
    static constexpr int Capacity = 65535; // what comes beyond it is dropped

    explicit TLinkOutput(const QString &path) { LoadFromFile(path); }
    void LoadFromFile(const QString &path); // changes nothing when the file is missing or empty

    QStringList m_Items;
    std::optional<int> StartAddress() const; // where it began to place the variables
};
