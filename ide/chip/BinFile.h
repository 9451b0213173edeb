#pragma once

#include <QString>
#include <QStringList>

#include <cstdint>

// Helper functions that convert numbers from and to text, calculate checksums, and read or copy files.
class TBinFile {
public:
    static bool IsHexDigits(QStringView text);
    static bool IsBinaryDigits(QStringView text);
    static qint32 HexTextToInt(QStringView text); // stops at the first character that is not a hex digit
    static qint32 BinStrToInt(QStringView text);
    static qint32 GetBitWeight(int bit);
    static QString IntToBinStr(quint32 value, int digits); // returns the lowest "digits" bits, at most 32
    // These two functions convert a number between hexadecimal and binary text. They return "otherwise" if
    // the text is not a valid number.
    static QString HexStrToBinStr(const QString &hex, const QString &otherwise);
    static QString BinStrToHexStr(const QString &binary, const QString &otherwise);
    static QString StrToHexText(const QByteArray &text); // returns two hex digits for each byte
    static quint16 Crc16Of14BitWords(const std::uint16_t *words, int count);
    // Returns the checksum from the header of an ".obj" file, such as "3456", or "" if there is none.
    static QString CheckSumOfImage(const QString &path);

    // Returns false if the file cannot be copied, or if the destination exists and failIfExists is set. In
    // both cases, any existing destination file remains unchanged.
    static bool CopyFileWhole(const QString &source, const QString &destination, bool failIfExists);
    // Returns the version of a program, such as "Version V2.3.5 Build7", or "" if the program has no version.
    static QString GetFileVersionText(const QString &program);
    // Writes a decrypted copy of an XML file to the same folder, such as "ui_Dec.xml" for "ui.xml". Returns
    // the path of the copy, or "" if an error occurs. The caller should delete the copy. Any copy that still
    // exists when the program ends is deleted automatically.
    static QString DecryptXmlFile(const QString &path);
    static QString ExtractNameIfAbsolute(const QString &path);
    static QString ReplaceFileExt(const QString &path, const QString &extension); // extension: such as ".hex"
};
