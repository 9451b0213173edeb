#pragma once

#include <QString>

#include <vector>

// The lines of the output pane, or of the search results: line n of the pane is item n. A line that names a
// place, "main.c(12): ...", leads there.
class TSearchResultAndOutput {
public:
    struct _ITEM {
        QString Text;     // as the pane shows it
        QString FileName; // of the place; the whole text where a line names none; empty for a group
        int Line = 0;     // of the place, from 1; 0: none, -1: a group
    };
    static constexpr size_t Capacity = 65535; // what comes beyond it is dropped

    const std::vector<_ITEM> &Items() const { return m_Items; }

    // Appends the lines that name a place, and the groups: lines that begin with "[FILE]". False when the
    // file cannot be read.
    [[nodiscard]] bool LoadFromFile(const QString &path);
    bool AddLine(const QString &text); // appends any line; true when it names a place
    // A line for a place that is known; shownName stands for the file in the pane.
    void AddPlace(const QString &fileName, const QString &shownName, int line, const QString &text);

private:
    void Add(_ITEM item);

    std::vector<_ITEM> m_Items;
};
