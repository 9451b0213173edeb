#include "sample/toolchain/picc/RuntimeLibrary.h"

#include <filesystem>

#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

namespace fenncc {

// Reads an assembler file. Only supports the statements that the runtime library uses.
static void ReadRoutines(std::string_view text, TModule &module) {
    auto &code = module.code.instructions;
    for (std::string_view line : LinesOf(text)) {
        line = Trimmed(line.substr(0, line.find(';')));
        if (const auto colon = line.find(':'); colon != line.npos) {
            code.push_back({std::string(line.substr(0, colon)), "", "", {}});
            line.remove_prefix(colon + 1);
        }
        const std::string word(TakeWord(line));
        const std::string rest(Trimmed(line));
        if (rest.starts_with(".equ")) {
            module.labels[word] = ReadNumber(rest.substr(4)).value_or(0);
        } else if (word == ".ds") { // reserves RAM for the previous label
            module.code.ram.push_back({code.back().label, ReadNumber(rest).value_or(0)});
            code.pop_back();
        } else if (!word.empty() && !word.starts_with('.')) {
            code.push_back({"", word, rest, {}});
        }
    }
    if (!code.empty()) module.code.parts = {0};
}

bool ReadRuntimeLibrary(const std::string &folder, std::deque<TModule> &modules) {
    std::error_code error;
    const std::size_t before = modules.size();
    for (const auto &file : std::filesystem::directory_iterator(folder, error)) {
        const auto text = ReadWholeFile(file.path());
        if (!text) return false;
        TModule &module = modules.emplace_back();
        module.messages.files = {file.path()};
        ReadRoutines(*text, module);
    }
    return !error && modules.size() > before;
}

} // namespace fenncc
