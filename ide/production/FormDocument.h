#pragma once

#include <QList>
#include <QString>

struct TCellText {
    int Row, Column; // the first row and the first column are 1
    QString Text;
};

// Creates a document from a form. Both have the .docx format, even if their names end with ".doc". The texts
// replace the contents of cells in the first table, and "start" is inserted before all other text. Returns
// false if the form does not have one of these cells, or if a file cannot be read or written. In this case,
// an existing document does not change.
[[nodiscard]] bool FillForm(const QString &form, const QString &document, const QList<TCellText> &cells,
                            const QString &start = {});
