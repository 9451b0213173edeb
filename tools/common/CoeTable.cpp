#include "tools/common/CoeTable.h"

#include <algorithm>
#include <bit>
#include <cctype>
#include <fstream>
#include <iterator>

namespace {

constexpr std::size_t RecordSize = 21, LongestHeader = 64, LongestGap = 12;

std::uint32_t ReadLittleEndian(std::string_view bytes, std::size_t at, int width) {
    std::uint32_t value = 0;
    for (int i = width - 1; i >= 0; --i)
        value = value << 8 | static_cast<unsigned char>(bytes[at + i]);
    return value;
}

void AppendLittleEndian(std::string &bytes, std::uint32_t value, int width) {
    for (int i = 0; i < width; ++i)
        bytes += static_cast<char>(value >> (8 * i));
}

// Returns the offset at which the file contains the number of instructions. It is two bytes after the first
// "." of the header, which is a text such as "Instructions V1.0". If there is no ".", the offset is 10.
std::size_t CountOffset(std::string_view bytes) {
    std::string_view text = bytes.substr(0, LongestHeader);
    std::size_t dot = text.substr(0, text.find('\0')).find('.');
    return dot == std::string_view::npos ? 10 : dot + 2;
}

// Returns the offset of the first instruction, which is NOP. Some files have a gap in front of it.
std::size_t FirstRecord(std::string_view bytes, std::size_t gapStart) {
    for (std::size_t at = gapStart; at < gapStart + LongestGap && at + 3 <= bytes.size(); ++at)
        if (std::equal(bytes.begin() + at, bytes.begin() + at + 3, "NOP",
                       [](unsigned char a, char b) { return std::toupper(a) == b; }))
            return at;
    return gapStart + LongestGap;
}

} // namespace

std::uint32_t TCoeEntry::ShiftedSecondMask() const {
    return firstMask ? secondMask >> std::countr_one(firstMask & 0xFFFF) : 0;
}

std::optional<TCoeTable> ReadCoeTable(std::string_view bytes) {
    std::size_t countAt = CountOffset(bytes);
    if (countAt + 2 > bytes.size()) return {};
    std::size_t count = ReadLittleEndian(bytes, countAt, 2);
    std::size_t at = FirstRecord(bytes, countAt + 2);
    if (count == 0 || at + count * RecordSize > bytes.size()) return {};

    TCoeTable table;
    for (; table.size() < count; at += RecordSize) {
        std::string_view name = bytes.substr(at, 7);
        table.push_back({std::string(name.substr(0, name.find('\0'))),
                         static_cast<std::uint8_t>(bytes[at + 8]), ReadLittleEndian(bytes, at + 9, 4),
                         ReadLittleEndian(bytes, at + 13, 4), ReadLittleEndian(bytes, at + 17, 4)});
    }
    return table;
}

std::optional<TCoeTable> ReadCoeFile(const std::string &path) {
    std::ifstream file(path, std::ios::binary);
    return ReadCoeTable(std::string(std::istreambuf_iterator<char>(file), {}));
}

const TCoeEntry *FindInstruction(const TCoeTable &table, std::uint32_t word) {
    word &= 0x3FFF;
    auto holds = [word](const TCoeEntry &entry) { return entry.Low() <= word && word <= entry.High(); };
    auto found = std::find_if(table.begin(), table.end(), holds);
    return found == table.end() ? nullptr : &*found;
}

std::string WriteCoeTable(const TCoeTable &table) {
    std::string bytes = "Instructions V1.0";
    AppendLittleEndian(bytes, static_cast<std::uint32_t>(table.size()), 2);
    for (const TCoeEntry &entry : table) {
        std::string name = entry.mnemonic.substr(0, 7);
        name.resize(8, '\0');
        bytes += name;
        bytes += static_cast<char>(entry.kind);
        for (std::uint32_t field : {entry.opcode, entry.firstMask, entry.secondMask})
            AppendLittleEndian(bytes, field, 4);
    }
    return bytes;
}
