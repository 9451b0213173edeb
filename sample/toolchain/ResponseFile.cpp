#include "sample/toolchain/ResponseFile.h"

#include <cstdio>
#include <exception>
#include <filesystem>

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

std::string TToolArguments::Value(const std::string &option) const {
    const auto found = values.find(option);
    return found == values.end() ? std::string() : found->second.back();
}

TToolArguments ReadResponseFile(std::string_view responseFile) {
    TToolArguments options;
    for (std::string_view line : LinesOf(responseFile)) {
        line = Trimmed(line);
        if (line.starts_with('-')) {
            const std::string option(TakeWord(line));
            options.values[option].emplace_back(Trimmed(line));
        } else if (!line.empty()) {
            options.inputs.emplace_back(line);
        }
    }
    return options;
}

int RunTool(int count, char **arguments, int (*tool)(const TToolArguments &)) {
    if (count != 3 || std::string_view(arguments[1]) != "--collectivefile") {
        std::fprintf(stderr, "Usage: %s --collectivefile <response file>\n",
                     FileNameOf(arguments[0]).c_str());
        return 2;
    }
    const auto text = ReadWholeFile(arguments[2]);
    if (!text) {
        std::fprintf(stderr, "cannot read \"%s\"\n", arguments[2]);
        return 2;
    }
    TToolArguments options = ReadResponseFile(*text);
    try {
        // If the shell found the program through PATH, arguments[0] does not contain its folder.
        options.toolFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        return tool(options);
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
