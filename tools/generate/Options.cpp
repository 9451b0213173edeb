#include "tools/generate/Options.h"

#include "tools/common/Numbers.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"
#include "tools/generate/ExitCodes.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array<std::string_view, 21> Names = {"-f",
                                                    "-ChipName",
                                                    "-IDEVersion",
                                                    "-ICType",
                                                    "-DeviceIDLength",
                                                    "-IDNumber",
                                                    "-ReuseMaxAddress",
                                                    "-ProductID",
                                                    "-ObjectDefault",
                                                    "-SegMax",
                                                    "-ComMax",
                                                    "-ROMSize",
                                                    "-IC_REUSE_BIT",
                                                    "-ConfigValue",
                                                    "-SystemConfigOrValue",
                                                    "-LibraryProtect",
                                                    "-Ircf",
                                                    "-DataRom",
                                                    "-DataRomStepRange",
                                                    "-DataRomAddr",
                                                    "-LibInforAddress"};

using TValues = std::array<std::string, Names.size()>;

// Splits a text such as "-f main.cds -ChipName Corvo01 ..." into the values of the options. A value ends
// where the name of the next option begins. Only this name is searched for, so a path may contain the names
// of later options. Returns false if an option is missing.
bool SplitNamedOptions(std::string_view line, TValues &values) {
    auto name = line.find(Names[0]);
    for (std::size_t i = 0; i < Names.size(); ++i) {
        if (name == line.npos) return false;
        const auto start = name + Names[i].size();
        name = i + 1 < Names.size() ? line.find(Names[i + 1], start) : line.size();
        if (name == line.npos) return false;
        values[i] = Trimmed(line.substr(start, name - start));
    }
    return true;
}

TImageOptions OptionsFrom(const TValues &values) {
    auto number = [&values](std::size_t i) { return ReadNumber(values[i]).value_or(0); };
    TImageOptions options;
    options.InputPath = WithSlashes(values[0]);
    options.ChipName = values[1];
    options.IdeVersion = values[2];
    options.IcType = number(3);
    options.DeviceIdLength = std::max(number(4), 0);
    options.IdNumber = number(5);
    options.ReuseMaxAddress = static_cast<std::uint16_t>(number(6));
    if (options.ReuseMaxAddress != 0) --options.ReuseMaxAddress;
    options.ProductId = number(7);
    options.ObjectDefault = number(8); // options 9 and 10 (-SegMax, -ComMax) are not used
    options.RomSize = number(11);
    options.ReuseBit = number(12);
    options.ConfigValue = number(13);
    options.SystemConfigOrValue = number(14); // option 15 (-LibraryProtect) is not used
    options.Ircf = number(16);
    options.DataRom = number(17);
    options.DataRomStepRange = number(18);
    options.DataRomAddr = values[19];
    options.LibInforAddress = number(20);
    return options;
}

} // namespace

int ReadOptions(std::span<const std::string> arguments, TImageOptions &options) {
    TValues values;
    if (arguments.size() > values.size()) return ARGUMENT_OVER;
    if (arguments.size() == values.size())
        std::copy(arguments.begin(), arguments.end(), values.begin());
    else if (arguments.size() != 1 || !SplitNamedOptions(arguments[0], values))
        return ARGUMENT_LESS;
    options = OptionsFrom(values);
    return 0;
}
