#pragma once

#include <QStringList>

#include <vector>

// Lists the functions in the C sources of a project. Does not parse the sources: a line is treated as a
// function if it begins with a simple type, such as "int" or "char*", and contains closed parentheses.
class TFunctionObject {
public:
    struct _ITEM {
        QString Text;         // the line without its indentation, with a second space after the type
        QString FileName;     // an absolute path
        int Line = 0;         // from 1
        qsizetype Source = 0; // the index of the file in the list of sources
        bool operator==(const _ITEM &) const = default;
    };

    TFunctionObject() = default;
    // Reads the sources. Takes their absolute paths. Ignores files that cannot be read.
    explicit TFunctionObject(const QStringList &cFiles);
    // Searches the new text of a source for functions. Returns false if the list has not changed, because the
    // source contains the same functions in the same lines, or because "path" is not one of the sources.
    bool Update(const QString &path, const QStringList &lines);

    std::vector<_ITEM> &Items() { return m_Items; }

private:
    std::vector<_ITEM> FunctionsIn(qsizetype source, const QStringList &lines) const;

    QStringList m_Sources;
    std::vector<_ITEM> m_Items; // sorted by source and line
};
