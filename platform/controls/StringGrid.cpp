#include "platform/controls/StringGrid.h"

#include "platform/controls/ItemColor.h"

#include <QHeaderView>
#include <QLineEdit>
#include <QPointer>
#include <QStyledItemDelegate>
#include <QValidator>

namespace {

class TCharacterFilter : public QValidator {
public:
    TCharacterFilter(QObject *parent, const TStringGrid &grid) : QValidator(parent), m_Grid(grid) {}

    State validate(QString &text, int &) const override {
        if (m_Grid.OnKeyPress)
            for (QChar &character : text)
                if (character = m_Grid.OnKeyPress(character); character.isNull()) return Invalid;
        return Acceptable;
    }

private:
    const TStringGrid &m_Grid;
};

class TCellDelegate : public QStyledItemDelegate {
public:
    explicit TCellDelegate(TStringGrid &grid) : QStyledItemDelegate(&grid), m_Grid(grid) {}

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &,
                          const QModelIndex &index) const override {
        const int row = index.row(), column = index.column();
        emit m_Grid.EditStarted(row, column);
        auto *editor = new QLineEdit(parent);
        editor->setFrame(false);
        editor->setAlignment(Qt::Alignment(index.data(Qt::TextAlignmentRole).toInt()));
        editor->setValidator(new TCharacterFilter(editor, m_Grid));
        connect(editor, &QLineEdit::textEdited, &m_Grid, [this, row, column](const QString &text) {
            m_Grid.SetCell(row, column, text);
            emit m_Grid.TextTyped(row, column, text);
        });
        return editor;
    }

    void setEditorData(QWidget *editor, const QModelIndex &index) const override {
        auto &line = static_cast<QLineEdit &>(*editor);
        // setText() also moves the caret to the end, so it is only called if the text has changed.
        if (const QString text = index.data().toString(); text != line.text()) line.setText(text);
    }

    void destroyEditor(QWidget *editor, const QModelIndex &index) const override {
        QStyledItemDelegate::destroyEditor(editor, index);
        emit m_Grid.EditEnded(index.row(), index.column());
    }

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        if (const auto text = index.data(Qt::ForegroundRole).value<QBrush>(); text.style() != Qt::NoBrush)
            SetItemColor(*option, text.color());
    }

private:
    TStringGrid &m_Grid;
};

} // namespace

TStringGrid::TStringGrid(QWidget *parent) : QTableWidget(parent) {
    setItemDelegate(new TCellDelegate(*this));
}

QString TStringGrid::Cell(int row, int column) const {
    const QTableWidgetItem *cell = item(row, column);
    return cell ? cell->text() : QString();
}

QTableWidgetItem &TStringGrid::SetCell(int row, int column, const QString &text) {
    if (!item(row, column)) setItem(row, column, new QTableWidgetItem);
    QTableWidgetItem &cell = *item(row, column);
    if (cell.text() != text) cell.setText(text);
    return cell;
}

bool TStringGrid::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) {
    // Qt calls this function for every key press and click. CanEdit is only asked if an editor would open.
    if ((trigger & editTriggers() || trigger == AllEditTriggers) && CanEdit && !CanEdit()) return false;
    return QTableWidget::edit(index, trigger, event);
}

void TStringGrid::resizeEvent(QResizeEvent *event) {
    QTableWidget::resizeEvent(event);
    emit Resized();
}

void TStringGrid::keyPressEvent(QKeyEvent *event) {
    if (!IsEditing() && OnKeyDown && OnKeyDown(*event)) return;
    QTableWidget::keyPressEvent(event);
}

// If CanEdit has refused the typed character, Qt would go to the next cell that begins with it. The user
// could then change this cell by mistake.
void TStringGrid::keyboardSearch(const QString &text) {
    if (!CanEdit) QTableWidget::keyboardSearch(text);
}
