#include "ide/emulator/ChipCore.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/emulator/Core.h"

static int RegisterAddress(const TRegisterObject &plane, const QString &name) {
    for (const _RegNode &node : plane.Registers)
        if (node.Name.section(' ', 1) == name) return node.Address;
    return -1;
}

void ConfigureCore(TCore &core, const TChipProperty &chip, const QString &mappedChip) {
    TCoreModel model;
    model.IsBanked = IsBankedChip(mappedChip);
    model.BankSize = chip.FPlane2->Size > 0 ? chip.FPlane1->Size : 0;
    model.FirstBankedAddress = model.IsBanked ? 0 : chip.FPlane2->StartAddress;
    const TRomPage page(*chip.Config, model.IsBanked);
    model.PageRegister = page.Register;
    model.PageMask = page.Mask();
    model.PageSize = page.Size;
    model.RsrAddress = chip.Config->RegisterRSR;
    if (chip.StackSize > 0) model.StackLevels = chip.StackSize;
    core.SetModel(model);
    core.DPH = RegisterAddress(*chip.FPlane1, "DPH");
    core.DPL = RegisterAddress(*chip.FPlane1, "DPL");
}
