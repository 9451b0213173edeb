#pragma once

#include "sample/toolchain/picc/Image.h"

namespace fenncc {

// What debuggers read beside the program's words.
std::string TypesAndVariables(const TImage &image); // ".sdb"
std::string Symbols(const TImage &image);           // ".sym"
std::string Listing(const TImage &image);           // ".lst": functions, with the C source between the code
std::string StartupSource(const TImage &image);     // "startup.as", for which there is no C source
std::string StartupListing(const TImage &image);    // "startup.lst": the same lines with addresses and words
std::string CellMap(const TImage &image);           // ".hxl": which words of the ROM the program uses
std::string HexFile(const TImage &image);           // ".hex"
std::string Map(const TImage &image);               // ".map": where everything lies
std::string CrossReference(const TImage &image);    // ".crf": where names are defined

} // namespace fenncc
