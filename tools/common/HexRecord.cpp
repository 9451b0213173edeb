#include "tools/common/HexRecord.h"

#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <algorithm>

static std::uint8_t ByteAt(std::string_view line, std::size_t position) {
    if (position + 2 > line.size()) return 0;
    return static_cast<std::uint8_t>(ReadDigits(line.substr(position, 2), 16).value_or(0));
}

THexError ReadHexRecord(std::string_view line, THexRecord &record) {
    record = {};
    if (!line.starts_with(':')) return THexError::StartSymbol;

    const std::size_t count = ByteAt(line, 1), length = 11 + 2 * count;
    record.Address = ByteAt(line, 3) << 8 | ByteAt(line, 5);
    record.Type = ByteAt(line, 7);
    for (std::size_t i = 9; i < 9 + 2 * count && i + 2 <= line.size(); i += 2)
        record.Data.push_back(ByteAt(line, i));

    std::uint8_t sum = 0;
    for (std::size_t i = 1; i < length; i += 2)
        sum += ByteAt(line, i);
    const bool isHex = line.substr(1, length - 1).find_first_not_of("0123456789ABCDEFabcdef") == line.npos;
    if (sum != 0 || !isHex) return THexError::Checksum;
    return line.size() == length ? THexError::None : THexError::Length;
}

bool LeavesFirst64K(const THexRecord &record) {
    const bool isExtendedAddress = record.Type == 2 || record.Type == 4;
    return isExtendedAddress && std::ranges::any_of(record.Data, [](int byte) { return byte != 0; });
}

std::string HexWordRecord(std::uint16_t address, std::uint16_t word) {
    const int low = word & 0xFF, high = word >> 8;
    const int sum = 2 + (address >> 8) + (address & 0xFF) + low + high;
    std::string line = ":02";
    AppendHex(line, address, 4);
    AppendHex(line, 0, 2);
    AppendHex(line, low << 8 | high, 4);
    AppendHex(line, -sum, 2);
    return line;
}
