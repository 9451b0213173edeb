#pragma once

#include "ide/chip/RegisterObject.h"

#include <optional>
#include <vector>

class TVirtualNode;
class TVirtualStringTree;

// Shows the registers of one plane in a tree with the columns "Name", "Bin", "Hex" and "Value". Each row's
// record is a _RegNode. Registers that share a byte stand under a row for the whole byte, which is named by
// its address alone.
class TRegisterTree : public TRegisterView {
public:
    enum { BinColumn = 1, HexColumn = 2, ValueColumn = 3 };

    explicit TRegisterTree(TVirtualStringTree &tree);

    // A row of a whole byte; only its hexadecimal text can be edited, and only while its registers are
    // hidden.
    static bool IsAddressNode(const _RegNode &node) { return node.Name.size() == 2 || node.Name.size() == 3; }
    bool CanEdit(const TVirtualNode &node, int column) const;
    // The bytes to write to the node's address after the user changed a cell's text. Nothing when the text is
    // no value for that column, or changes nothing.
    static std::optional<QByteArray> EditedBytes(const TRegisterObject &plane, const _RegNode &node,
                                                 int column, QString text);

    void BuildTree(const TRegisterObject &plane) override;
    void SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) override;
    void RefreshAddressNodes(const TRegisterObject &plane) override;
    void ShowColumn(int column, bool show) override;

private:
    void Show(TVirtualNode &row, const _RegNode &now);

    TVirtualStringTree &m_Tree;
    std::vector<TVirtualNode *> m_Registers; // in the order of the plane's list
    std::vector<TVirtualNode *> m_Bytes;
};
