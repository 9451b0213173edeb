#pragma once

#include <QStringList>

#include <vector>

// Lists the functions in the C sources of a project. It does not parse the sources: any line that begins with
// a simple type, such as "int" or "char*", and contains matching parentheses is treated as a function.
class TFunctionObject {
public:
    struct _ITEM {
        QString Text;         // the line, such as "void  main(void)", with two spaces after the type
        QString FileName;     // an absolute path
        int Line = 0;         // the first line is 1
        qsizetype Source = 0; // the index of the file in m_Sources
        bool operator==(const _ITEM &) const = default;
    };

    TFunctionObject() = default;
    // Reads the C sources, whose paths must be absolute. Ignores files that cannot be read.
    explicit TFunctionObject(const QStringList &cFiles);
    // Updates the functions of one source file from its new text. Returns false if the functions and their
    // line numbers have not changed, or if "path" is not one of the C sources.
    bool Update(const QString &path, const QStringList &lines);

    const std::vector<_ITEM> &Items() const { return m_Items; }

private:
    std::vector<_ITEM> FunctionsIn(qsizetype source, const QStringList &lines) const;

    QStringList m_Sources;
    std::vector<_ITEM> m_Items; // sorted by source and line
};
