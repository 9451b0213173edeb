#pragma once

#include <QByteArray>
#include <QString>

// The image of a program, which is read from a file.
class THexFile {
public:
    // The words of the program memory from address 0. Each word has two bytes, the low byte first. Words that
    // are missing in an Intel HEX file are 0x3FFF.
    QByteArray Stream;

    // Reads an Intel HEX file (".hex") or a raw image (".bin", ".mtp"). If this fails, shows a message and
    // returns false. Stream does not contain the complete image then. isLarge: the image may have up to 128
    // KB instead of 64 KB. This needs a HEX file with one word in each record, because only the addresses of
    // such records count words.
    bool Open(const QString &path, bool isLarge = false);
    bool LoadIntelHex(const QString &path, bool isLarge = false); // reads the lines before the first error
    bool LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
