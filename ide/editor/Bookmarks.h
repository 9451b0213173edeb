#pragma once

#include "platform/SourceLocation.h"

#include <QStringList>

#include <optional>

// The ten bookmarks of a project. Each bookmark is stored as it appears in the menus and in the project file:
// "3. main.asm: 120", or "3. --" if it is not set. Slots are numbered from 0 to 9: bookmark 3 has slot 2.
class TBookmarks {
public:
    static constexpr int Count = 10;

    TBookmarks() { Clear(); }
    void Clear();
    // location.File must be in the form that the project file uses, usually relative to the project folder.
    void Set(int slot, const TSourceLocation &location);
    std::optional<TSourceLocation> LocationOf(int slot) const;

    const QStringList &Texts() const { return m_Texts; }
    void SetTexts(const QStringList &texts); // clears the bookmarks for which the list has no text

private:
    QStringList m_Texts;
};
