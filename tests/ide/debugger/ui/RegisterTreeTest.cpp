#include "ide/debugger/ui/RegisterTree.h"
#include "platform/controls/VirtualStringTree.h"
#include "tests/Printers.h"
#include "tests/TreeText.h"

static _RegNode Register(const QString &name, uint16_t value, int address, int mask) {
    _RegNode node;
    node.Name = name;
    node.Value = value;
    node.HexText = QString::number(value, 16);
    node.Address = address;
    node.Mask = mask;
    return node;
}

TEST(RegisterTree, GroupsFieldsUnderTheirByte) {
    TRegisterObject plane;
    plane.Registers = {Register("8A.1 B", 0x02, 0x0A, 0x02), Register("8A.0 A", 0, 0x0A, 0x01),
                       Register("8B C", 0x55, 0x0B, 0xFF), Register("8C.0 D", 1, 0x0C, 0x01)};
    TVirtualStringTree tree;
    TRegisterTree view(tree);
    view.BuildTree(plane);

    std::array<uint8_t, 16> image{0x11};
    image[0x0A] = 0xA2;
    view.SyncTree(plane, image.data(), int(image.size()));
    EXPECT_EQ(TreeText(tree.Nodes),
              QStringList({"8A||A2|", "  8A.1 B||2|", "  8A.0 A||0|", "8B C||55|", "8C.0 D||1|"}));
    EXPECT_TRUE(tree.IsExpanded(tree.Nodes.First()));

    // The row of the whole byte is red if any bit has changed, even if no register contains this bit.
    const auto red = [&] { return tree.Nodes.OnPaintText(*tree.Nodes.First(), 2) == Qt::red; };
    view.SyncTree(plane, image.data(), int(image.size()));
    EXPECT_FALSE(red());
    image[0x0A] = 0x22;
    view.SyncTree(plane, image.data(), int(image.size()));
    EXPECT_TRUE(red());

    plane.ValueImage[0x0A] = 0x77;
    view.RefreshAddressNodes(plane);
    EXPECT_EQ(TreeText(tree.Nodes)[0], "8A||77|");
}

TEST(RegisterTree, EditChangesOnlyBitsOfRegister) {
    TRegisterObject plane;
    plane.ValueImage[5] = 0xC1;
    plane.ValueImage[6] = 0xA0;
    _RegNode field = Register("05.4~5 DIV", 0, 5, 0x30);
    field.BitStart = 4;
    const _RegNode wide = Register("05 ADCDT", 0xC1, 5, 0xFFF);
    const struct {
        _RegNode Node;
        int Column;
        const char *Text;
        QByteArray Bytes; // as hexadecimal digits
    } cases[] = {
        {field, 3, "3", "f1"}, {field, 3, "0", ""},           {field, 3, "4", ""},
        {field, 3, "", ""},    {field, 3, "99999999999", ""}, {field, 1, "0010 0101", "e1"},
        {field, 1, "101", ""}, {field, 2, "FF", "f1"},        {field, 2, "F", ""},
        {field, 2, "0F", ""},  {field, 0, "10", ""},          {wide, 3, "300", "2ca1"},
        {wide, 3, "4096", ""}, {wide, 2, "0FFF", "ffaf"},     {wide, 2, "FF", ""},
    };
    for (const auto &[node, column, text, bytes] : cases)
        EXPECT_EQ(TRegisterTree::EditedBytes(plane, node, column, text).value_or("").toHex(), bytes)
            << column << " " << text;
}
