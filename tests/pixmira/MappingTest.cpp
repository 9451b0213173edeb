#include "pixmira/LcdMapping.h"
#include "tests/Printers.h"

#include <QStringList>

namespace {

// Returns the first six addresses as "com.seg=address.bit".
QString Text(const std::vector<TLcdAddress> &addresses) {
    QStringList text;
    for (const TLcdAddress &a : addresses)
        text << QString("%1.%2=%3.%4").arg(a.Com).arg(a.Seg).arg(a.Address).arg(a.Bit);
    return text.mid(0, 6).join(' ');
}

TEST(LcdMapping, LayoutDependsOnAddressTypeAndDuty) {
    const struct {
        int Type;
        TDutyOption Option; // name, value, number of COM lines, of SEG lines, first COM line, first SEG line
        const char *Addresses;
    } cases[] = {
        {1, {"", 9, 4, 2}, "0.0=10.0 1.0=10.1 2.0=10.2 3.0=10.3 0.1=11.0 1.1=11.1"},
        {2, {"", 0, 4, 5}, "0.0=10.0 0.2=11.0 0.4=12.0"},
        {2, {"", 1, 2, 3}, "0.0=10.0 1.0=10.1 0.1=10.4 1.1=10.5 0.2=11.0 1.2=11.1"},
        {2, {"", 3, 1, 2}, "0.0=10.0 0.1=11.0"},
        {2, {"", 4, 1, 2}, ""},
        {4, {"Static", 0, 4, 2, 1, 3}, "1.3=10.0 1.4=10.0"},
        {4, {"1/2", 0, 2, 1, 1, 3}, "1.3=13.1 2.3=13.2"},
        {4, {"", 6, 1, 2}, ""},
        {5, {"", 1, 4, 2}, "0.0=10.0 1.0=10.1 2.0=10.2 3.0=10.3 0.1=10.4 1.1=10.5"},
        {3, {"", 0, 1, 2}, ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(Text(MapSegments({.AddressType = c.Type}, c.Option, 10)), c.Addresses)
            << c.Type << " " << c.Option.Value;
}

TEST(LcdMapping, FollowsDutyChipAndStartAddress) {
    const ConfigureObject narrow{.AddressType = 1,
                                 .LcdOn = {.StartBit = 7, .Length = 1, .Plane = 0},
                                 .LcdDuty = {.StartBit = 1, .Length = 3, .Plane = 0},
                                 .Options = {{"1/2", 5, 2, 2}, {"1/4", 2, 4, 2}}},
        wide = [&] {
            ConfigureObject chip = narrow;
            chip.AddressType = 5;
            chip.Options[0].Value = 1;
            return chip;
        }();
    QByteArray rPlane(256, 0), fPlane(1, char(0x8A)); // 0x8A: the LCD is on, and the duty field is 5
    rPlane[4] = 0x0A;
    TLcdMapping mapping;
    const auto lit = [&] {
        QStringList text;
        for (int seg = 0; seg < 4; ++seg)
            for (int com = 0; com < 4; ++com)
                if (mapping.IsLit(com, seg)) text << QString("%1.%2").arg(com).arg(seg);
        return text.join(' ');
    };
    mapping.Update(narrow, 4, rPlane, fPlane);
    EXPECT_EQ(lit(), "1.0");
    fPlane[0] = char(0x84);
    mapping.Update(narrow, 4, rPlane, fPlane);
    EXPECT_EQ(lit(), "1.0 3.0");
    mapping.Update(narrow, 3, rPlane, fPlane);
    EXPECT_EQ(lit(), "1.1 3.1");
    fPlane[0] = char(0x8E); // duty 7, which the chip's description does not contain
    mapping.Update(narrow, 3, rPlane, fPlane);
    EXPECT_EQ(lit(), "1.1 3.1");
    fPlane[0] = char(0x82);
    mapping.Update(wide, 4, rPlane, fPlane);
    EXPECT_EQ(lit(), "1.0");
    fPlane[0] = 0x02;
    mapping.Update(wide, 4, rPlane, fPlane);
    EXPECT_EQ(lit(), "");
    mapping.Update(wide, 100000, rPlane, {});
    EXPECT_FALSE(mapping.IsLcdOn());
}

TEST(LcdMapping, SampleChipStoresTwoSegLinesInEachByte) {
    TConfigManager chips;
    ASSERT_EQ(chips.LoadLcdConfigure(SOURCE_FOLDER "/sample/chips/LcdConfig.xml"), 1);
    EXPECT_EQ(chips.FindChipConfig("corvo01"), nullptr);
    const ConfigureObject *chip = chips.FindChipConfig("Corvo01");
    ASSERT_NE(chip, nullptr);
    QByteArray rPlane(256, 0), fPlane(256, 0);
    fPlane[0x16] = char(0x83);
    rPlane[0x29] = char(0x81);
    TLcdMapping mapping;
    mapping.Update(*chip, 0x20, rPlane, fPlane);
    EXPECT_TRUE(mapping.IsLit(0, 18) && mapping.IsLit(3, 19));
    EXPECT_FALSE(mapping.IsLit(1, 18) || mapping.IsLit(0, 19));
}

} // namespace
