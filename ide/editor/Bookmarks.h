#pragma once

#include "platform/SourceLocation.h"

#include <QStringList>

#include <optional>

// The ten bookmarks of a project. Each one is stored as the text that the menus show and the project file
// contains: "3. main.asm: 120", or "3. --" if it is not set. A slot is the index of a bookmark, from 0 to 9.
class TBookmarks {
public:
    static constexpr int Count = 10;

    TBookmarks() { Clear(); }
    void Clear();
    // location.File must be the path that the project lists, usually relative to the project folder.
    void Set(int slot, const TSourceLocation &location);
    std::optional<TSourceLocation> LocationOf(int slot) const; // returns nothing if the bookmark is not set

    const QStringList &Texts() const { return m_Texts; }
    void SetTexts(const QStringList &texts); // if the list is too short, the last bookmarks are not set

private:
    QStringList m_Texts;
};
