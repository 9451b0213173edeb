#pragma once

#include <QAbstractItemModel>
#include <QStringList>

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

// A row of a tree and the record that it shows. It stays at its address until it is deleted.
class TVirtualNode {
public:
    template <class T> T &Data() { return std::any_cast<T &>(m_Data); }
    template <class T> const T &Data() const { return std::any_cast<const T &>(m_Data); }

    TVirtualNode *Parent() const { return m_pParent->m_pParent ? m_pParent : nullptr; } // none at the top
    int Index() const { return m_nIndex; }                                              // among its siblings
    int ChildCount() const { return int(m_Children.size()); }
    TVirtualNode *Child(int index) const { return m_Children[index].get(); }
    TVirtualNode *Next() const; // in the order of the rows, a parent before its children; none after the last

    std::optional<bool> Checked; // a row without a value has no check box

private:
    friend class TNodeTree;

    TVirtualNode *m_pParent = nullptr;
    int m_nIndex = 0;
    std::vector<std::unique_ptr<TVirtualNode>> m_Children;
    std::any m_Data;
};

// What a TVirtualStringTree shows, without the window: the owner of the records fills the tree and is asked
// for a cell's text whenever the cell is painted. After records have changed, Invalidate has them painted.
class TNodeTree : public QAbstractItemModel {
    Q_OBJECT
public:
    using QAbstractItemModel::QAbstractItemModel;

    // Text: a member of the record, or a function of it.
    template <class T> struct TColumn {
        const char *Caption;
        std::function<QString(const T &record)> Text;
    };
    template <class T> void SetColumns(const std::vector<TColumn<T>> &columns) {
        QStringList captions;
        for (const auto &column : columns)
            captions << column.Caption;
        m_GetText = [columns](const TVirtualNode &node, int column) {
            return columns[column].Text(node.Data<T>());
        };
        SetCaptions(captions);
    }
    void SetCaption(int column, const QString &caption);

    template <class T> TVirtualNode *Add(TVirtualNode *parent, T record) { // no parent: at the top
        return AddNode(parent, std::any(std::move(record)));
    }
    void MoveBefore(TVirtualNode *node, TVirtualNode *target);
    void Delete(TVirtualNode *node);
    void Clear();

    int Count() const { return m_Root.ChildCount(); } // rows at the top
    TVirtualNode *First() const { return Count() ? m_Root.Child(0) : nullptr; }

    void Invalidate();
    void Invalidate(const TVirtualNode &node); // its row alone, which is painted much faster
    void FullExpand(TVirtualNode *node = nullptr) { emit ExpandWanted(node); } // no node: the whole tree

    std::function<std::optional<Qt::GlobalColor>(const TVirtualNode &node, int column)> OnPaintText;
    std::function<QString(const TVirtualNode &node)> OnHint; // while the mouse rests on the row
    std::function<void(TVirtualNode &node, int column, const QString &text)> OnNewText; // an edit ended
    std::function<void(TVirtualNode &node)> OnChecked; // the user changed the check box
    std::function<void(int column)> OnHeaderClick;

    static TVirtualNode *Node(const QModelIndex &index);
    QModelIndex IndexOf(const TVirtualNode *node, int column = 0) const;

    enum { ColorRole = Qt::UserRole };
    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    QModelIndex parent(const QModelIndex &child) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    Qt::DropActions supportedDropActions() const override { return Qt::MoveAction; }

signals:
    void ExpandWanted(TVirtualNode *node);

private:
    void SetCaptions(const QStringList &captions);
    TVirtualNode *AddNode(TVirtualNode *parent, std::any record);
    const TVirtualNode &NodeOrRoot(const QModelIndex &index) const;

    TVirtualNode m_Root;
    QStringList m_Captions{QString()}; // never without a column: rows would not exist
    std::function<QString(const TVirtualNode &node, int column)> m_GetText;
};
