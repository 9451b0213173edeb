#include "platform/controls/VirtualStringTree.h"

#include "platform/controls/ItemColor.h"

#include <QDropEvent>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QPainter>
#include <QStyledItemDelegate>

static constexpr int Indentation = 14; // pixels; just enough for the arrow of a branch

namespace {

class TCellDelegate : public QStyledItemDelegate {
public:
    explicit TCellDelegate(TVirtualStringTree &tree) : QStyledItemDelegate(&tree), m_Tree(tree) {}

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override {
        QWidget *editor = nullptr;
        if (m_Tree.OnCreateEditor)
            editor = m_Tree.OnCreateEditor(parent, *TNodeTree::Node(index), index.column());
        if (editor) return editor;
        return QStyledItemDelegate::createEditor(parent, option, index);
    }

    // If the value changes while the user is editing the cell, the text that he has typed is kept.
    void setEditorData(QWidget *editor, const QModelIndex &index) const override {
        const auto *line = qobject_cast<const QLineEdit *>(editor);
        if (!line || !line->isModified()) QStyledItemDelegate::setEditorData(editor, index);
    }

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        if (const QVariant value = index.data(TNodeTree::ColorRole); value.isValid())
            SetItemColor(*option, Qt::GlobalColor(value.toInt()));
    }

private:
    TVirtualStringTree &m_Tree;
};

} // namespace

TVirtualStringTree::TVirtualStringTree(QWidget *parent) : QTreeView(parent) {
    setModel(&Nodes);
    setItemDelegate(new TCellDelegate(*this));
    setUniformRowHeights(true);
    setIndentation(Indentation);
    setEditTriggers(NoEditTriggers);
    setAllColumnsShowFocus(false);
    header()->setSectionsClickable(true);

    connect(&Nodes, &TNodeTree::ExpandWanted, this, &TVirtualStringTree::Expand);
    connect(this, &QTreeView::clicked, this, [this](const QModelIndex &index) {
        emit CellClicked(TNodeTree::Node(index), index.column());
        if (m_bClickedCurrent && CanEdit) edit(index, AllEditTriggers, nullptr);
    });
    const auto headerClick = [this](int column) {
        if (Nodes.OnHeaderClick) Nodes.OnHeaderClick(column);
    };
    connect(header(), &QHeaderView::sectionClicked, this, headerClick);
    connect(header(), &QHeaderView::sectionDoubleClicked, this, headerClick);
}

QList<TVirtualNode *> TVirtualStringTree::SelectedNodes() const {
    QList<TVirtualNode *> nodes;
    for (const QModelIndex &index : selectionModel()->selectedRows())
        nodes << TNodeTree::Node(index);
    return nodes;
}

void TVirtualStringTree::Expand(TVirtualNode *node) {
    scheduleDelayedItemsLayout(); // updates the layout only once, not after each row
    ExpandFrom(Nodes.IndexOf(node));
}

// Expands a row and all rows below it, but only rows with children, because each expanded row makes all later
// changes slower.
void TVirtualStringTree::ExpandFrom(const QModelIndex &index) {
    const int children = Nodes.rowCount(index);
    if (children && index.isValid()) expand(index);
    for (int i = 0; i < children; ++i)
        ExpandFrom(Nodes.index(i, 0, index));
}

void TVirtualStringTree::WidenColumns(int most) {
    executeDelayedItemsLayout();
    for (int column = 0; column < header()->count(); ++column)
        if (const int width = std::min(sizeHintForColumn(column), most); width > columnWidth(column))
            setColumnWidth(column, width);
}

// To report that all rows have changed, TNodeTree only names the rows at the top level. Qt would repaint only
// these rows, so the whole view is repainted if more than one cell is named.
void TVirtualStringTree::dataChanged(const QModelIndex &first, const QModelIndex &last,
                                     const QList<int> &roles) {
    QTreeView::dataChanged(first, last, roles);
    if (first != last) viewport()->update();
}

void TVirtualStringTree::SetGridLines(bool on) {
    m_bGridLines = on;
    setRootIsDecorated(!on);
    setIndentation(on ? 0 : Indentation);
}

