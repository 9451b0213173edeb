#pragma once

#include <QString>
#include <QStringList>

#include <cstdint>

// Helper functions for numbers as text, checksums and files.
class TBinFile {
public:
    static bool IsHexDigits(QStringView text);
    static bool IsBinaryDigits(QStringView text);
    static qint32 HexTextToInt(QStringView text); // stops at the first character that is not a hex digit
    static qint32 BinStrToInt(QStringView text);
    static qint32 GetBitWeight(int bit);
    static QString IntToBinStr(quint32 value, int digits); // returns the lowest digits, 32 at most
    // These two functions return "otherwise" if the text is not a hexadecimal or binary number.
    static QString HexStrToBinStr(const QString &hex, const QString &otherwise);
    static QString BinStrToHexStr(const QString &binary, const QString &otherwise);
    static QString StrToHexText(const QByteArray &text); // returns two digits for each byte
    static quint16 Crc16Of14BitWords(const std::uint16_t *words, int count);
    // Returns the checksum from the header of an ".obj" file, such as "3456", or "" if there is none.
    static QString CheckSumOfImage(const QString &path);

    // Returns false if the source cannot be read or the copy cannot be written. In this case, an existing
    // destination file is not changed.
    static bool CopyFileWhole(const QString &source, const QString &destination, bool failIfExists);
    // Returns a text such as "Version V2.3.5 Build7", or "" if the program has no version.
    static QString GetFileVersionText(const QString &program);
    // Writes a decrypted copy of an XML file to the same folder, "ui_Dec.xml" for "ui.xml". Returns its path,
    // or "" if this fails. The caller should delete the copy. Otherwise, it is deleted when the program ends.
    static QString DecryptXmlFile(const QString &path);
    static QString ExtractNameIfAbsolute(const QString &path);
    static QString ReplaceFileExt(const QString &path, const QString &extension); // such as ".hex"
};
