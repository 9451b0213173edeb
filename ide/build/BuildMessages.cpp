#include "ide/build/BuildMessages.h"

#include "ide/build/BuildResult.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"

#include <QFile>
#include <QRegularExpression>

#include <algorithm>
#include <functional>

QString DecodeMessages(const QByteArray &output) {
    const TEncodedText whole = DecodeText(output, g_iLanguage);
    if (whole.Encoding.startsWith("UTF")) return whole.Text;
    auto isBorder = [](char c) { return QByteArrayView(" \"\r\n").contains(c); };
    QString text;
    for (auto start = output.begin(), end = start; start != output.end(); start = end) {
        end = std::find_if(std::find_if(start, output.end(), isBorder), output.end(), std::not_fn(isBorder));
        text += DecodeText({&*start, end - start}, g_iLanguage).Text;
    }
    return text;
}

QStringList ReadMessages(const QString &path) {
    constexpr qint64 longest = 4 << 20;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return {};
    QStringList lines = DecodeMessages(file.read(longest)).split(QRegularExpression("\r\n|\r|\n"));
    lines.removeAll(QString());
    if (!file.atEnd()) lines << "... " + path;
    return lines;
}

static QRegularExpression Pattern(const QString &text) {
    return QRegularExpression(text, QRegularExpression::CaseInsensitiveOption);
}

// Finds out whether a line reports an error or a warning. In the result, Errors and Warnings are 0 or 1.
// - Searches for "error" or "warning" at the beginning of the line or after a colon: "a.c(3): error: x".
// - If neither is found, searches for these words in front of a colon: "a.c(3): syntax error: x".
// - File names such as "error.c" are ignored.
// - Summaries such as "Error(s): 0" and "Error: 0, Total Warning: 0" are ignored as well, but
//   "Error: 0 is not a register" is an error.
static TMessageCount CountOf(const QString &line) {
    static const QString begin = "((?<!error|warning|note):|^)\\s*(fatal )?", noFile = "\\b(?!\\.\\w)",
                         kind = "(total )?(errors?|warnings?)\\b",
                         zero = R"(\s*0+\b(?!\.\d)\W*($|in \d|(\d+ )?)" + kind +
                                R"(|(\w+\s+)?\w+(\(s\))?\s*[:=]\s*\d))",
                         noCount = R"((?!\(s\)|( count)?\s*[:=])" + zero + R"(|\s*0+\b\W*($|)" + kind + "))",
                         beforeColon = "( #|:(?!" + zero + "))";
    static const QRegularExpression error = Pattern(begin + "error" + noFile + noCount),
                                    warning = Pattern(begin + "warning" + noFile + noCount),
                                    errorBeforeColon = Pattern("\\berror" + beforeColon),
                                    warningBeforeColon = Pattern("\\bwarning" + beforeColon);
    const TMessageCount count{line.contains(error), line.contains(warning)};
    if (count.Errors || count.Warnings) return count;
    return {line.contains(errorBeforeColon), line.contains(warningBeforeColon)};
}

QStringList WarningsAmong(const QStringList &output) {
    QStringList notable;
    for (const QString &line : output)
        if (CountOf(line).Warnings || line.startsWith("Cannot write ")) notable << line;
    return notable;
}

void TMessageCount::Add(const QStringList &lines) {
    for (const QString &line : lines) {
        const TMessageCount count = CountOf(line);
        Errors += count.Errors;
        Warnings += count.Warnings;
    }
}

QString TMessageCount::Summary() const {
    return QString("%1 Error(s), %2 Warning(s)").arg(Errors).arg(Warnings);
}

void TLinkOutput::LoadFromFile(const QString &path) {
    const QStringList lines = ReadMessages(path);
    if (lines.isEmpty()) return;
    static const QRegularExpression message("ERROR:|WARNING:|LINK:",
                                            QRegularExpression::CaseInsensitiveOption);
    m_Items = lines.filter(message).mid(0, Capacity);
}

std::optional<int> TLinkOutput::StartAddress() const {
    static const QRegularExpression start("Assignment the start address.*? (0x[0-9A-F]+)\\s*$",
                                          QRegularExpression::CaseInsensitiveOption);
    for (const QString &line : m_Items)
        if (const auto match = start.match(line); match.hasMatch())
            return match.captured(1).toInt(nullptr, 16);
    return {};
}
