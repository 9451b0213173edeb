#include "sample/toolchain/ChipFile.h"

#include <algorithm>

#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

// The file has lines such as "ROM: start = $0000, size = $1000, type = ro;".
TChipFile ReadChipFile(const std::string &path) {
    TChipFile chip;
    const std::string text = ReadWholeFile(path).value_or("");
    for (std::string_view line : LinesOf(text)) {
        line = Trimmed(line);
        const auto number = [line](const std::string &key) {
            const auto at = line.find(key + " = $");
            if (at == line.npos) return 0u;
            const std::string_view digits = line.substr(at + key.size() + 4);
            const auto value =
                ReadDigits(digits.substr(0, digits.find_first_not_of("0123456789ABCDEFabcdef")), 16);
            return std::min(value.value_or(0), std::uint32_t(0x10000));
        };
        if (line.starts_with("ROM:")) {
            chip.romStart = number("start");
            chip.romSize = number("size");
        } else if (line.starts_with("RAM:")) {
            chip.ramStart = number("start");
            chip.ramSize = number("size");
        } else if (line.starts_with("STACK:")) {
            chip.stackLevels = int(number("levels"));
        } else if (line.starts_with("INTERRUPT:")) {
            chip.enableRegister = int(number("register"));
            chip.interrupts.push_back(
                {int(number("entry")), int(number("enabled by")), int(number("with one of"))});
        }
    }
    return chip;
}
