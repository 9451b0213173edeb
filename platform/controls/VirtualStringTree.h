#pragma once

#include "platform/NodeTree.h"

#include <QTreeView>

// Shows a TNodeTree. A cell is edited only when Edit opens its editor.
class TVirtualStringTree : public QTreeView {
    Q_OBJECT
public:
    explicit TVirtualStringTree(QWidget *parent = nullptr);

    TNodeTree Nodes;

    TVirtualNode *FocusedNode() const { return TNodeTree::Node(currentIndex()); }
    void Focus(TVirtualNode *node, int column) { setCurrentIndex(Nodes.IndexOf(node, column)); }
    QList<TVirtualNode *> SelectedNodes() const;
    bool IsExpanded(const TVirtualNode *node) const { return isExpanded(Nodes.IndexOf(node)); }

    void Edit(TVirtualNode *node, int column) { edit(Nodes.IndexOf(node, column)); }
    // Makes the cell's editor, a line of text unless this gives another.
    std::function<QWidget *(QWidget *parent, const TVirtualNode &node, int column)> OnCreateEditor;

    // So that no text that is there now is cut off, unless it needs more than that.
    void WidenColumns(int most = QWIDGETSIZE_MAX);
    void SetGridLines(bool on);   // lines around the cells instead of branches, as in a table
    void SetRowsMovable(bool on); // the user drags a row in front of another
    void SetPopupMenu(QMenu *menu);

signals:
    // Again: the cell had the focus before this click, so that a first click selects and a second one edits.
    void CellClicked(TVirtualNode *node, int column, bool again);
    void DoubleClicked(); // on a row or below them

protected:
    void dataChanged(const QModelIndex &first, const QModelIndex &last, const QList<int> &roles) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void drawRow(QPainter *painter, const QStyleOptionViewItem &options,
                 const QModelIndex &index) const override;

private:
    void Expand(TVirtualNode *node);
    void ExpandFrom(const QModelIndex &index);

    bool m_bGridLines = false, m_bAgain = false;
};