void TVirtualStringTree::drawRow(QPainter *painter, const QStyleOptionViewItem &options,
                                 const QModelIndex &index) const {
    QTreeView::drawRow(painter, options, index);
    if (!m_bGridLines) return;
    painter->setPen(QColor::fromRgb(style()->styleHint(QStyle::SH_Table_GridLineColor, &options)));
    painter->drawLine(options.rect.bottomLeft(), options.rect.bottomRight());
    for (int column = 0; column < header()->count(); ++column)
        if (!header()->isSectionHidden(column)) {
            const int x = header()->sectionViewportPosition(column) + header()->sectionSize(column) - 1;
            painter->drawLine(x, options.rect.top(), x, options.rect.bottom());
        }
}

void TVirtualStringTree::SetRowsMovable(bool on) {
    setDragDropMode(on ? InternalMove : NoDragDrop);
    setDragDropOverwriteMode(true); // highlights the row under the mouse, not the gap between two rows
}

void TVirtualStringTree::SetPopupMenu(QMenu *menu) {
    setContextMenuPolicy(Qt::CustomContextMenu);
    connect(this, &QWidget::customContextMenuRequested, menu,
            [this, menu](const QPoint &point) { menu->popup(viewport()->mapToGlobal(point)); });
}

// Only opens an editor if the trigger is AllEditTriggers. This trigger comes from this class, and from
// the Tab key, which continues in the next row. For every click and every other key press, Qt passes
// another trigger.
bool TVirtualStringTree::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) {
    if (trigger == AllEditTriggers) {
        if (CanEdit && !CanEdit(*TNodeTree::Node(index), index.column())) return false;
        scrollTo(index); // the column may be outside the visible area if a key opens the editor
    }
    return QTreeView::edit(index, trigger, event);
}

// Moves to the next (1) or previous (-1) visible column. Qt's own keys do not change the column if whole rows
// are selected.
bool TVirtualStringTree::GoToColumn(int step) {
    const QModelIndex current = currentIndex();
    if (!CanEdit || !current.isValid() || Nodes.hasChildren(current.siblingAtColumn(0))) return false;
    int position = header()->visualIndex(current.column()) + step;
    while (position >= 0 && position < header()->count() && isColumnHidden(header()->logicalIndex(position)))
        position += step;
    if (position < 0 || position >= header()->count()) return false;
    setCurrentIndex(current.siblingAtColumn(header()->logicalIndex(position)));
    return true;
}

// Opens the editor of the first editable cell from the current column on. Returns false if there is none.
bool TVirtualStringTree::EditFromCurrent() {
    const QModelIndex current = currentIndex();
    if (!CanEdit || !current.isValid()) return false;
    for (int position = header()->visualIndex(current.column()); position < header()->count(); ++position) {
        const QModelIndex cell = current.siblingAtColumn(header()->logicalIndex(position));
        if (isColumnHidden(cell.column()) || !edit(cell, AllEditTriggers, nullptr)) continue;
        setCurrentIndex(cell); // the next key presses start from this cell
        return true;
    }
    return false;
}

// state() is checked because the Return key that ends an edit also reaches this function. The cell editor is
// still open at that time.
void TVirtualStringTree::keyPressEvent(QKeyEvent *event) {
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isReturn && !event->isAutoRepeat() && state() != EditingState && EditFromCurrent()) return;
    if (event->key() == Qt::Key_Right && GoToColumn(1)) return;
    if (event->key() == Qt::Key_Left && GoToColumn(-1)) return;
    QTreeView::keyPressEvent(event);
}

// A user who types in a value column wants to change the selected value. Qt would go to another row whose
// value begins with the typed digit, and the user could then change that row by mistake.
void TVirtualStringTree::keyboardSearch(const QString &text) {
    if (currentIndex().column() < FirstValueColumn) QTreeView::keyboardSearch(text);
}

void TVirtualStringTree::mousePressEvent(QMouseEvent *event) {
    m_bClickedCurrent = currentIndex().isValid() && indexAt(event->pos()) == currentIndex();
    QTreeView::mousePressEvent(event);
}

void TVirtualStringTree::mouseDoubleClickEvent(QMouseEvent *event) {
    QTreeView::mouseDoubleClickEvent(event);
    emit DoubleClicked();
}

// Moves the dragged row in front of the row under the mouse. Qt only calls this for rows of the same tree.
void TVirtualStringTree::dropEvent(QDropEvent *event) {
    TVirtualNode *target = TNodeTree::Node(indexAt(event->position().toPoint()));
    if (target && SelectedNodes().size() == 1) Nodes.MoveBefore(FocusedNode(), target);
    event->setDropAction(Qt::IgnoreAction); // after a MoveAction, Qt would clear the dragged row
    event->accept();
    setState(NoState);
    viewport()->update();
}
