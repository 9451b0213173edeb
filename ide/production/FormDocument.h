#pragma once

#include <QList>
#include <QString>

struct TCellText {
    int Row, Column; // from 1
    QString Text;
};

// Fills in a copy of a form, which is a document for word processors (.docx, under whatever name). The texts
// replace what cells of its first table hold; the start comes before all other text. False when the form
// has no such place, or when a file cannot be read or written: an older document then stays as it was.
[[nodiscard]] bool FillForm(const QString &form, const QString &document, const QList<TCellText> &cells,
                            const QString &start = {});
