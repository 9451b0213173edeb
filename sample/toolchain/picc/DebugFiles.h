#pragma once

#include "sample/toolchain/picc/Image.h"

namespace fenncc {

// These functions return the content of the compiler's output files. Debuggers need most of them.
std::string TypesAndVariables(const TImage &image); // ".sdb"
std::string Symbols(const TImage &image);           // ".sym"
std::string Listing(const TImage &image);           // ".lst": the code of the functions, with their C source
std::string StartupSource(const TImage &image);     // "startup.as": the code that runs before main()
std::string StartupListing(const TImage &image);    // "startup.lst": this code with its addresses and words
std::string CellMap(const TImage &image);           // ".hxl": which words of the ROM the program uses
std::string HexFile(const TImage &image);           // ".hex"
std::string Map(const TImage &image);               // ".map": the addresses of functions and variables
std::string CrossReference(const TImage &image);    // ".crf": the source line that defines each name

} // namespace fenncc
