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
    // Images of the largest chips reach beyond 64 KB, but only where each record is one word.
    bool Open(const QString &path, bool isLarge = false);
    bool LoadIntelHex(const QString &path, bool isLarge = false); // up to the first faulty line
    bool LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
