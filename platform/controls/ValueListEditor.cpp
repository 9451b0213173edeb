#include "platform/controls/ValueListEditor.h"

#include <QHeaderView>
#include <QStyle>

TValueListEditor::TValueListEditor(QWidget *parent) : TStringGrid(parent) {
    setColumnCount(2);
    setEditTriggers(NoEditTriggers);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    verticalHeader()->hide();
    verticalHeader()->setDefaultSectionSize(verticalHeader()->minimumSectionSize());
    horizontalHeader()->setSectionResizeMode(1, QHeaderView::Stretch);
    horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    horizontalHeader()->setMinimumSectionSize(20); // lets FitKeys() truncate the names
    connect(this, &TStringGrid::Resized, this, &TValueListEditor::FitKeys);
}

// If the list is narrow, the names are truncated instead of the values, because a truncated value would look
// like a different one. The title of the value column is only truncated if the names need the space.
void TValueListEditor::FitKeys() {
    resizeColumnToContents(0);
    const int margin = 1 + style()->pixelMetric(QStyle::PM_FocusFrameHMargin, nullptr, this);
    const int value = fontMetrics().horizontalAdvance("DDDD") + 2 * margin + 2; // a cell with four digits
    const int width = viewport()->width();
    const int room = std::max(width - horizontalHeader()->sectionSizeHint(1),
                              std::min(width - value, sizeHintForColumn(0)));
    setColumnWidth(0, std::min(columnWidth(0), std::max(room, 1)));
}

void TValueListEditor::SetTitles(const QString &key, const QString &value) {
    setHorizontalHeaderLabels({key, value});
    FitKeys();
}

int TValueListEditor::Row(const QString &key) const {
    int row = 0;
    while (row < rowCount() && Cell(row, 0) != key)
        ++row;
    return row;
}

void TValueListEditor::SetValue(const QString &key, const QString &value, bool changed) {
    const int row = Row(key);
    if (row == rowCount()) {
        insertRow(row);
        SetCell(row, 0, key);
        FitKeys();
    }
    SetCell(row, 1, value).setForeground(changed ? QBrush(Qt::red) : QBrush());
}

QString TValueListEditor::Value(const QString &key) const { return Cell(Row(key), 1); }
