#include "ide/editor/OutputLocation.h"

#include "platform/Paths.h"

#include <QRegularExpression>

std::optional<TSourceLocation> LocationOfOutputLine(const QString &line) {
    static const QString report = "Detail memory occupied information please check file:";
    if (line.contains(report))
        return TSourceLocation{WithSlashes(line.mid(line.indexOf(':') + 1).trimmed()), 0};

    // The number of a folder such as "clock (2)" is no line. The path begins at the last drive, else at the
    // first "/" that begins a word.
    static const QRegularExpression withColon("^(.*?\\S)\\((\\d+)\\):"),
        plain("^(.*?\\S)\\((\\d+)\\)(?=[\\s,;]|$)"),
        path("(?:.*([A-Za-z]:\\\\.*)|^(\\\\\\\\.*)|(?:^|.*?\\s)(/.*))$");
    auto place = withColon.match(line.trimmed());
    if (!place.hasMatch()) place = plain.match(line.trimmed());
    auto file = path.match(place.captured(1));
    if (!file.hasMatch()) return {};
    return TSourceLocation{WithSlashes(file.captured(file.lastCapturedIndex())), place.captured(2).toInt()};
}
