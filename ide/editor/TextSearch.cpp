#include "ide/editor/TextSearch.h"

#include "ide/editor/SearchResultAndOutput.h"
#include "ide/texts/Multilanguage.h"
#include "platform/FileSearch.h"
#include "platform/Files.h"

#include <QDir>
#include <QStringMatcher>

namespace {

enum TCharKind { Blank, Word, Punctuation };

TCharKind KindAt(const QString &text, qsizetype i) {
    if (i < 0 || i >= text.size() || text[i] <= ' ' || text[i].isSpace()) return Blank;
    return text[i].isLetterOrNumber() || text[i].isMark() || text[i] == '_' ? Word : Punctuation;
}

bool IsWholeWord(const QString &text, qsizetype from, qsizetype to) {
    auto edge = [&](qsizetype outside, qsizetype inside) {
        return KindAt(text, inside) != Blank && KindAt(text, outside) != KindAt(text, inside);
    };
    return edge(from - 1, from) && edge(to, to - 1);
}

// Finds the line that contains a given position in a text. GoTo() only accepts ascending positions.
class TLineFinder {
public:
    explicit TLineFinder(const QString &text) : m_Text(text), m_End(EndFrom(0)) {}
    void GoTo(qsizetype position) {
        while (position > m_End) {
            m_Start = m_End + (m_Text.mid(m_End, 2) == "\r\n" ? 2 : 1);
            m_End = EndFrom(m_Start);
            ++Line;
        }
    }
    QString LineText() const { return m_Text.mid(m_Start, m_End - m_Start); }
    int Line = 1;

private:
    qsizetype EndFrom(qsizetype i) const {
        while (i < m_Text.size() && m_Text[i] != '\n' && m_Text[i] != '\r')
            ++i;
        return i;
    }
    const QString &m_Text;
    qsizetype m_Start = 0, m_End;
};

} // namespace

void TTextSearch::FindInText(const QString &text, const QString &fileName, const QString &shownName,
                             TSearchResultAndOutput &hits) const {
    if (Wanted.isEmpty()) return;
    const QStringMatcher matcher(Wanted, MatchCase ? Qt::CaseSensitive : Qt::CaseInsensitive);
    TLineFinder finder(text);
    for (qsizetype hit = 0; (hit = matcher.indexIn(text, hit)) >= 0;) {
        if (WholeWord && !IsWholeWord(text, hit, hit + Wanted.size())) {
            ++hit;
            continue;
        }
        finder.GoTo(hit);
        hits.AddHit(fileName, shownName, finder.Line, finder.LineText());
        hit += Wanted.size();
    }
}

QString TTextSearch::FindInFiles(const QStringList &files, TSearchResultAndOutput &hits,
                                 const TPageText &pageText) const {
    TFileSearch disk;
    for (const QString &file : files) {
        const QString path = disk.AsOnDisk(file);
        std::optional<QString> text = pageText ? pageText(path) : std::nullopt;
        if (!text) {
            const std::optional<QByteArray> content = ReadFile(path);
            if (!content) return file;
            text = DecodeText(*content, g_iLanguage).Text;
        }
        FindInText(*text, path, QDir::toNativeSeparators(path), hits);
    }
    return {};
}
