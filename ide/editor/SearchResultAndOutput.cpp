#include "ide/editor/SearchResultAndOutput.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <optional>

// The place is what stands before the first "):" and its nearest "(". Listings write odd numbers at times:
// any character counts as a digit, so that no message gets lost.
static std::optional<TSearchResultAndOutput::_ITEM> PlaceIn(const QString &line) {
    qsizetype close = line.indexOf("):"), open = line.left(close).lastIndexOf('(');
    if (close < 0 || open < 0) return {};
    quint32 number = 0;
    for (QChar c : line.mid(open + 1, close - open - 1))
        number = number * 10 + c.unicode() - '0';
    return TSearchResultAndOutput::_ITEM{line, line.left(open), int(number)};
}

void TSearchResultAndOutput::Add(_ITEM item) {
    if (m_Items.size() < Capacity) m_Items.push_back(std::move(item));
}

bool TSearchResultAndOutput::LoadFromFile(const QString &path) {
    std::optional<QStringList> lines = ReadLines(path, g_iLanguage);
    if (!lines) return false;
    for (const QString &untrimmed : *lines) {
        QString line = TrimmedLeft(untrimmed);
        if (line.startsWith("[FILE]")) Add({line.mid(6), {}, -1});
        if (auto place = PlaceIn(line)) Add(*place);
    }
    return true;
}

bool TSearchResultAndOutput::AddLine(const QString &text) {
    QString line = TrimmedLeft(text);
    std::optional<_ITEM> place = PlaceIn(line);
    Add(place.value_or(_ITEM{line, line, 0}));
    return place.has_value();
}

void TSearchResultAndOutput::AddPlace(const QString &fileName, const QString &shownName, int line,
                                      const QString &text) {
    Add({QString("%1(%2): %3").arg(shownName, QString::number(line), text), fileName, line});
}
