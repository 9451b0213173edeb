#pragma once

#include "tools/generate/Options.h"

#include <optional>
#include <ostream>
#include <span>
#include <string_view>

// Both write the images and reports of a build into the project's folder and return the exit code. The
// time is that of the build, "yyyymmddhhnnss". Messages take what an exit code does not tell.

// From the linker's code file. For production forms every code word is replaced by a blank one.
int BuildImages(const TImageOptions &options, bool hasBlankCode, std::string_view time,
                std::ostream &messages);

// From a raw image, which brings its configuration word along.
int BuildImagesFromBin(const TImageOptions &options, std::string_view time, std::ostream &messages);

// The configuration word of a HEX file that BuildImages wrote, from the words of the file; nothing when they
// are another chip's.
std::optional<std::uint16_t> ConfigInHexFile(const TImageOptions &chip, std::span<const std::uint16_t> words);
