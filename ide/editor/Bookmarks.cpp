#include "ide/editor/Bookmarks.h"

static const QString NotSet = "--";
static QString TextOf(int slot, const QString &location) { return QString("%1. ").arg(slot + 1) + location; }

void TBookmarks::Clear() {
    m_Texts.clear();
    for (int slot = 0; slot < Count; ++slot)
        m_Texts << TextOf(slot, NotSet);
}

void TBookmarks::Set(int slot, const TSourceLocation &location) {
    m_Texts[slot] = TextOf(slot, location.File + ": " + QString::number(location.Line));
}

std::optional<TSourceLocation> TBookmarks::LocationOf(int slot) const {
    QString location = m_Texts[slot].section(". ", 1);
    if (location.isEmpty() || location == NotSet) return {};
    qsizetype end = location.lastIndexOf(": ");
    if (end < 0) return TSourceLocation{location, 1};
    bool isNumber = false;
    int line = location.mid(end + 2).toInt(&isNumber);
    return TSourceLocation{location.left(end), isNumber ? line : 1};
}

void TBookmarks::SetTexts(const QStringList &texts) {
    Clear();
    for (int slot = 0; slot < Count && slot < texts.size(); ++slot)
        m_Texts[slot] = texts[slot];
}
