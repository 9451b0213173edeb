#pragma once

#include <QString>

#include <vector>

// The search results: line n of their pane is item n and leads to its place.
class TSearchResultAndOutput {
public:
    struct _ITEM {
        QString Text; // as the pane shows it
        QString FileName;
        int Line = 0; // from 1
    };
    static constexpr size_t Capacity = 65535; // what comes beyond it is dropped

    const std::vector<_ITEM> &Items() const { return m_Items; }

    // ShownName stands for the file in the pane.
    void AddHit(const QString &fileName, const QString &shownName, int line, const QString &text);

private:
    std::vector<_ITEM> m_Items;
};
