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

// The mark stands at the line's begin, behind a colon or in front of one. It is no count, as in
// "Error(s): 0", no file such as "error.c", and no word of a message that has its own mark.
static QRegularExpression MarkOf(const QString &word) {
    return QRegularExpression("((?<!error|warning|note):|^)\\s*(fatal )?" + word +
                                  "\\b(?!\\(s\\)|\\.\\w)|\\b" + word + "( #|:)",
                              QRegularExpression::CaseInsensitiveOption);
}

QStringList WarningsAmong(const QStringList &output) {
    static const QRegularExpression notable(MarkOf("warning").pattern() + "|^Can not write ",
                                            QRegularExpression::CaseInsensitiveOption);
    return output.filter(notable);
}

void TMessageCount::Add(const QStringList &lines) {
    static const QRegularExpression error = MarkOf("error"), warning = MarkOf("warning");
    for (const QString &line : lines) {
        if (line.contains(error)) ++Errors;
        if (line.contains(warning)) ++Warnings;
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
