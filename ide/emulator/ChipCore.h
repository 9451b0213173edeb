#pragma once

#include <QString>

class TChipProperty;
class TCore;

// Configures the core for a chip: sets the model and the addresses of the table pointer. mappedChip is the
// name of the original chip if this chip is sold under another brand, otherwise the chip's own name.
void ConfigureCore(TCore &core, const TChipProperty &chip, const QString &mappedChip);
