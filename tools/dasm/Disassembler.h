#pragma once

#include "tools/dasm/Options.h"

#include <cstdint>
#include <ostream>
#include <string_view>
#include <vector>

// Returns the program words of a binary image or an Intel HEX file. "bytes" is the content of the file.
// Leaves out words beyond the end of the ROM. If a HEX file has such words after address 0x1FFF, writes a
// warning to "messages". Returns nothing if the file is empty or damaged, or has addresses beyond the
// first 64K.
std::optional<std::vector<std::uint16_t>> ReadImage(std::string_view bytes, const TDasmOptions &options,
                                                    std::ostream &messages);

// Writes the assembler source file, and a listing if the options ask for it. Returns the exit code of the
// disassembler. toolFolder is the folder of the disassembler, which contains the instruction tables.
int DisassembleFile(const TDasmOptions &options, const std::string &toolFolder, std::ostream &messages);
