#pragma once

#include <QString>
#include <QStringList>

#include <cstdint>

// Number texts, checksums and files, for everyone in the IDE.
class TBinFile {
public:
    static bool IsHexDigits(QStringView text);
    static bool IsBinaryDigits(QStringView text);
    static qint32 HexTextToInt(QStringView text); // stops at the first character that is no hex digit
    static qint32 BinStrToInt(QStringView text);
    static qint32 GetBitWeight(int bit);
    static QString IntToBinStr(quint32 value, int digits); // the lowest digits, 32 at most
    static QString HexStrToBinStr(const QString &hex, const QString &otherwise);
    static QString BinStrToHexStr(const QString &binary, const QString &otherwise);
    static QString StrToHexText(const QByteArray &text); // two digits a byte
    static quint16 Crc16Of14BitWords(const std::uint16_t *words, int count);
    static QString CheckSumOfImage(const QString &path); // of an ".obj", "3456"; "" when there is none

    // False when the source cannot be read or the copy not be written; an old destination then stays.
    static bool CopyFileWhole(const QString &source, const QString &destination, bool failIfExists);
    static QString GetFileVersionText(const QString &program); // "Version V2.3.5 Build7", "" when it has none
    // For readers that need a file: a plain copy of an enciphered one, "ui_Dec.xml" beside "ui.xml", or ""
    // when there can be none. The caller deletes it; what he leaves behind goes when the program ends.
    static QString DecryptXmlFile(const QString &path);
    static QString ExtractNameIfAbsolute(const QString &path);
    static QString ReplaceFileExt(const QString &path, const QString &extension); // with its dot
};
