#include "ide/board/ChipFrame.h"
#include "tests/Printers.h"

namespace {

class ChipFrame : public testing::Test {
protected:
    ChipFrame() {
        Chip.Config = std::make_unique<TConfigObject>();
        Chip.FPlane1 = std::make_unique<TRegisterObject>();
        Chip.RPlane = std::make_unique<TRegisterObject>();
        Chip.Config->RomSize = 0x1000;
        Chip.Config->DeviceIDLength = 4;
    }
    TChipProperty Chip;
};

} // namespace

TEST_F(ChipFrame, ResetAddressIsBelowTheDeviceId) {
    Chip.Config->IDNumber = 0x0200;
    EXPECT_EQ(MakeChipFrame(Chip, "Brant02").PCMask, 0x0FFF);
    EXPECT_EQ(MakeChipFrame(Chip, "Brant02").ResetAddress, 0x0FFB);
    Chip.Config->IDNumber = 0x0100;
    EXPECT_EQ(MakeChipFrame(Chip, "Brant02").ResetAddress, 0x0FFF);
}

TEST_F(ChipFrame, FindsTheBitsOfStatus) {
    Chip.Config->ROMPageSet = "STATUS:6:5";
    Chip.Config->RAMBankSet = "STATUS,7,9,x";
    Chip.Config->ICEItems = {{"W", 0x36}, {"EV_ADR8", 0x1F}};
    _RegNode zero, carry;
    zero.Name = "03.2 Z";
    zero.BitStart = 2;
    zero.BitCount = 1;
    carry.Name = "03.0 CFLAG";
    carry.BitCount = 1;
    Chip.FPlane1->Registers = {zero, carry};

    const ChipFrameInfo frame = MakeChipFrame(Chip, "A name longer than the field");
    EXPECT_EQ(QByteArray(frame.ChipName, 16), "A name longer th");
    EXPECT_EQ(frame.PageMask, 0x60);
    EXPECT_EQ(frame.BankMask, 0x80);
    EXPECT_EQ(frame.ZFlagMask, 4);
    EXPECT_EQ(frame.DCFlagMask, 0);
    EXPECT_EQ(frame.CFlagMask, 1);
    EXPECT_EQ(frame.WAddress, 0x36);
    EXPECT_EQ(frame.StackAddress, 0);
    EXPECT_EQ(IceRegister(*Chip.Config, "EV_ADR8"), 0x1F);
    EXPECT_FALSE(IceRegister(*Chip.Config, "SPout"));
}
