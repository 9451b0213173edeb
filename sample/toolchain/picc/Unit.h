#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/Librarian.h"
#include "sample/toolchain/c/Scanner.h"

namespace fenncc {

// The content of a ".p1" file: a C source file after preprocessing. It contains no machine code, which is
// only created when all source files of the program are compiled together.
struct TUnit {
    std::vector<std::string> files; // the source file, followed by the files that it includes
    std::vector<TToken> tokens;
};
std::string WriteUnit(const TUnit &unit);
std::optional<TUnit> ReadUnit(std::string_view text);

// A ".lpp" library contains several ".p1" files. Each file is preceded by "^" and its name.
std::optional<std::vector<::TMember>> ReadUnitLibrary(std::string_view text);
std::string WriteUnitLibrary(const std::vector<::TMember> &members);
extern const TLibraryFormat LibrKind; // "r" adds or replaces files, "d" deletes them, "m" lists them

} // namespace fenncc
