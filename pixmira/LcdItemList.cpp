#include "pixmira/LcdItemList.h"

#include <QComboBox>
#include <QEvent>
#include <QIntValidator>
#include <QKeyEvent>
#include <QLineEdit>
#include <QScopedValueRollback>

void TLcdItemList::Refresh() {
    const int rows = m_Panel.Store().GetCount();
    if (rows > m_Rows) {
        beginInsertRows({}, m_Rows, rows - 1);
        m_Rows = rows;
        endInsertRows();
    } else if (rows < m_Rows) {
        beginRemoveRows({}, rows, m_Rows - 1);
        m_Rows = rows;
        endRemoveRows();
    }
    if (rows) emit dataChanged(index(0, 0), index(rows - 1, LcdColumns - 1));
}

// Returns false if the cell's item has been deleted. The editor of an open cell may still try to write a
// number to it.
bool TLcdItemList::HasItem(const QModelIndex &index) const {
    return index.isValid() && index.row() < m_Panel.Store().GetCount();
}

QVariant TLcdItemList::headerData(int section, Qt::Orientation orientation, int role) const {
    static const char *const titles[] = {"No", "COM", "SEG", "X", "Y"};
    if (role != Qt::DisplayRole || orientation != Qt::Horizontal) return {};
    return titles[section];
}

QVariant TLcdItemList::data(const QModelIndex &index, int role) const {
    const bool isText = role == Qt::DisplayRole || role == Qt::EditRole;
    if (!isText || !HasItem(index)) return {};
    const _LCD &item = m_Panel.Store().Items()[index.row()];
    const int values[] = {index.row() + 1, item.Com, item.Seg, item.X, item.Y};
    return values[index.column()];
}

Qt::ItemFlags TLcdItemList::flags(const QModelIndex &index) const {
    if (!index.isValid()) return {};
    const Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    return index.column() == lcNo ? flags : flags | Qt::ItemIsEditable;
}

bool TLcdItemList::setData(const QModelIndex &index, const QVariant &value, int) {
    if (!HasItem(index) || value == data(index, Qt::EditRole)) return false;
    const _LCD item = m_Panel.Store().Items()[index.row()];
    const int number = index.row() + 1, entered = value.toInt();
    switch (index.column()) {
    case lcCom:
        m_Panel.SetComSeg(number, entered, item.Seg);
        break;
    case lcSeg:
        m_Panel.SetComSeg(number, item.Com, entered);
        break;
    case lcX:
        m_Panel.SetPosition(number, {entered, item.Y});
        break;
    case lcY:
        m_Panel.SetPosition(number, {item.X, entered});
        break;
    }
    emit Edited();
    return true;
}

// ---- Cell editors

// Returns the text field of a cell's editor.
static QLineEdit *FieldOf(QWidget *editor) {
    auto *choice = qobject_cast<QComboBox *>(editor);
    return choice ? choice->lineEdit() : static_cast<QLineEdit *>(editor);
}

QWidget *TLcdItemEditor::createEditor(QWidget *parent, const QStyleOptionViewItem &,
                                      const QModelIndex &index) const {
    auto *self = const_cast<TLcdItemEditor *>(this);
    if (index.column() == lcCom || index.column() == lcSeg) {
        const int count = index.column() == lcCom ? m_ComCount : m_SegCount;
        auto *choice = new QComboBox(parent);
        for (int line = 0; line < count; ++line)
            choice->addItem(QString::number(line));
        choice->setEditable(true);
        choice->setCompleter(nullptr); // otherwise, typing 1 would insert 10
        choice->setInsertPolicy(QComboBox::NoInsert);
        // The validator also accepts lines that the chip does not have. setModelData() rejects them.
        choice->setValidator(new QIntValidator(0, 999, choice));
        choice->clearEditText();
        connect(choice, &QComboBox::activated, self, &TLcdItemEditor::Commit);
        m_pEditor = choice;
    } else {
        auto *coordinate = new QLineEdit(parent);
        coordinate->setFrame(false);
        coordinate->setValidator(new QIntValidator(coordinate));
        m_pEditor = coordinate;
    }
    connect(FieldOf(m_pEditor), &QLineEdit::textEdited, self, &TLcdItemEditor::Commit);
    return m_pEditor;
}

// Returns true for keys that select another row. Together with Alt, these keys open the combo box instead.
static bool IsListKey(const QKeyEvent &event) {
    const QList<int> keys{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown};
    return keys.contains(event.key()) && !(event.modifiers() & Qt::AltModifier);
}

// Passes the mouse wheel and the keys that select another row on to the table. Otherwise, the combo box of
// the open cell would use them to choose another line.
bool TLcdItemEditor::eventFilter(QObject *editor, QEvent *event) {
    const bool isForList = event->type() == QEvent::Wheel ||
                           (event->type() == QEvent::KeyPress && IsListKey(*static_cast<QKeyEvent *>(event)));
    if (!isForList) return QStyledItemDelegate::eventFilter(editor, event);
    event->ignore();
    return true;
}

void TLcdItemEditor::Commit() {
    const QScopedValueRollback committing(m_IsCommitting, true);
    if (m_pEditor) emit commitData(m_pEditor);
}

void TLcdItemEditor::Close() {
    // While the drop-down list is open, the list has the keyboard focus, and would not return it to the table.
    if (auto *choice = qobject_cast<QComboBox *>(m_pEditor)) choice->hidePopup();
    if (m_pEditor) emit closeEditor(m_pEditor);
}

// Clears m_pEditor before the editor is destroyed. While the editor closes, it reports a last change, which
// Commit() must ignore.
void TLcdItemEditor::destroyEditor(QWidget *editor, const QModelIndex &index) const {
    if (editor == m_pEditor) m_pEditor = nullptr;
    QStyledItemDelegate::destroyEditor(editor, index);
}

void TLcdItemEditor::setEditorData(QWidget *editor, const QModelIndex &index) const {
    if (m_IsCommitting) return;
    m_ValueBefore = index.data(Qt::EditRole);
    const QString text = m_ValueBefore.toString();
    if (auto *choice = qobject_cast<QComboBox *>(editor)) choice->setCurrentIndex(choice->findText(text));
    FieldOf(editor)->setText(text);
    FieldOf(editor)->selectAll();
}

// If the number is not valid, restores the number from before editing. Example: the user types 25, but the
// chip has only 20 lines. The 2 has already been written after the first digit.
void TLcdItemEditor::setModelData(QWidget *editor, QAbstractItemModel *model,
                                  const QModelIndex &index) const {
    const QLineEdit &field = *FieldOf(editor);
    const auto *choice = qobject_cast<QComboBox *>(editor);
    const int number = field.text().toInt();
    const bool isGood = field.hasAcceptableInput() && (!choice || number < choice->count());
    model->setData(index, isGood ? number : m_ValueBefore);
}
