#pragma once

#include <QTableWidget>

#include <functional>

// A table of texts. Column titles and row names are headers, which do not count as a row or column. While a
// cell is being edited, Cell() returns the text that the user has typed so far.
class TStringGrid : public QTableWidget {
    Q_OBJECT
public:
    explicit TStringGrid(QWidget *parent = nullptr);

    QString Cell(int row, int column) const; // "" if the cell has never been set
    QTableWidgetItem &SetCell(int row, int column, const QString &text);

    bool IsEditing() const { return state() == EditingState; }

    // Called for each character of a cell's text after the user has typed or pasted something. Returns the
    // character that replaces it, or QChar() to reject the input.
    std::function<QChar(QChar)> OnKeyPress;
    // Called before the user starts to edit a cell. Returns false to prevent it.
    std::function<bool()> CanEdit;
    // Called for each key press while no cell is being edited. Returns true if the key was handled.
    std::function<bool(const QKeyEvent &)> OnKeyDown;

signals:
    void EditStarted(int row, int column);                    // the cell still contains its old text
    void TextTyped(int row, int column, const QString &text); // after each change by the user
    void EditEnded(int row, int column);
    void Resized();

protected:
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyboardSearch(const QString &text) override;
};
