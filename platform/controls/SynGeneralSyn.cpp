#include "platform/controls/SynGeneralSyn.h"

#include <algorithm>

void TSynGeneralSyn::SetKeyWords(const QStringList &words) {
    if (words == m_KeyWords) return;
    m_KeyWords = words;
    m_Upper.clear();
    for (const QString &word : words)
        if (!word.trimmed().isEmpty()) m_Upper.insert(word.trimmed().toUpper().toUtf8());
    emit RulesChanged();
}

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
// Names may contain letters of other languages, which consist of bytes from 128 on.
static bool IsWordStart(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '.' || c == '#' || (c & 0x80);
}
static bool IsWordPart(char c) { return IsDigit(c) || (c != '#' && IsWordStart(c)); }

int TSynGeneralSyn::StyleLine(std::string_view line, int, char *styles) const {
    for (size_t at = 0, end; at < line.size(); at = end) {
        char c = line[at];
        const TSynHighlighterAttributes *kind = &SymbolAttri;
        end = at + 1;
        auto take = [&](auto part) {
            while (end < line.size() && part(line[end]))
                ++end;
        };
        if (c == ';') {
            kind = &CommentAttri;
            end = line.size();
        } else if (c == '"' || c == '\'') {
            kind = &StringAttri;
            take([c](char x) { return x != c; });
            end = std::min(end + 1, line.size());
        } else if (IsDigit(c) || (c == '$' && end < line.size() && isxdigit(uchar(line[end])))) {
            kind = &NumberAttri;
            take([](char x) { return isalnum(uchar(x)); });
        } else if (IsWordStart(c)) {
            take(IsWordPart);
            QByteArray word = QByteArray::fromRawData(line.data() + at, qsizetype(end - at)).toUpper();
            kind = m_Upper.contains(word) ? &KeyAttri : &IdentifierAttri;
        } else if (uchar(c) <= ' ') {
            kind = &SpaceAttri;
            take([](char x) { return uchar(x) <= ' '; });
        }
        std::fill(styles + at, styles + end, kind->Number());
    }
    return 0;
}
