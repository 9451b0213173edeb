#pragma once

#include "platform/SourceLocation.h"

#include <QStringList>

#include <optional>

// Ten numbered places in the sources. Each is kept as the text that the menus show and the project stores:
// "3. main.asm: 120", or "3. --" while it is free.
class TBookmarks {
public:
    static constexpr int Count = 10;

    TBookmarks() { Clear(); }
    void Clear();
    void Set(int slot, const TSourceLocation &place);          // File: as the project lists it
    std::optional<TSourceLocation> LocationOf(int slot) const; // nothing for a free one

    const QStringList &Texts() const { return m_Texts; }
    void SetTexts(const QStringList &texts); // what lacks at the end is free

private:
    QStringList m_Texts;
};
