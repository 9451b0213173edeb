#include "ide/editor/OutputLocation.h"

#include "platform/Paths.h"

#include <QRegularExpression>

std::optional<TSourceLocation> LocationOfOutputLine(const QString &line) {
    static const QString report = "Detail memory occupied information please check file:";
    if (line.contains(report))
        return TSourceLocation{WithSlashes(line.mid(line.indexOf(':') + 1).trimmed()), 0};

    // Folder names can also contain a number in parentheses, such as "clock (2)". These rules find the
    // location:
    // - The line number is the first number in parentheses that is followed by ":".
    // - If there is none, it is the first one that is followed by a space, ",", ";" or the end of the text.
    // - The path begins with the last drive letter, with "\\" at the start of the text, or with the first "/"
    //   at the start of a word.
    static const QRegularExpression withColon("^(.*?\\S)\\((\\d+)\\):"),
        plain("^(.*?\\S)\\((\\d+)\\)(?=[\\s,;]|$)"),
        path("(?:.*([A-Za-z]:\\\\.*)|^(\\\\\\\\.*)|(?:^|.*?\\s)(/.*))$");
    auto location = withColon.match(line.trimmed());
    if (!location.hasMatch()) location = plain.match(line.trimmed());
    auto file = path.match(location.captured(1));
    if (!file.hasMatch()) return {};
    return TSourceLocation{WithSlashes(file.captured(file.lastCapturedIndex())),
                           location.captured(2).toInt()};
}
