#include "sample/toolchain/Options.h"

#include <cstdio>
#include <exception>
#include <filesystem>

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

std::string_view TakeWord(std::string_view &text) {
    text = Trimmed(text);
    const std::string_view word = text.substr(0, text.find_first_of(" \t"));
    text.remove_prefix(word.size());
    return word;
}

std::string TOptions::Value(const std::string &option) const {
    const auto found = values.find(option);
    return found == values.end() ? std::string() : found->second.back();
}

TOptions ReadOptions(std::string_view responseFile) {
    TOptions options;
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

int RunTool(int count, char **arguments, int (*tool)(const TOptions &)) {
    if (count != 3 || std::string_view(arguments[1]) != "--collectivefile") {
        std::fprintf(stderr, "Use: %s --collectivefile <response file>\n", FileNameOf(arguments[0]).c_str());
        return 2;
    }
    const auto text = ReadWholeFile(arguments[2]);
    if (!text) {
        std::fprintf(stderr, "%s: cannot be read\n", arguments[2]);
        return 2;
    }
    TOptions options = ReadOptions(*text);
    options.toolFolder = FolderOf(arguments[0]);
    try {
        return tool(options);
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}

std::string FindInFolder(const std::string &folder, const std::string &name) {
    const std::string path = std::filesystem::path(folder) / WithSlashes(name); // a full path stays as it is
    std::error_code error;
    if (std::filesystem::is_regular_file(path, error)) return path;
    for (const auto &entry : std::filesystem::directory_iterator(FolderOf(path), error))
        if (SameText(entry.path().filename().string(), FileNameOf(path)) && entry.is_regular_file(error))
            return entry.path().string();
    return {};
}
