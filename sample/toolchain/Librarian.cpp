#include "sample/toolchain/Librarian.h"

#include <algorithm>
#include <cstdio>

#include "sample/toolchain/ObjectFile.h"
#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace {

int Fail(const std::string &text) {
    std::printf("Error: %s\n", text.c_str());
    return 1;
}

} // namespace

int MaintainLibrary(const std::string &key, const std::string &library,
                    const std::vector<std::string> &files) {
    const std::string path = WithSlashes(library);
    const auto content = ReadWholeFile(path);
    if (!content && key != "a") return Fail("cannot read " + library);
    auto members = content ? ReadLibrary(*content) : std::vector<TMember>();
    if (!members) return Fail(library + " is no library");

    if (key == "l") {
        for (const TMember &member : *members)
            std::printf("%s\n", member.name.c_str());
        return 0;
    }
    if (key != "a" && key != "d") return Fail("unknown command \"" + key + "\"");
    for (const std::string &file : files) {
        const std::string name = FileNameOf(file);
        const auto object = key == "a" ? ReadWholeFile(WithSlashes(file)) : std::string();
        if (key == "a" && (!object || !ReadObject(*object))) return Fail(file + " is no object");
        const auto old = std::find_if(members->begin(), members->end(),
                                      [&](const TMember &member) { return SameText(member.name, name); });
        if (key == "d" && old == members->end()) return Fail(name + " is not in the library");
        if (key == "d")
            members->erase(old);
        else if (old != members->end())
            old->content = *object;
        else
            members->push_back({name, *object});
    }
    return WriteWholeFile(path, WriteLibrary(*members)) ? 0 : Fail("cannot write " + library);
}
