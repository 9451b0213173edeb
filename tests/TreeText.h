#pragma once

#include <QAbstractItemModel>
#include <QStringList>

// Returns the rows of a tree or table as lines of text. Each level is indented by two spaces, and "|"
// separates the columns.
inline QStringList TreeText(const QAbstractItemModel &model, const QModelIndex &parent = {}, int level = 0) {
    QStringList lines;
    for (int row = 0; row < model.rowCount(parent); ++row) {
        QStringList cells;
        for (int column = 0; column < model.columnCount(parent); ++column)
            cells << model.index(row, column, parent).data().toString();
        lines << QString(2 * level, ' ') + cells.join('|');
        lines << TreeText(model, model.index(row, 0, parent), level + 1);
    }
    return lines;
}
