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

    // Returns the name of the include file for assembler sources, in the folder Include. "chip" is the name
    // in the chip list, from which ChipName may differ.
    QString IncludeFile(const QString &chip) const;

    // Returns the path of the file that describes a chip, or "" if there is none.
    static QString FilePath(const QString &chip);

    // Returns false if the configuration could not be read completely. Config and all planes always exist
    // afterwards. If the chip does not have a plane, it has no registers and the size 0.
    bool Load(const QString &path);
};
