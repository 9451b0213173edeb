#pragma once

#include "platform/NodeTree.h"

#include <QTreeView>

// Shows a TNodeTree. Where CanEdit is set, a second click on a cell edits it, and Return the first one that
// can be edited from the current one on; elsewhere only Edit does.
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
    // Makes the cell's editor, a line of text unless this gives another.
    std::function<QWidget *(QWidget *parent, const TVirtualNode &node, int column)> OnCreateEditor;

    // So that no text that is there now is cut off, unless it needs more than that.
    void WidenColumns(int most = QWIDGETSIZE_MAX);
    void SetGridLines(bool on);   // lines around the cells instead of branches, as in a table
    void SetRowsMovable(bool on); // the user drags a row in front of another
    void SetPopupMenu(QMenu *menu);

signals:
    void CellClicked(TVirtualNode *node, int column);
    void DoubleClicked(); // on a row or below them

protected:
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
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
    bool m_bAgain = false; // the cell had the focus before this click: a first one selects
};
