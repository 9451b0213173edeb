#pragma once

#include "probelink/BoardRecords.h"

#include <span>
#include <vector>

class TConfigObject;
class TValueListEditor;

// The two lists of the page "ICE Status Stack". What changed since the stop before is red.

void FillIceStatusList(TValueListEditor &list);
void ShowIceStatus(TValueListEditor &list, const IceBoardStatus &now, const IceBoardStatus &before);
// The bank and the stack pointer, which the chip keeps in its R-plane; "-" where it has none.
void ShowIceRegisters(TValueListEditor &list, const TConfigObject &config, std::span<const uint8_t> rPlane);

void InitStackPanel(TValueListEditor &list, int levels);
void ShowStack(TValueListEditor &list, const std::vector<int> &words, const std::vector<int> &before);
