#pragma once

#include "tools/dasm/Options.h"

#include <cstdint>
#include <ostream>
#include <string_view>
#include <vector>

// The words of a binary image or an Intel HEX file; nothing when the file is damaged or empty, or
// leaves the first 64K. Records beyond the ROM are left out, which the messages tell.
std::optional<std::vector<std::uint16_t>> ReadImage(std::string_view bytes, const TDasmOptions &options,
                                                    std::ostream &messages);

// Writes the source file and the listing; returns the exit code. The chips' instruction tables lie in the
// tool's folder.
int DisassembleFile(const TDasmOptions &options, const std::string &toolFolder, std::ostream &messages);
