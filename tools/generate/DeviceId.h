#pragma once

#include "tools/generate/Options.h"

#include <string_view>
#include <vector>

// The device ID: a block of words after the code, by which programming devices recognise the chip and its
// settings. It usually contains the configuration word, the checksum and the ID number of the chip.
struct TDeviceId {
    std::vector<std::uint16_t> Words;
    std::uint16_t Checksum = 0; // for the image's header; may include bits that mark a second program
    int ConfigIndex = -1;       // index of the configuration word in Words; -1: not included
    std::vector<int> IdIndexes; // indexes of the words that contain the ID number
};

// Returns the device ID for an image with this checksum. chipText is the name of the chip and the version of
// the IDE: "Corvo11v2.0.1". isRawImage: true if the image is not made from the linker's code file. Such
// images support fewer layouts.
TDeviceId MakeDeviceId(const TImageOptions &options, std::string_view chipText, std::uint16_t checksum,
                       bool isRawImage);
