#pragma once

#include <QStringList>

#include <functional>
#include <optional>

class TSearchResultAndOutput;

// Looks for one text in many, without an editor. It finds what the editor's own search finds.
struct TTextSearch {
    QString Wanted;
    bool MatchCase = false, WholeWord = false;

    // One line for each hit. The name leads to the text, shownName stands for it in the pane.
    void FindInText(const QString &text, const QString &fileName, const QString &shownName,
                    TSearchResultAndOutput &hits) const;
    // As the files are on disk, or in their open pages. Ends at the first one that cannot be read and gives
    // its name, else "".
    using TPageText = std::function<std::optional<QString>(const QString &path)>;
    [[nodiscard]] QString FindInFiles(const QStringList &files, TSearchResultAndOutput &hits,
                                      const TPageText &pageText = {}) const;
};
