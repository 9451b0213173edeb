#pragma once

#include <QString>

class TConfigObject;

// Some chips can be programmed a second time; the project's configuration word says whether this program is
// the second one.
bool IsSecondTimeProgram(const TConfigObject &chip, int configValue);

// The assembler's option line that tells how far a second program may reach; "" for any other.
QString GetReuseRomSizeOption(const TConfigObject &chip, int configValue);

// From the "ROM:" line of the chip's linker configuration; 0 when there is none.
int GetRomSizeFromChipCfg(const QString &path);
