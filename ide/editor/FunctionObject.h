#pragma once

#include <QStringList>

#include <functional>
#include <optional>
#include <vector>

// The functions in a project's C sources, as far as single lines show them: a line that begins with one of
// the plain types and holds balanced parentheses.
class TFunctionObject {
public:
    struct _ITEM {
        QString Text;
        QString FileName; // with its folder
        int Line = 0;     // from 1
    };

    // The lines of a text that differs from its file, for it is being edited; nothing for the others.
    using TTypedLines = std::function<std::optional<QStringList>(const QString &path)>;

    TFunctionObject() = default;
    // Of full paths. Missing files are passed over.
    explicit TFunctionObject(const QStringList &cFiles, const TTypedLines &typed = {});

    const std::vector<_ITEM> &Items() const { return m_Items; }

private:
    void Append(const QString &path, const QStringList &lines);

    std::vector<_ITEM> m_Items;
};
