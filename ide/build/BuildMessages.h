#pragma once

#include <QStringList>

#include <optional>

// Decodes the output of a tool. Unless the whole output is valid UTF-8, each word is decoded separately,
// because paths and quoted source text may have different encodings.
QString DecodeMessages(const QByteArray &output);

// Returns the non-empty lines of a tool's message file, or an empty list if the file does not exist. Only
// reads the first 4 MB, because a faulty tool may write messages without end.
QStringList ReadMessages(const QString &path);

// Returns the lines that the user should see even after a successful build: warnings, and reports about files
// that could not be written.
QStringList WarningsAmong(const QStringList &output);

// The errors, warnings and notes in the linker's message file. Other lines are left out.
class TLinkOutput {
public:
    static constexpr int Capacity = 65535; // the largest number of messages; further messages are left out

    explicit TLinkOutput(const QString &path) { LoadFromFile(path); }
    void LoadFromFile(const QString &path); // keeps the old items if the file is missing or empty

    QStringList m_Items;
    std::optional<int> StartAddress() const; // the first RAM address that the linker has used for variables
};
