#include "platform/NodeTree.h"

TVirtualNode *TVirtualNode::Next() const {
    if (ChildCount()) return Child(0);
    for (const TVirtualNode *node = this; node->m_pParent; node = node->m_pParent)
        if (node->m_nIndex + 1 < node->m_pParent->ChildCount())
            return node->m_pParent->Child(node->m_nIndex + 1);
    return nullptr;
}

void TNodeTree::SetCaptions(const QStringList &captions) {
    beginResetModel();
    m_Captions = captions;
    endResetModel();
}

void TNodeTree::SetCaption(int column, const QString &caption) {
    m_Captions[column] = caption;
    emit headerDataChanged(Qt::Horizontal, column, column);
}

TVirtualNode *TNodeTree::AddNode(TVirtualNode *parent, std::any record) {
    TVirtualNode &owner = parent ? *parent : m_Root;
    const int row = owner.ChildCount();
    beginInsertRows(IndexOf(parent), row, row);
    auto node = std::make_unique<TVirtualNode>();
    node->m_pParent = &owner;
    node->m_nIndex = row;
    node->m_Data = std::move(record);
    owner.m_Children.push_back(std::move(node));
    endInsertRows();
    return owner.Child(row);
}

void TNodeTree::MoveBefore(TVirtualNode *node, TVirtualNode *target) {
    TVirtualNode &from = *node->m_pParent, &to = *target->m_pParent;
    const int row = node->m_nIndex;
    int position = target->m_nIndex;
    if (!beginMoveRows(IndexOf(node->Parent()), row, row, IndexOf(target->Parent()), position)) return;
    if (&from == &to && row < position) --position;
    auto moved = std::move(from.m_Children[row]);
    from.m_Children.erase(from.m_Children.begin() + row);
    moved->m_pParent = &to;
    to.m_Children.insert(to.m_Children.begin() + position, std::move(moved));
    for (const TVirtualNode *parent : {&from, &to})
        for (int i = 0; i < parent->ChildCount(); ++i)
            parent->Child(i)->m_nIndex = i;
    endMoveRows();
}

void TNodeTree::Delete(TVirtualNode *node) {
    TVirtualNode &owner = *node->m_pParent;
    const int row = node->m_nIndex;
    beginRemoveRows(IndexOf(node->Parent()), row, row);
    owner.m_Children.erase(owner.m_Children.begin() + row);
    for (int i = row; i < owner.ChildCount(); ++i)
        owner.Child(i)->m_nIndex = i;
    endRemoveRows();
}

void TNodeTree::Clear() {
    beginResetModel();
    m_Root.m_Children.clear();
    endResetModel();
}

void TNodeTree::Invalidate() {
    if (Count()) emit dataChanged(index(0, 0), index(Count() - 1, columnCount() - 1));
}

// Reports each cell separately, because the view repaints all its rows if more than one cell is reported at
// a time.
void TNodeTree::Invalidate(const TVirtualNode &node) {
    for (int column = 0; column < columnCount(); ++column)
        emit dataChanged(IndexOf(&node, column), IndexOf(&node, column));
}

TVirtualNode *TNodeTree::Node(const QModelIndex &index) {
    return static_cast<TVirtualNode *>(index.internalPointer());
}

QModelIndex TNodeTree::IndexOf(const TVirtualNode *node, int column) const {
    return node ? createIndex(node->m_nIndex, column, node) : QModelIndex();
}

const TVirtualNode &TNodeTree::NodeOrRoot(const QModelIndex &index) const {
    return index.isValid() ? *Node(index) : m_Root;
}

QModelIndex TNodeTree::index(int row, int column, const QModelIndex &parent) const {
    return hasIndex(row, column, parent) ? IndexOf(NodeOrRoot(parent).Child(row), column) : QModelIndex();
}

QModelIndex TNodeTree::parent(const QModelIndex &child) const {
    return child.isValid() ? IndexOf(Node(child)->Parent()) : QModelIndex();
}

int TNodeTree::rowCount(const QModelIndex &parent) const {
    return parent.column() > 0 ? 0 : NodeOrRoot(parent).ChildCount();
}

int TNodeTree::columnCount(const QModelIndex &) const { return int(m_Captions.size()); }

QVariant TNodeTree::data(const QModelIndex &index, int role) const {
    if (!index.isValid()) return {}; // Qt passes an invalid index for Ctrl+C in an empty view
    const TVirtualNode &node = *Node(index);
    if ((role == Qt::DisplayRole || role == Qt::EditRole) && m_GetText)
        return m_GetText(node, index.column());
    if (role == Qt::CheckStateRole && index.column() == 0 && node.Checked)
        return *node.Checked ? Qt::Checked : Qt::Unchecked;
    if (role == Qt::ToolTipRole && OnHint) return OnHint(node);
    if (role == ColorRole && OnPaintText)
        if (const auto color = OnPaintText(node, index.column())) return int(*color);
    return {};
}

bool TNodeTree::setData(const QModelIndex &index, const QVariant &value, int role) {
    if (!index.isValid()) return false;
    TVirtualNode &node = *Node(index);
    if (role == Qt::EditRole && OnNewText) {
        OnNewText(node, index.column(), value.toString());
    } else if (role == Qt::CheckStateRole && node.Checked) {
        node.Checked = value.toInt() == Qt::Checked;
        if (OnChecked) OnChecked(node);
    } else {
        return false;
    }
    Invalidate(); // the handler may have changed any row, or deleted this one
    return true;
}

QVariant TNodeTree::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation == Qt::Horizontal && role == Qt::DisplayRole) return m_Captions.value(section);
    return {};
}

Qt::ItemFlags TNodeTree::flags(const QModelIndex &index) const {
    if (!index.isValid()) return Qt::NoItemFlags;
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsEditable |
                          Qt::ItemIsDragEnabled | Qt::ItemIsDropEnabled;
    flags.setFlag(Qt::ItemIsUserCheckable, index.column() == 0 && Node(index)->Checked);
    return flags;
}
