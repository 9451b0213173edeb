#pragma once

#include <QByteArray>
#include <QString>

// A program image that is read from a file.
class THexFile {
public:
    // The words of the program memory, beginning at address 0. Each word has two bytes, low byte first. Words
    // that an Intel HEX file does not contain are 0x3FFF.
    QByteArray Stream;

    // Reads an Intel HEX file (".hex") or a raw image (".bin", ".mtp"). If an error occurs, shows a message
    // and returns false. Stream does not contain the complete image in this case.
    // isLarge: the image may have up to 128 KB instead of 64 KB. Addresses in HEX files have 16 bits, so they
    // only reach the second 64 KB if they count words. This is the case in records with exactly one word.
    bool Open(const QString &path, bool isLarge = false);
    bool LoadIntelHex(const QString &path, bool isLarge = false); // keeps the lines before a damaged line
    bool LoadBinary(const QString &path);
    bool CheckLineSum(const QByteArray &line) const;
};
