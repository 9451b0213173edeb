#pragma once

#include <QAbstractItemModel>
#include <QStringList>

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

// A row of a TNodeTree, and the record that it shows. Pointers to a row stay valid until the row is deleted.
class TVirtualNode {
public:
    template <class T> T &Data() { return std::any_cast<T &>(m_Data); }
    template <class T> const T &Data() const { return std::any_cast<const T &>(m_Data); }

    // Returns null for rows at the top level, whose actual parent is the invisible root of the tree.
    TVirtualNode *Parent() const { return m_pParent->m_pParent ? m_pParent : nullptr; }
    int Index() const { return m_nIndex; } // position among its siblings, from 0
    int ChildCount() const { return int(m_Children.size()); }
    TVirtualNode *Child(int index) const { return m_Children[index].get(); }
    // Returns the row below this one in a completely expanded tree, or null after the last row.
    TVirtualNode *Next() const;

    std::optional<bool> Checked; // state of the check box; no value if the row has no check box

private:
    friend class TNodeTree;

    TVirtualNode *m_pParent = nullptr;
    int m_nIndex = 0;
    std::vector<std::unique_ptr<TVirtualNode>> m_Children;
    std::any m_Data;
};

// The rows and columns that a TVirtualStringTree shows. This class does not need a window. It does not store
// the texts of the cells, but reads them from the records each time a cell is painted, so call Invalidate()
// after you have changed a record.
class TNodeTree : public QAbstractItemModel {
    Q_OBJECT
public:
    using QAbstractItemModel::QAbstractItemModel;

    // A column of the tree. Text is a pointer to a member of the record, or a function that returns the text
    // of the cell.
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

    // Adds a row after the other children of "parent", or at the top level if "parent" is null.
    template <class T> TVirtualNode *Add(TVirtualNode *parent, T record) {
        return AddNode(parent, std::any(std::move(record)));
    }
    void MoveBefore(TVirtualNode *node, TVirtualNode *target);
    void Delete(TVirtualNode *node);
    void Clear();

    int Count() const { return m_Root.ChildCount(); } // number of rows at the top level
    TVirtualNode *First() const { return Count() ? m_Root.Child(0) : nullptr; }

    void Invalidate();                         // repaints all rows
    void Invalidate(const TVirtualNode &node); // repaints only this row, which is much faster
    // Expands a row and all rows below it. Expands the whole tree if "node" is null.
    void FullExpand(TVirtualNode *node = nullptr) { emit ExpandWanted(node); }

    // Returns the text colour of a cell, or nothing for the normal colour.
    std::function<std::optional<Qt::GlobalColor>(const TVirtualNode &node, int column)> OnPaintText;
    // Returns the tool tip of a row.
    std::function<QString(const TVirtualNode &node)> OnHint;
    // Called when the user has finished editing a cell. The function must store the new text in the record.
    std::function<void(TVirtualNode &node, int column, const QString &text)> OnNewText;
    // Called when the user has changed the check box of a row.
    std::function<void(TVirtualNode &node)> OnChecked;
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
    QStringList m_Captions{QString()}; // never empty: without a column, Qt shows no rows
    std::function<QString(const TVirtualNode &node, int column)> m_GetText;
};
