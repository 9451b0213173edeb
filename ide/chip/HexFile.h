#pragma once

#include <QByteArray>
#include <QString>

// A finished code image in memory.
class THexFile {
public:
    // From address 0; words of 16 bits, low byte first. Words that an Intel HEX file leaves out are 0x3FFF.
    QByteArray Stream;

    // ".hex" is Intel HEX, ".bin" and ".mtp" are raw images. Failures are shown in a message; false: the
    // stream is not the whole image.
    bool Open(const QString &path, int = 0);
    bool LoadIntelHex(const QString &path); // up to the first faulty line
    bool LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
