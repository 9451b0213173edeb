#include "ide/variables/FPlane.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

const TFPlane FourBanks{{{{0, 0x80}, {0, 0x80}, {0, 0x80}, {0, 0x80}}}};
const TFPlane TwoBanks{{{{0, 0x100}, {0, 0x100}, {}, {}}}};
const TFPlane CommonStart{{{{0, 0x80}, {0x20, 0x80}, {0x20, 0x80}, {0x20, 0x80}}}};

std::string PartsText(const TFPlane &plane, int index, int size) {
    std::ostringstream text;
    for (const auto &part : plane.Parts(index, size))
        text << part.Bank << ':' << std::hex << part.First << '-' << part.Last << ' ';
    return text.str();
}

} // namespace

TEST(FPlane, ConvertsAddressesOfTheVariableTable) {
    const struct {
        const TFPlane &Plane;
        int TableAddress, Index, Bank, AddressInBank;
    } cases[] = {
        {FourBanks, 0x7F, 0x7F, 0, 0x7F},     {FourBanks, 0x80, 0x80, 1, 0},
        {FourBanks, 0x100, 0x100, 2, 0},      {FourBanks, 0x1FF, 0x1FF, 3, 0x7F},
        {TwoBanks, 0xFF, 0xFF, 0, 0xFF},      {TwoBanks, 0x123, 0x123, 1, 0x23},
        {CommonStart, 0x80, 0xA0, 1, 0x20},   {CommonStart, 0xDF, 0xFF, 1, 0x7F},
        {CommonStart, 0x120, 0x140, 2, 0x40},
    };
    for (const auto &test : cases) {
        const int index = test.Plane.IndexOfTableAddress(test.TableAddress);
        EXPECT_EQ(index, test.Index) << test.TableAddress;
        EXPECT_EQ(test.Plane.BankOf(index), test.Bank) << test.TableAddress;
        EXPECT_EQ(test.Plane.AddressInBank(index), test.AddressInBank) << test.TableAddress;
    }
    const TFPlane small{{{{0, 0x80}, {0x20, 0x80}, {}, {}}}};
    EXPECT_EQ(small.IndexOfTableAddress(0x100), 0xA0);
    EXPECT_EQ(small.IndexOfTableAddress(0x105), 0xA5);
}

TEST(FPlane, AnObjectContinuesInTheNextBank) {
    EXPECT_EQ(PartsText(FourBanks, 0x7E, 4), "0:7e-7f 1:0-1 ");
    EXPECT_EQ(PartsText(CommonStart, 0x7E, 4), "0:7e-7f 1:20-21 ");
    TFPlane bits = CommonStart;
    bits.BitsAtBank1 = 3;
    EXPECT_EQ(PartsText(bits, 0x7E, 4), "0:7e-7f 1:23-24 ");
    EXPECT_EQ(bits.Advance(0x7E, 3), 0xA4);
    EXPECT_EQ(PartsText(TwoBanks, 0x1FF, 4), "1:ff-ff "); // nothing after the end of the image
    EXPECT_EQ(PartsText(TwoBanks, -1, 2), "");
    EXPECT_EQ(TFPlane().Advance(5, 2), 7);
}
