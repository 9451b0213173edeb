#pragma once

#include <QString>

#include <vector>

// The results of a search in several files. Row n of the list of search results shows item n.
class TSearchResultAndOutput {
public:
    struct _ITEM {
        QString Text;     // the text of the whole row, such as "main.c(12): int count;"
        QString FileName; // the file to open
        int Line = 0;     // the first line is 1
    };
    static constexpr size_t Capacity = 65535; // AddHit() ignores any hits beyond this number

    const std::vector<_ITEM> &Items() const { return m_Items; }

    // Adds a line in which the text was found. "shownName" is the file name that the list shows.
    void AddHit(const QString &fileName, const QString &shownName, int line, const QString &text);

private:
    std::vector<_ITEM> m_Items;
};
