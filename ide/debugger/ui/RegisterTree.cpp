#include "ide/debugger/ui/RegisterTree.h"

#include "platform/Numbers.h"
#include "platform/controls/VirtualStringTree.h"

static bool IsRed(const _RegNode &node) { return node.OldValue != node.Value; }

static std::optional<Qt::GlobalColor> PaintNodeText(const TVirtualNode &node, int column) {
    if (column >= TRegisterTree::BinColumn && IsRed(node.Data<_RegNode>())) return Qt::red;
    return {};
}

TRegisterTree::TRegisterTree(TVirtualStringTree &tree) : m_Tree(tree) {
    m_Tree.Nodes.SetColumns<_RegNode>({{"Name", &_RegNode::Name},
                                       {"Bin", &_RegNode::BinText},
                                       {"Hex", &_RegNode::HexText},
                                       {"Value", &_RegNode::ValueText}});
    m_Tree.Nodes.OnPaintText = PaintNodeText;
}

// Returns the address in the register's name: "0C" for "0C.0~3 PWMDIV" and for "0C PWM".
static QString AddressText(const _RegNode &node) { return node.Name.section(' ', 0, 0).section('.', 0, 0); }

void TRegisterTree::BuildTree(const TRegisterObject &plane) {
    m_Tree.Nodes.Clear();
    m_Registers.clear();
    m_Bytes.clear();
    QString previous;
    TVirtualNode *byte = nullptr;
    for (size_t i = 0; i < plane.Registers.size(); ++i) {
        const _RegNode &entry = plane.Registers[i];
        const QString address = AddressText(entry);
        if (address != previous) {
            const bool shared =
                i + 1 < plane.Registers.size() && AddressText(plane.Registers[i + 1]) == address;
            byte = nullptr;
            if (shared) {
                _RegNode whole;
                whole.Name = address;
                whole.Value = 0xFFFF;
                whole.Address = entry.Address;
                whole.Mask = 0xFF;
                byte = m_Tree.Nodes.Add(nullptr, whole);
                m_Bytes.push_back(byte);
            }
            previous = address;
        }
        m_Registers.push_back(m_Tree.Nodes.Add(byte, entry));
    }
    m_Tree.Nodes.FullExpand();
    m_Tree.WidenColumns();
}

// Repaints the row only if something visible has changed, because painting takes the most time.
void TRegisterTree::Show(TVirtualNode &row, const _RegNode &now) {
    auto &shown = row.Data<_RegNode>();
    const bool differs = now.Value != shown.Value || IsRed(now) != IsRed(shown);
    shown = now;
    if (differs) m_Tree.Nodes.Invalidate(row);
}

static _RegNode WithByte(_RegNode node, const uint8_t *image, int size) {
    if (node.Address < 0 || node.Address >= size) return node;
    node.Value = image[node.Address];
    node.HexText = HexText(node.Value, 2);
    return node;
}

void TRegisterTree::SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) {
    for (size_t i = 0; i < m_Registers.size(); ++i)
        Show(*m_Registers[i], plane.Registers[i]);
    for (TVirtualNode *byte : m_Bytes) {
        _RegNode node = byte->Data<_RegNode>();
        node.OldValue = node.Value;
        Show(*byte, WithByte(node, image, size));
    }
}

void TRegisterTree::RefreshAddressNodes(const TRegisterObject &plane) {
    for (TVirtualNode *byte : m_Bytes)
        Show(*byte, WithByte(byte->Data<_RegNode>(), plane.ValueImage.data(), int(plane.ValueImage.size())));
}

void TRegisterTree::ShowColumn(int column, bool show) { m_Tree.setColumnHidden(column, !show); }

bool TRegisterTree::CanEdit(const TVirtualNode &node, int column) const {
    const auto &data = node.Data<_RegNode>();
    if (IsAddressNode(data)) return column == HexColumn && !m_Tree.IsExpanded(&node);
    return column >= (data.ByteCount() == 1 ? BinColumn : HexColumn);
}

static std::optional<uint> ValueOfText(int column, const QString &text, const _RegNode &node) {
    using T = TRegisterTree;
    const int digits = node.ByteCount() * 2;
    if (column == T::BinColumn && text.size() == 8 && IsBinaryString(text)) return text.toUInt(nullptr, 2);
    if (column == T::HexColumn && text.size() == digits && IsHexString(text)) return text.toUInt(nullptr, 16);
    if (column != T::ValueColumn || !IsDecimalString(text)) return {};
    bool fits = false;
    const quint64 value = quint64(text.toUInt(&fits)) << (node.BitStart & 15);
    return fits && !(value & ~quint64(node.Mask)) ? std::optional(uint(value)) : std::nullopt;
}

std::optional<QByteArray> TRegisterTree::EditedBytes(const TRegisterObject &plane, const _RegNode &node,
                                                     int column, QString text) {
    if (column == BinColumn) text.remove(' ');
    const auto value = ValueOfText(column, text, node);
    if (!value || (*value & node.Mask) == node.Value) return {};
    QByteArray bytes;
    for (int i = 0; i < node.ByteCount(); ++i)
        bytes += char(plane.MergeBitField(node.Address + i, int(*value >> 8 * i), node.Mask >> 8 * i));
    return bytes;
}
