#pragma once

#include <QByteArray>
#include <QString>

// A finished code image in memory.
class THexFile {
public:
    // From address 0; words of 16 bits, low byte first. Words that an Intel HEX file leaves out are 0x3FFF.
    QByteArray Stream;

    // ".hex" is Intel HEX, ".bin" and ".mtp" are raw images. Failures are shown in a message.
    void Open(const QString &path, int = 0);
    void LoadIntelHex(const QString &path); // up to the first faulty line
    void LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
