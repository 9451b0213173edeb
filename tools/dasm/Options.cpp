#include "tools/dasm/Options.h"

#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <map>

namespace {

// The value of each option. If an option is given several times, its first value is used.
using TValues = std::map<std::string, std::string>;

TValues ReadCommandLine(std::span<const std::string> arguments) {
    TValues values;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string name = Lowered(arguments[i]);
        if (name == "-l" || name == "-x")
            values[name] = "yes";
        else if (name.starts_with('-') && i + 1 < arguments.size())
            values.emplace(name, arguments[i + 1]);
    }
    return values;
}

TValues ReadCollectionFile(const std::string &path) {
    const std::string text = ReadWholeFile(path).value_or("");
    const auto lines = LinesOf(text);
    TValues values;
    if (lines.empty() || lines[0].find("DISASM COLLFILE") == std::string_view::npos) return values;
    for (std::string_view line : std::span(lines).subspan(1)) {
        if (!line.starts_with('-')) continue;
        const std::string name(TakeWord(line));
        if (const auto value = Trimmed(line); !value.empty()) values.emplace(name, value);
    }
    return values;
}

} // namespace

TDasmOptions ReadOptions(std::span<const std::string> arguments) {
    TValues command = ReadCommandLine(arguments);
    TValues collected = ReadCollectionFile(command["-co"]);
    auto choose = [](const std::string &first, const std::string &second) {
        return first.empty() ? second : first;
    };

    TDasmOptions options;
    options.SourcePath = WithSlashes(choose(collected["-SOUF"], arguments.empty() ? "" : arguments[0]));
    options.OutputPath = WithExtension(
        WithSlashes(choose(choose(collected["-O"], command["-o"]), options.SourcePath)), ".$AS");
    options.ListingPath = WithSlashes(collected["-LST"]);
    options.HeaderLength = std::clamp(ReadLeadingNumber(choose(collected["-H"], command["-h"])), 0, 32);
    if (const auto size = choose(collected["-ROMSIZE"], command["-romsize"]); !size.empty())
        options.RomSize = ReadLeadingNumber(size);
    options.Chip = choose(choose(collected["-CHIP"], command["-c"]), options.Chip);
    options.HasLabels = command.contains("-l");
    options.HasCNumbers = command.contains("-x");
    return options;
}
