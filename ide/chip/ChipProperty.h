#pragma once

#include "ide/chip/ConfigObject.h"
#include "ide/chip/RegisterObject.h"

#include <memory>

// The whole description of one chip; nothing changes it after Load.
class TChipProperty {
public:
    QString ChipName;
    int RomSize = 0;
    int StackSize = 0;  // depth of the hardware stack
    int BreakPoint = 0; // the most breakpoints that may be set
    std::unique_ptr<TRegisterObject> FPlane1, FPlane2, RPlane, FPlane3, FPlane4, EEPROM;
    std::unique_ptr<TConfigObject> Config;
    QString DefIncFileName, ExtChipName;

    // Returns the name of the include file for assembler sources, in the folder Include. "chip" is the name
    // in the chip list, from which ChipName may differ.
    QString IncludeFile(const QString &chip) const;

    // The description that the installation has of a chip; "" when it has none.
    static QString FilePath(const QString &chip);

    // False when the configuration was not read to its end. Config and all planes exist afterwards in any
    // case; a plane that the chip lacks has no registers and size 0.
    bool Load(const QString &path);
};
