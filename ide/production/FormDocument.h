#pragma once

#include <QList>
#include <QString>

struct TCellText {
    int Row, Column; // rows and columns are counted from 1
    QString Text;
};

// Creates a document from a form. Both files have the .docx format, even if their names end with ".doc". The
// new texts replace the contents of cells in the first table, and "start" is inserted before all other text.
// Returns false if one of the cells does not exist in the form, or if a file cannot be read or written. In
// this case, any existing document remains unchanged.
[[nodiscard]] bool FillForm(const QString &form, const QString &document, const QList<TCellText> &cells,
                            const QString &start = {});
