#pragma once

#include "ide/chip/RegisterObject.h"

#include <optional>
#include <vector>

class TVirtualNode;
class TVirtualStringTree;

// Shows the registers of one plane in a tree with the columns "Name", "Bin", "Hex" and "Value". Each row
// contains a _RegNode. Registers that share a byte are children of a row for the whole byte. The name of such
// a parent row is just the address, for example "0C".
class TRegisterTree : public TRegisterView {
public:
    enum { BinColumn = 1, HexColumn = 2, ValueColumn = 3 };

    explicit TRegisterTree(TVirtualStringTree &tree);

    // Returns true if the row is the parent of registers that share a byte. The user can only edit its
    // hexadecimal text, and only while the row is collapsed.
    static bool IsAddressNode(const _RegNode &node) { return node.Name.size() == 2 || node.Name.size() == 3; }
    bool CanEdit(const TVirtualNode &node, int column) const;
    // Converts the new text of a cell to the bytes to write at the node's address. Returns nothing if the
    // text is not valid in this column, or if the value does not change.
    static std::optional<QByteArray> EditedBytes(const TRegisterObject &plane, const _RegNode &node,
                                                 int column, QString text);

    void BuildTree(const TRegisterObject &plane) override;
    void SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) override;
    void RefreshAddressNodes(const TRegisterObject &plane) override;
    void ShowColumn(int column, bool show) override;

private:
    void Show(TVirtualNode &row, const _RegNode &now);

    TVirtualStringTree &m_Tree;
    std::vector<TVirtualNode *> m_Registers; // in the same order as TRegisterObject::Registers
    std::vector<TVirtualNode *> m_Bytes;     // the rows for whole bytes
};
