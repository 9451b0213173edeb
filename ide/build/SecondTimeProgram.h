#pragma once

#include <QString>

class TConfigObject;

// Some chips can be programmed twice: the second program is stored after the first one. Returns true if the
// configuration word belongs to a second program.
bool IsSecondTimeProgram(const TConfigObject &chip, int configValue);

// Returns the assembler's option for the size of a second program, such as "--romsize 2046*65535", or "" if
// the configuration word does not belong to a second program.
QString GetReuseRomSizeOption(const TConfigObject &chip, int configValue);

// Returns the ROM size from the line "ROM:" in the linker's configuration file; 0 if there is no such line.
int GetRomSizeFromChipCfg(const QString &path);
