#pragma once

#include <QString>

class TChipProperty;
class TCore;

// Makes the core that of a chip: model and table pointer. Takes the maker's name of the chip.
void SetUpCore(TCore &core, const TChipProperty &chip, const QString &mappedChip);
