#pragma once

#include <QStringList>

#include <functional>
#include <optional>

class TSearchResultAndOutput;

// Searches for a text in files and open pages. Recognises whole words in the same way as the editor does.
struct TTextSearch {
    QString Wanted;
    bool MatchCase = false, WholeWord = false;

    // Adds one item to "hits" for each hit in the text. "fileName" is the file to open for a hit, and
    // "shownName" is the name that the list of search results shows.
    void FindInText(const QString &text, const QString &fileName, const QString &shownName,
                    TSearchResultAndOutput &hits) const;
    // Searches several files. If "pageText" returns the text of an open page for a file, searches that text
    // instead of the file on disk, so that the results include unsaved edits. Stops at the first file that
    // cannot be read, and returns its name. Returns "" if all files have been searched.
    using TPageText = std::function<std::optional<QString>(const QString &path)>;
    [[nodiscard]] QString FindInFiles(const QStringList &files, TSearchResultAndOutput &hits,
                                      const TPageText &pageText = {}) const;
};
