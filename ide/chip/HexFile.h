#pragma once

#include <QByteArray>
#include <QString>

// The image of a program, which is read from a file.
class THexFile {
public:
    // The words of the program memory from address 0. Each word has two bytes, the low byte first. Words that
    // are missing in an Intel HEX file are 0x3FFF.
    QByteArray Stream;

    // Reads an Intel HEX file (".hex") or a raw image (".bin", ".mtp"). After an error, shows a message and
    // returns false, and Stream does not contain the complete image. isLarge: the image may have up to 128 KB
    // instead of 64 KB. The upper half of a HEX file must have one word in each record, because only the
    // addresses of such records count words instead of bytes.
    bool Open(const QString &path, bool isLarge = false);
    bool LoadIntelHex(const QString &path, bool isLarge = false); // keeps the lines before an error
    bool LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
