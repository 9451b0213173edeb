#include "segmira/Patterns.h"

#include "platform/Files.h"

#include <QDir>
#include <QRegularExpression>
#include <QtEndian>

constexpr int MaxWidth = 128, MaxHeight = 4096;

// Reads a pattern. lines[sizeLine] contains its size, and the rows follow.
static TPattern ReadPattern(const QStringList &lines, qsizetype sizeLine) {
    static const QRegularExpression sizes("^\\D*(\\d+)\\D+(\\d+)");
    const QRegularExpressionMatch match = sizes.match(lines[sizeLine]);
    const int width = match.captured(1).toInt(), height = match.captured(2).toInt();
    if (width < 1 || width > MaxWidth || height < 1 || height > MaxHeight ||
        height >= lines.size() - sizeLine)
        return {};
    TPattern pattern{{width, height}, {}};
    for (int row = 1; row <= height; ++row)
        pattern.Cells += lines[sizeLine + row].toLatin1().leftJustified(width, '0', true);
    return pattern;
}

TPatternFile ReadPatternFile(const QString &path) {
    TPatternFile file;
    const std::optional<QStringList> lines = ReadLines(path, 0);
    if (!lines) {
        file.Error = {"Open error",
                      QString("Pattern file \"%1\" not found").arg(QDir::toNativeSeparators(path))};
        return file;
    }
    file.HasHeader = lines->value(0).startsWith("PATTERN");
    if (!file.HasHeader) {
        file.Error = {"Format error", QString("Pattern file header error(%1)").arg(lines->value(0).left(31))};
        return file;
    }
    for (qsizetype i = 1; i < lines->size(); ++i) {
        if (!lines->at(i).startsWith("SIZE", Qt::CaseInsensitive)) continue;
        file.Patterns.push_back(ReadPattern(*lines, i));
        i += file.Patterns.back().Size.height();
    }
    if (file.Patterns.empty()) file.Error = {"error", "Can't find pattern in file"};
    return file;
}

template <class T> static void Append(QByteArray &bytes, T value) {
    value = qToLittleEndian(value);
    bytes.append(reinterpret_cast<const char *>(&value), sizeof value);
}

QByteArray PatternBitmap(const TPattern &pattern) {
    const int width = pattern.Size.width(), height = pattern.Size.height(), row = PatternBitmapRow(width);
    QByteArray bitmap = "BM";
    for (int value : {PatternBitmapHead + row * height, 0, PatternBitmapHead, 40, width, height})
        Append<quint32>(bitmap, value);
    Append<quint16>(bitmap, 1); // number of planes
    Append<quint16>(bitmap, 1); // bits per pixel
    for (quint32 value : {0, row * height, 0, 0, 0, 0, /* black */ 0, /* white */ 0xFFFFFF})
        Append(bitmap, value);

    QByteArray bits(row * height, 0);
    for (int i = 0; i < width * height; ++i)
        if (pattern.Cells[i] == '0') bits[i / width * row + i % width / 8] |= 0x80 >> i % width % 8;
    return bitmap + bits;
}
