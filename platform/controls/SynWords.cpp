#include "platform/controls/SynWords.h"

void PrepareIdentChars2(TCharSet &identifier, TCharSet &white) {
    for (int c = 1; c < 256; ++c) {
        bool letter = (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 192 && c != 215 && c != 247);
        identifier[c] = letter || (c >= '0' && c <= '9') || c == '_';
        white[c] = !identifier[c];
    }
    identifier[0] = white[0] = false;
}

// Returns true if a character is in the set and is not part of "." or "->".
static bool IsMatch(const QString &line, int at, const TCharSet &set) {
    auto is = [&](int i, char c) { return i >= 0 && i < line.size() && line[i] == c; };
    QChar c = line[at];
    bool joins = c == '.' || (c == '-' && is(at + 1, '>')) || (c == '>' && is(at - 1, '-'));
    return IsInSet(c, set) && !joins;
}

int StrScanForCharInSet2(const QString &line, int start, const TCharSet &set) {
    if (start < 1 || start > line.size()) return 0;
    // At the start position, ">" is not treated as part of "->".
    if (line[start - 1] == '>' && set['>']) return start;
    for (int at = start - 1; at < line.size() && !line[at].isNull(); ++at)
        if (IsMatch(line, at, set)) return at + 1;
    return 0;
}

int StrRScanForCharInSet2(const QString &line, int start, const TCharSet &set) {
    if (start < 1 || start > line.size()) return 0;
    for (int at = start - 1; at >= 0; --at)
        if (IsMatch(line, at, set)) return at + 1;
    return 0;
}
