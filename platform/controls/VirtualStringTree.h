#pragma once

#include "platform/NodeTree.h"

#include <QTreeView>

// Shows a TNodeTree. If CanEdit is set, the user can edit cells: he clicks a cell that already is the current
// cell, or presses Return to edit the first editable cell from the current column on. If CanEdit is not set,
// only Edit() opens a cell editor.
class TVirtualStringTree : public QTreeView {
    Q_OBJECT
public:
    explicit TVirtualStringTree(QWidget *parent = nullptr);

    TNodeTree Nodes;

    TVirtualNode *FocusedNode() const { return TNodeTree::Node(currentIndex()); }
    void Focus(TVirtualNode *node, int column) { setCurrentIndex(Nodes.IndexOf(node, column)); }
    QList<TVirtualNode *> SelectedNodes() const;
    bool IsExpanded(const TVirtualNode *node) const { return isExpanded(Nodes.IndexOf(node)); }

    void Edit(TVirtualNode *node, int column) { edit(Nodes.IndexOf(node, column), AllEditTriggers, nullptr); }
    std::function<bool(const TVirtualNode &node, int column)> CanEdit;
    // Creates the editor for a cell. If it is not set or returns null, the editor is a text field.
    std::function<QWidget *(QWidget *parent, const TVirtualNode &node, int column)> OnCreateEditor;
    // This column and all later ones contain values. Typed text does not search in them.
    int FirstValueColumn = INT_MAX;

    // Widens the columns so that the current texts fit, but not beyond "most" pixels.
    void WidenColumns(int most = QWIDGETSIZE_MAX);
    void SetGridLines(bool on);   // draws lines around the cells, as in a table, instead of branches
    void SetRowsMovable(bool on); // the user can drag a row in front of another one
    void SetPopupMenu(QMenu *menu);

signals:
    void CellClicked(TVirtualNode *node, int column);
    void DoubleClicked(); // on a row, or on the empty space below the rows

protected:
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyboardSearch(const QString &text) override;
    void dataChanged(const QModelIndex &first, const QModelIndex &last, const QList<int> &roles) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void drawRow(QPainter *painter, const QStyleOptionViewItem &options,
                 const QModelIndex &index) const override;

private:
    void Expand(TVirtualNode *node);
    void ExpandFrom(const QModelIndex &index);
    bool GoToColumn(int step);
    bool EditFromCurrent();

    bool m_bGridLines = false;
    // True if the last clicked cell was already current before the click. Such a click starts editing.
    bool m_bClickedCurrent = false;
};
