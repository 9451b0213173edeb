#include "sample/toolchain/Librarian.h"

#include <algorithm>
#include <cstdio>

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace {

int Fail(const std::string &text) {
    std::printf("Error: %s\n", text.c_str());
    return 1;
}

} // namespace

const TLibraryFormat FennlibKind = {
    "a",          "d",         "l",
    WriteLibrary, ReadLibrary, [](std::string_view file) { return ReadObject(file).has_value(); }};

int MaintainLibrary(const std::string &key, const std::string &library, const std::vector<std::string> &files,
                    const TLibraryFormat &kind) {
    const std::string path = WithSlashes(library);
    const auto content = ReadWholeFile(path);
    if (!content && key != kind.add) return Fail("cannot read \"" + library + "\"");
    auto members = content ? kind.read(*content) : std::vector<TMember>();
    if (!members) return Fail("\"" + library + "\" is not a library");

    if (key == kind.list) {
        for (const TMember &member : *members)
            std::printf("%s\n", member.name.c_str());
        return 0;
    }
    if (key != kind.add && key != kind.remove) return Fail("unknown command \"" + key + "\"");
    for (const std::string &file : files) {
        const std::string name = FileNameOf(file);
        const auto object = key == kind.add ? ReadWholeFile(WithSlashes(file)) : std::string();
        if (key == kind.add && (!object || !kind.isMember(*object)))
            return Fail("\"" + file + "\" is not an object file");
        const auto old = std::find_if(members->begin(), members->end(),
                                      [&](const TMember &member) { return SameText(member.name, name); });
        if (key == kind.remove && old == members->end())
            return Fail("\"" + name + "\" is not in the library");
        if (key == kind.remove)
            members->erase(old);
        else if (old != members->end())
            old->content = *object;
        else
            members->push_back({name, *object});
    }
    return WriteWholeFile(path, kind.write(*members)) ? 0 : Fail("cannot write \"" + library + "\"");
}
