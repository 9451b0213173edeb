#include "ide/chip/BinFile.h"

#include "ide/chip/EncipheredXml.h"
#include "platform/FileVersion.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "tools/common/Checksum.h"

#include <QFileInfo>

#include <algorithm>

bool TBinFile::IsHexDigits(QStringView text) { return IsHexString(text); }
bool TBinFile::IsBinaryDigits(QStringView text) { return IsBinaryString(text); }

qint32 TBinFile::HexTextToInt(QStringView text) {
    quint32 value = 0;
    for (QChar digit : text) {
        if (!IsHexString(QStringView(&digit, 1))) break;
        value = value << 4 | QStringView(&digit, 1).toUInt(nullptr, 16);
    }
    return static_cast<qint32>(value);
}

qint32 TBinFile::BinStrToInt(QStringView text) {
    quint32 value = 0;
    for (QChar digit : text)
        value = value * 2 + (digit.unicode() - '0');
    return static_cast<qint32>(value);
}

qint32 TBinFile::GetBitWeight(int bit) {
    return bit >= 0 && bit < 32 ? static_cast<qint32>(quint32(1) << bit) : 0;
}

QString TBinFile::IntToBinStr(quint32 value, int digits) {
    return QString("%1").arg(value, 32, 2, QChar('0')).right(std::clamp(digits, 0, 32));
}

QString TBinFile::HexStrToBinStr(const QString &hex, const QString &otherwise) {
    if (!IsHexString(hex)) return otherwise;
    QString binary;
    for (QChar digit : hex)
        binary += IntToBinStr(HexTextToInt(QStringView(&digit, 1)), 4);
    return binary;
}

QString TBinFile::BinStrToHexStr(const QString &binary, const QString &otherwise) {
    if (!IsBinaryString(binary)) return otherwise;
    QString hex;
    for (qsizetype end = binary.size(); end > 0; end -= 4) {
        QStringView group = QStringView(binary).left(end).right(4);
        hex.prepend("0123456789ABCDEF"[BinStrToInt(group)]);
    }
    return hex;
}

QString TBinFile::StrToHexText(const QByteArray &text) { return text.toHex().toUpper(); }

quint16 TBinFile::Crc16Of14BitWords(const std::uint16_t *words, int count) {
    return ComputeImageChecksum({words, static_cast<std::size_t>(std::max(count, 0))}) & 0x3FFF;
}

QString TBinFile::CheckSumOfImage(const QString &path) {
    const QByteArray image = ReadFile(path).value_or(QByteArray());
    return image.size() < 20 ? QString() : HexText(quint8(image[19]) << 8 | quint8(image[18]), 4);
}

bool TBinFile::CopyFileWhole(const QString &source, const QString &destination, bool failIfExists) {
    auto content = ReadFile(source);
    return content && !(failIfExists && QFileInfo::exists(destination)) && WriteFile(destination, *content);
}

QString TBinFile::GetFileVersionText(const QString &program) {
    const auto version = FileVersionOf(program);
    if (!version) return {};
    return "Version V" + VersionText(*version, 3) + " Build" + QString::number(version->back());
}

// Deletes the remaining decrypted copies when the program ends.
static struct TDecryptedCopies {
    QStringList Paths;
    ~TDecryptedCopies() {
        for (const QString &path : Paths)
            QFile::remove(path);
    }
} DecryptedCopies;

QString TBinFile::DecryptXmlFile(const QString &path) {
    auto document = ReadEncipheredXml(path);
    QString copy = WithExtension(path, "_Dec" + ExtensionOf(path));
    if (!document || !WriteFile(copy, document->toByteArray(-1))) return {};
    DecryptedCopies.Paths << copy;
    return copy;
}

QString TBinFile::ExtractNameIfAbsolute(const QString &path) {
    return IsAbsolutePath(path) ? FileNameOf(path) : path;
}

QString TBinFile::ReplaceFileExt(const QString &path, const QString &extension) {
    return WithExtension(path, extension);
}
