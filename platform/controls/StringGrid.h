#pragma once

#include <QTableWidget>

#include <functional>

// A table of texts. Titles and row names are the table's headers; rows and columns count without them.
// While the user types in a cell, the cell holds what its editor shows.
class TStringGrid : public QTableWidget {
    Q_OBJECT
public:
    explicit TStringGrid(QWidget *parent = nullptr);

    QString Cell(int row, int column) const; // "" where nothing was written yet
    QTableWidgetItem &SetCell(int row, int column, const QString &text);

    bool IsEditing() const { return state() == EditingState; }

    // The character to enter for one that was typed or pasted; QChar() refuses it.
    std::function<QChar(QChar)> OnKeyPress;
    std::function<bool()> CanEdit; // asked before an editor opens
    // A key while no cell is edited; true: used up.
    std::function<bool(const QKeyEvent &)> OnKeyDown;

signals:
    void EditStarted(int row, int column);                    // the cell still has its text from before
    void TextTyped(int row, int column, const QString &text); // after each change that the user makes
    void EditEnded(int row, int column);
    void Resized();

protected:
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
};
