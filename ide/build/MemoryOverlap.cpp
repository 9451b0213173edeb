#include "ide/build/MemoryOverlap.h"

#include "platform/Files.h"
#include "platform/Paths.h"

#include <QRegularExpression>

#include <algorithm>

// Matches the beginning of an absolute path: a drive such as "C:\", "\\", or a "/" at the beginning of the
// line or after a space, a quote or a bracket.
static const QString PathBegin = R"((?:[A-Za-z]:[\\/]|\\\\|(?<![^\s"'`(<[{])/))";

QString ConflictFileOf(const QString &outputLine) {
    static const QRegularExpression path("(" + PathBegin + ".*\\.CFT)",
                                         QRegularExpression::CaseInsensitiveOption);
    return FindFile(path.match(outputLine).captured(1));
}

// Each line looks like "/my*work/main.asm 12 word 1A05 at 0010": the path of the source file with "*" instead
// of spaces, the line number, three words that are ignored, and the address.
std::vector<OverLapNode> ReadConflictFile(const QString &path) {
    static const QRegularExpression entry("^\\s*(" + PathBegin +
                                              R"(\S*\.(?:asm|c))[^\w](\d+) \S* \S* \S* ([0-9A-F]+)(?:\s|$))",
                                          QRegularExpression::CaseInsensitiveOption);
    std::vector<OverLapNode> nodes;
    for (const QString &line : ReadLines(path, 0).value_or(QStringList())) {
        const auto match = entry.match(line);
        if (!match.hasMatch()) continue;
        const QString file = match.captured(1).replace('*', ' '), number = match.captured(2),
                      address = match.captured(3);
        auto node = std::ranges::find_if(nodes, [&](const OverLapNode &known) {
            return known.FileName == file && known.Address == address;
        });
        if (node == nodes.end()) node = nodes.insert(node, {file, address, {}});
        if (!node->Lines.contains(number)) node->Lines << number;
    }
    return nodes;
}
