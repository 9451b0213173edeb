#pragma once

#include "tools/generate/Options.h"

#include <optional>
#include <ostream>
#include <span>
#include <string_view>

// BuildImages() and BuildImagesFromBin() write the images and reports of a build into the project folder.
// They return a TExitCode. If the input cannot be read or a report cannot be written, they write the path of
// the input or report to "messages". "time" is the date and time of the build, such as "20261231235959".

// Makes the images from the linker's code file. With hasBlankCode, all code words are replaced with blank
// words, for orders of blank chips.
int BuildImages(const TImageOptions &options, bool hasBlankCode, std::string_view time,
                std::ostream &messages);

// Makes the images from a raw image, which already contains its configuration word.
int BuildImagesFromBin(const TImageOptions &options, std::string_view time, std::ostream &messages);

// Returns the configuration word in a HEX file that BuildImages() has written. "words" is the content of
// the file. Returns nothing if the file was made for another chip, or if it does not contain a
// configuration word.
std::optional<std::uint16_t> ConfigInHexFile(const TImageOptions &chip, std::span<const std::uint16_t> words);
