#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/Librarian.h"
#include "sample/toolchain/c/Scanner.h"

namespace fenncc {

// A C source behind the preprocessor: what a ".p1" file holds. The program is compiled as a whole, so that
// only then its functions are made.
struct TUnit {
    std::vector<std::string> files; // the source, then what it includes
    std::vector<TToken> tokens;
};
std::string WriteUnit(const TUnit &unit);
std::optional<TUnit> ReadUnit(std::string_view text);

// A ".lpp" library of such files; each name stands behind a "^". "r" adds or replaces files, "d" deletes
// members, "m" lists them.
std::optional<std::vector<::TMember>> ReadUnitLibrary(std::string_view text);
std::string WriteUnitLibrary(const std::vector<::TMember> &members);
extern const TLibraryFormat LibrKind;

} // namespace fenncc
