#pragma once

#include "probelink/BoardRecords.h"

#include <span>
#include <vector>

class TConfigObject;
class TValueListEditor;

// Functions for the two lists on the page "ICE Status Stack". Values that have changed since the previous
// stop are shown in red.

void FillIceStatusList(TValueListEditor &list);
void ShowIceStatus(TValueListEditor &list, const IceBoardStatus &now, const IceBoardStatus &before);
// Shows the registers EV_ADR8 and SPout, which are in the R-plane. Shows "-" for a register that the chip
// does not have.
void ShowIceRegisters(TValueListEditor &list, const TConfigObject &config, std::span<const uint8_t> rPlane);

void InitStackPanel(TValueListEditor &list, int levels);
void ShowStack(TValueListEditor &list, const std::vector<int> &words, const std::vector<int> &before);
