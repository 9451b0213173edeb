#include "pixmira/PatStore.h"

#include "pixmira/LcdStore.h"
#include "platform/Files.h"
#include "tools/common/Numbers.h"

#include <QFileInfo>

#include <optional>

unsigned Patmap::ColorOf(char pixel) {
    static const unsigned colors[] = {0xC0C0C0, 0x000000, 0x0000FF, 0x00FF00, 0x0019FF, 0xFF0000,
                                      0xFF00FF, 0xFFFF00, 0xFFFFFF, 0x000080, 0x008000, 0x008080,
                                      0x800000, 0x800080, 0x808000, 0x808080};
    return colors[pixel & 15];
}

// Reads the width and height from a line such as "SIZE=8*5" or "SIZE 8 5 0 0 0 0".
static bool ReadSize(const QByteArray &line, Patmap &pattern) {
    const int equals = line.indexOf('=');
    const QList<QByteArray> numbers =
        equals < 0 ? line.mid(4).simplified().split(' ') : line.mid(equals + 1).split('*');
    const auto width = ReadNumber(numbers.value(0).toStdString());
    const auto height = ReadNumber(numbers.value(1).toStdString());
    pattern.Width = width.value_or(0);
    pattern.Height = height.value_or(0);
    return width && height;
}

// Returns false if the size is invalid or too large. A damaged file could request any amount of memory.
static bool HasUsableSize(const Patmap &pattern) {
    constexpr int maxWidth = sizeof _LCD::Image; // so that at least one row fits into an item
    return pattern.Width > 0 && pattern.Width <= maxWidth && pattern.Height > 0 &&
           pattern.Height <= 1024 * 1024 / pattern.Width;
}

static void SetBits(Patmap &pattern, QByteArray rows) {
    rows.resize(pattern.Width * pattern.Height, '0'); // removes characters after the end of the last row
    for (char &pixel : rows)
        pixel = char(pixel - '0');
    pattern.Bits = rows;
}

int CPatStore::LoadPatFile(const QString &fileName) {
    const auto refuse = [&](int reason, const char *text) {
        m_ErrorText = text;
        return reason;
    };
    const auto content = ReadFile(fileName);
    if (!content) return refuse(2, "Pattern file not exist!");
    const QList<QByteArray> lines = content->split('\n');
    if (lines[0].trimmed().toUpper() != "PATTERN") return refuse(3, "It is not a pattern file!");
    const auto count = ReadNumber(lines.value(1).toStdString());
    if (!count || *count < 0) return refuse(3, "It is not a pattern file!");
    if (*count == 0) return refuse(1, "There is no pattern!");

    std::vector<Patmap> patterns;
    QByteArray rows;
    int missing = 0; // how many rows of the last pattern have not been read yet
    for (const QByteArray &untrimmed : lines.mid(2)) {
        const QByteArray line = untrimmed.trimmed();
        if (line.isEmpty()) continue;
        if (line.left(4).toUpper() == "SIZE") {
            if (int(patterns.size()) == *count) break;
            Patmap &pattern = patterns.emplace_back();
            if (!ReadSize(line, pattern)) return refuse(3, "It is not a pattern file!");
            missing = HasUsableSize(pattern) ? pattern.Height : 0;
            rows.clear();
        } else if (missing > 0) {
            rows += line;
            if (--missing == 0) SetBits(patterns.back(), rows);
        }
    }
    if (patterns.empty()) return refuse(1, "There is no pattern!");
    m_Patterns = std::move(patterns);
    m_ErrorText.clear();
    return 0;
}

bool CPatStore::GetPattern(int number, Patmap &pattern) const {
    if (number < 1 || number > GetPatCount()) return false;
    pattern = m_Patterns[number - 1];
    return true;
}
