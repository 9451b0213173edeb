#pragma once

#include <QStringList>

#include <vector>

// The functions in a project's C sources, as far as single lines show them: a line that begins with one of
// the plain types and holds balanced parentheses.
class TFunctionObject {
public:
    struct _ITEM {
        QString Text;
        QString FileName; // with its folder
        int Line = 0;     // from 1
        qsizetype Source = 0;
        bool operator==(const _ITEM &) const = default;
    };

    TFunctionObject() = default;
    // Of full paths. Missing files are passed over.
    explicit TFunctionObject(const QStringList &cFiles);
    // The text of one source is another now. False when the functions are the same, on the same lines.
    bool Update(const QString &path, const QStringList &lines);

    std::vector<_ITEM> &Items() { return m_Items; }

private:
    std::vector<_ITEM> FunctionsIn(qsizetype source, const QStringList &lines) const;

    QStringList m_Sources;
    std::vector<_ITEM> m_Items; // in their order
};
