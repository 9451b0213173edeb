#pragma once

#include "tools/generate/Options.h"

#include <string_view>
#include <vector>

// The words behind the code by which programmers and chips know an image.
struct TDeviceId {
    std::vector<std::uint16_t> Words;
    std::uint16_t Checksum = 0; // as the image's header holds it; some layouts mark it
    int ConfigPlace = -1;       // of the configuration word; -1: the block does without
    std::vector<int> IdPlaces;  // of the words that tell the chip
};

// The chip text is the chip's name followed by the version of the IDE. Raw images know fewer layouts.
TDeviceId MakeDeviceId(const TImageOptions &options, std::string_view chipText, std::uint16_t checksum,
                       bool isRawImage);
