#include "ide/board/ChipFrame.h"

#include <QRegularExpression>

#include <algorithm>
#include <cstring>

// Returns a mask for a list of bits, such as 0x60 for "STATUS:6:5".
static uint8_t BitListMask(const QString &list) {
    uint8_t mask = 0;
    for (const QString &field : list.split(QRegularExpression("[:,]")).mid(1)) {
        bool isNumber = false;
        const int bit = field.trimmed().toInt(&isNumber);
        if (isNumber && bit >= 0 && bit < 8) mask |= 1 << bit;
    }
    return mask;
}

// Returns a mask for the bits of the register field that has one of these names.
static uint8_t FlagMask(const TRegisterObject &plane, const QStringList &names) {
    uint8_t mask = 0;
    for (const _RegNode &node : plane.Registers)
        if (names.contains(node.Name)) {
            mask = 0;
            for (int bit = std::max(node.BitStart, 0); bit < std::min(node.BitStart + node.BitCount, 8);
                 ++bit)
                mask |= 1 << bit;
        }
    return mask;
}

ChipFrameInfo MakeChipFrame(const TChipProperty &chip, const QString &chipName) {
    const TConfigObject &config = *chip.Config;
    const TRegisterObject &registers = *chip.FPlane1;
    ChipFrameInfo frame;
    const QByteArray name = chipName.toLatin1();
    std::memcpy(frame.ChipName, name.data(), std::min<size_t>(name.size(), sizeof frame.ChipName));
    frame.ICType = config.ICType;
    frame.PCMask = config.RomSize - 1;
    const bool identified = config.DeviceIDLength == 4 && (config.IDNumber & 0x0F00) != 0x0100;
    frame.ResetAddress = frame.PCMask - (identified ? config.DeviceIDLength : 0);
    frame.DeviceIDLength = config.DeviceIDLength;
    frame.FPlaneSize = registers.Size;
    frame.FPlaneStart = registers.StartAddress;
    frame.RPlaneStart = chip.RPlane->StartAddress;
    frame.StackAddress = IceRegister(config, "Stack").value_or(0);
    frame.StackSize = config.StackSize;
    frame.WAddress = IceRegister(config, "W").value_or(0);
    frame.PageMask = BitListMask(config.ROMPageSet);
    frame.BankMask = BitListMask(config.RAMBankSet);
    frame.ZFlagMask = FlagMask(registers, {"03.2 ZFLAG", "03.2 Z"});
    frame.DCFlagMask = FlagMask(registers, {"03.1 DCFLAG", "03.1 DC"});
    frame.CFlagMask = FlagMask(registers, {"03.0 CFLAG", "03.0 C"});
    frame.BreakPointSpace = config.cdmSetBp_LowByteOrValue;
    return frame;
}
