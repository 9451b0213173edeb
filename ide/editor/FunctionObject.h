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
    };

    TFunctionObject() = default;
    // Names without a folder of their own belong to the project's. Missing files are passed over.
    TFunctionObject(const QString &projectFolder, const QStringList &cFiles);

    const std::vector<_ITEM> &Items() const { return m_Items; }
    void LoadFromFile(const QString &path); // appends

private:
    std::vector<_ITEM> m_Items;
};
