#include "tools/common/HexRecord.h"

#include "tools/common/Numbers.h"

static std::uint8_t ByteAt(std::string_view line, std::size_t position) {
    if (position + 2 > line.size()) return 0;
    return static_cast<std::uint8_t>(ReadDigits(line.substr(position, 2), 16).value_or(0));
}

THexFault ReadHexRecord(std::string_view line, THexRecord &record) {
    record = {};
    if (!line.starts_with(':')) return THexFault::StartSymbol;

    const std::size_t count = ByteAt(line, 1), length = 11 + 2 * count;
    record.Address = ByteAt(line, 3) << 8 | ByteAt(line, 5);
    record.Type = ByteAt(line, 7);
    for (std::size_t i = 9; i < 9 + 2 * count && i + 2 <= line.size(); i += 2)
        record.Data.push_back(ByteAt(line, i));

    std::uint8_t sum = 0;
    for (std::size_t i = 1; i < length; i += 2)
        sum += ByteAt(line, i);
    if (sum != 0) return THexFault::Checksum;
    return line.size() == length ? THexFault::None : THexFault::Length;
}

std::string HexWordRecord(std::uint16_t address, std::uint16_t word) {
    const std::uint8_t bytes[] = {
        2, static_cast<std::uint8_t>(address >> 8), static_cast<std::uint8_t>(address),
        0, static_cast<std::uint8_t>(word),         static_cast<std::uint8_t>(word >> 8)};
    std::string line = ":";
    auto append = [&line](std::uint8_t byte) {
        line += "0123456789ABCDEF"[byte >> 4];
        line += "0123456789ABCDEF"[byte & 15];
    };
    std::uint8_t sum = 0;
    for (std::uint8_t byte : bytes) {
        append(byte);
        sum += byte;
    }
    append(static_cast<std::uint8_t>(-sum));
    return line;
}
