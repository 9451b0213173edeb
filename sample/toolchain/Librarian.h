#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/ObjectFile.h"

// How a librarian writes its libraries, what may be in them, and the keys of its commands.
struct TLibraryFormat {
    std::string add, remove, list;
    std::string (*write)(const std::vector<TMember> &members);
    std::optional<std::vector<TMember>> (*read)(std::string_view library);
    bool (*isMember)(std::string_view file);
};
extern const TLibraryFormat FennlibKind; // "a" adds or replaces objects, "d" deletes members, "l" lists them

// Each message is a line of the output. 0 when everything was done.
int MaintainLibrary(const std::string &key, const std::string &library, const std::vector<std::string> &files,
                    const TLibraryFormat &kind = FennlibKind);
