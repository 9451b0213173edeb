#include "ide/editor/Bookmarks.h"

static const QString Free = "--";
static QString TextOf(int slot, const QString &place) { return QString("%1. ").arg(slot + 1) + place; }

void TBookmarks::Clear() {
    m_Texts.clear();
    for (int slot = 0; slot < Count; ++slot)
        m_Texts << TextOf(slot, Free);
}

void TBookmarks::Set(int slot, const TSourceLocation &place) {
    m_Texts[slot] = TextOf(slot, place.File + ": " + QString::number(place.Line));
}

std::optional<TSourceLocation> TBookmarks::LocationOf(int slot) const {
    QString place = m_Texts[slot].section(". ", 1);
    if (place.isEmpty() || place == Free) return {};
    qsizetype end = place.lastIndexOf(": ");
    if (end < 0) return TSourceLocation{place, 1};
    bool isNumber = false;
    int line = place.mid(end + 2).toInt(&isNumber);
    return TSourceLocation{place.left(end), isNumber ? line : 1};
}

void TBookmarks::SetTexts(const QStringList &texts) {
    Clear();
    for (int slot = 0; slot < Count && slot < texts.size(); ++slot)
        m_Texts[slot] = texts[slot];
}
