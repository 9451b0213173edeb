#include "ide/chip/RegisterObject.h"
#include "platform/Xml.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

struct TRegister {
    QString Name;
    int Address = 0, BitStart = 0, BitCount = 8, Mask = 0xFF;
};

static int Load(TRegisterObject &plane, const std::vector<TRegister> &registers,
                const QString &header = "<Header/>") {
    QString xml = "<Chip><Other/><FPlane1 Size=\"0x80\" StartAddress=\"2\">" + header;
    for (auto &r : registers)
        xml += QString("<R><N>%1</N><A>%2</A><S>%3</S><C>%4</C><M>%5</M><X/></R><!-- -->")
                   .arg(r.Name)
                   .arg(r.Address)
                   .arg(r.BitStart)
                   .arg(r.BitCount)
                   .arg(r.Mask);
    return plane.LoadFromRoot(ReadXml((xml + "</FPlane1></Chip>").toUtf8())->documentElement(), 0);
}

static QString Names(const TRegisterObject &plane) {
    QStringList names;
    for (auto &node : plane.Registers)
        names << node.Name;
    return names.join(", ");
}

TEST(RegisterObject, SortsTheHighestBitsFirst) {
    struct {
        QStringList given;
        QString expected;
    } cases[] = {
        {{"80.0 A", "80.1 B", "81 C"}, "80.1 B, 80.0 A, 81 C"},
        {{"80.7 A", "80.5 B"}, "80.7 A, 80.5 B"},
        {{"03.0~7 ALL", "03.0 C", "03.1~2 D", "03.3 Z"}, "03.0~7 ALL, 03.3 Z, 03.1~2 D, 03.0 C"},
        {{"81.0 A", "80.0 B", "81.1 C"}, "81.0 A, 80.0 B, 81.1 C"},
        {{"80.0 A", "NOSPACE", "80.1 B"}, "80.0 A, NOSPACE, 80.1 B"},
    };
    for (auto &c : cases) {
        TRegisterObject plane;
        std::vector<TRegister> registers;
        for (auto &name : c.given)
            registers.push_back({name});
        EXPECT_EQ(Load(plane, registers), 1);
        EXPECT_EQ(Names(plane), c.expected);
    }
}

TEST(RegisterObject, ShowsTheValuesOfAnImage) {
    const uint8_t image[] = {0xA5, 0x3C, 0xFF};
    struct {
        TRegister reg;
        QString texts;
    } cases[] = {
        {{"00 A"}, "A5| 1010 0101|165"},
        {{"00.4~6 A", 0, 4, 3, 0x70}, "20| 0010 0000|2"},
        {{"00.0~11 A", 0, 0, 12, 0xFFF}, "0CA5||3237"},
        {{"02.0~15 outside", 2, 0, 16, 0xFFFF}, "FFFF||65535"}, // unchanged, because it is outside the image
        {{"99 outside", -1, 0, 8, 0x0F}, "0F| 0000 1111|15"},
        {{"99 outside", 0x7FFFFFFF, 0, 0x7FFFFFFF, 0x0F}, "0F| 0000 1111|15"},
    };
    for (auto &c : cases) {
        TRegisterObject plane;
        ASSERT_EQ(Load(plane, {c.reg}), 1);
        const _RegNode &node = plane.Registers.at(0);
        EXPECT_EQ(node.OldValue, 0xFFFF);
        EXPECT_EQ(node.Value, c.reg.Mask);
        plane.UpdateFromImage(image, sizeof image);
        EXPECT_EQ(node.OldValue, c.reg.Mask);
        EXPECT_EQ(node.HexText + "|" + node.BinText + "|" + node.ValueText, c.texts);
    }
}

TEST(RegisterObject, ReadsPlanesAndReportsErrors) {
    TScriptedDialogs dialogs;
    TRegisterObject plane;
    EXPECT_EQ(Load(plane, {}, "<Header><Reserved Value=\"4\">0x1C</Reserved></Header>"), 1);
    EXPECT_EQ(plane.Size, 128);
    EXPECT_EQ(plane.StartAddress, 2);
    EXPECT_EQ(plane.ReservedStart, 28);
    EXPECT_EQ(plane.ReservedCount, 4);

    auto other = ReadXml("<Chip><RPlane/></Chip>");
    EXPECT_EQ(plane.LoadFromRoot(other->documentElement(), 0), 0) << "the chip does not have this plane";
    EXPECT_EQ(plane.LoadFromRoot(other->documentElement(), 7), 0);
    EXPECT_EQ(plane.LoadFromFile("none.ic", 0), -1);
    EXPECT_EQ(dialogs.Said.size(), 0);

    EXPECT_EQ(plane.LoadFromRoot(other->documentElement(), 2), 0) << "the header is missing";
    EXPECT_EQ(Load(plane, {{"00 A"}}, "<Header/><R><N>01 B</N><A>x1</A></R><R><N>02 C</N><A>no</A></R>"), 0);
    EXPECT_EQ(Names(plane), "01 B");
    EXPECT_EQ(dialogs.Said, QStringList(2, "catch in TRegisterObject::LoadFromFile"));
}

struct TNotes : TRegisterView {
    QString Calls;
    void BuildTree(const TRegisterObject &plane) override { Calls += "build " + Names(plane) + "; "; }
    void SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) override {
        Calls += QString("sync %1 %2 %3; ").arg(plane.Registers[0].HexText).arg(image[0]).arg(size);
    }
    void RefreshAddressNodes(const TRegisterObject &) override { Calls += "refresh; "; }
    void ShowColumn(int column, bool show) override {
        Calls += QString("column %1 %2; ").arg(column).arg(show);
    }
};

TEST(RegisterObject, UpdatesItsViewAndMergesEditedBits) {
    TRegisterObject plane;
    TNotes view;
    const uint8_t image[] = {0xF3, 1};
    ASSERT_EQ(Load(plane, {{"00 A"}}), 1);
    plane.UpdateFromImage(image, 2);
    plane.RefreshAddressNodes();
    EXPECT_EQ(plane.ValueImage[0], 0xFF) << "no view has shown the new value";

    plane.AttachView(nullptr);
    plane.AttachView(&view);
    plane.UpdateFromImage(image, 2);
    plane.ShowHexColumn(false);
    plane.RefreshAddressNodes();
    EXPECT_EQ(view.Calls, "build 00 A; sync FF 255 256; sync F3 243 2; column 2 0; refresh; ");

    EXPECT_EQ(plane.MergeBitField(0, 0x0C, 0x0C), 0xFF);
    EXPECT_EQ(plane.MergeBitField(0, 0x01, 0x0F), 0xF1);
    EXPECT_EQ(plane.MergeBitField(256, 0x01, 0x0F), 0x01);
}
