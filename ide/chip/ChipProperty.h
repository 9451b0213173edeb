#pragma once

#include "ide/chip/ConfigObject.h"
#include "ide/chip/RegisterObject.h"

#include <memory>

// The complete description of a chip. It does not change after Load().
class TChipProperty {
public:
    QString ChipName;
    int RomSize = 0;
    int StackSize = 0;  // depth of the hardware stack
    int BreakPoint = 0; // maximum number of breakpoints
    std::unique_ptr<TRegisterObject> FPlane1, FPlane2, RPlane, FPlane3, FPlane4, EEPROM;
    std::unique_ptr<TConfigObject> Config;
    QString DefIncFileName, ExtChipName;

    // Returns the name of the chip's include file for assembler sources, which is in the folder Include.
    // "chip" is the chip's name in the chip list, which may differ from ChipName.
    QString IncludeFile(const QString &chip) const;

    // Returns the path of the file that describes a chip, or "" if there is none.
    static QString FilePath(const QString &chip);

    // Returns false if the chip's configuration could not be read completely. Even then, Config and all
    // planes exist after the call. For a plane that the chip does not have, Registers is empty and Size is 0.
    bool Load(const QString &path);
};
