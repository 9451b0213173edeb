#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/ObjectFile.h"

// Describes a librarian: the keys of its commands, its file format, and which files a library may contain.
struct TLibraryFormat {
    std::string add, remove, list;
    std::string (*write)(const std::vector<TMember> &members);
    std::optional<std::vector<TMember>> (*read)(std::string_view library);
    bool (*isMember)(std::string_view file);
};
extern const TLibraryFormat FennlibKind; // "a" adds or replaces objects, "d" deletes members, "l" lists them

// Executes a command of the librarian. Writes messages to the standard output. Returns 0 on success.
int MaintainLibrary(const std::string &key, const std::string &library, const std::vector<std::string> &files,
                    const TLibraryFormat &kind = FennlibKind);
