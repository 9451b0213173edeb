#include "symbridge/HiTech2Zent.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <limits>

namespace {

struct TTypeName {
    std::string_view Code, Name;
};

// The first match is used, so each two-letter code comes before the one-letter code that it contains.
constexpr TTypeName TypeNames[] = {
    {"uc", "BYTE"},
    {"ui", "UINT"},
    {"c", "char"},
    {"i", "int"},
    {"um", "USHORT long"},
    {"m", "short long"},
    {"ul", "unsigned long"},
    {"l", "long"},
    {"us", "unsigned short"},
    {"s", "short"},
    {"b", "bit"},
    {"f", "float"},
    {"d", "double"},
};

template <class Test> std::string_view NameWhere(Test test) {
    const auto found = std::find_if(std::begin(TypeNames), std::end(TypeNames), test);
    return found == std::end(TypeNames) ? std::string_view() : found->Name;
}

// Removes dimensions such as "[4][2]" from the start of the text and returns them. If a dimension has no
// number, this dimension and all after it are removed, but not returned.
std::string TakeDimensions(std::string_view &text) {
    std::string dimensions;
    for (bool isKnown = true; text.starts_with('[');) {
        const int dimension = ReadLeadingNumber(text.substr(1));
        text.remove_prefix(std::min(text.find(']'), text.size() - 1) + 1);
        isKnown = isKnown && dimension > 0;
        if (isKnown) dimensions += Format("[%d]", dimension);
    }
    return dimensions;
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Returns true for "E" followed by a number.
bool IsEnumeration(std::string_view code) {
    return code.size() > 1 && code[0] == 'E' && std::all_of(code.begin() + 1, code.end(), IsDigit);
}

} // namespace

int CParamInfo::ElementSize() const {
    std::int64_t count = 1;
    for (const std::string &dimension : SplitText(m_Dimensions, "[]"))
        count = std::min<std::int64_t>(count * ReadLeadingNumber(dimension), std::numeric_limits<int>::max());
    return static_cast<int>(m_Size / count);
}

// A type code begins with "`" and ends with the base type. For example, "`DC[4]uc" is a constant array of
// four bytes. These parts may be in between: qualifiers, a letter for the memory (before or after them),
// dimensions, and a "*" for each pointer.
//
// A "*" may be followed by "." and the memories that the pointer can reach (numbers, or one lower-case
// letter), and by the qualifiers of the data that it points to: "`*.4DCuc". This function ignores both,
// because the value of the pointer shows which memory it points to.
void CHiTech2Zent::ResolveType(CParamInfo &info) const {
    std::string_view text = info.m_TypeCode;
    text.remove_prefix(std::min<std::size_t>(1, text.size()));
    auto skip = [&](std::string_view prefix) {
        // If the rest is the name of a structure, such as "Point", its first letter is not a prefix.
        if (!text.starts_with(prefix) || FindStruct(std::string(text))) return false;
        // "VE12" is "V" and the enumeration "E12", not "VE" and "12".
        if (text.size() > prefix.size() && IsDigit(text[prefix.size()])) return false;
        text.remove_prefix(prefix.size());
        return true;
    };
    auto skipQualifiers = [&] { // returns true for constants
        const bool isConst = skip("D") && (skip("VE") || skip("V"), skip("C"));
        skip("VE") || skip("V");
        return isConst;
    };
    auto skipMemory = [&] { skip("P") || skip("X") || skip("Y") || skip("Z"); };
    skipMemory();
    info.m_IsConst = skipQualifiers();
    skipMemory();
    info.m_Dimensions = TakeDimensions(text);
    info.m_IsConst |= skipQualifiers();
    // Returns true for "cuc", which is the letter "c" and the type "uc", but not for "uc" itself.
    auto beginsWithMemoryLetter = [&](std::string_view rest) {
        const auto isType = [&](const TTypeName &type) { return type.Code == rest; };
        return rest.size() > 1 && rest[0] >= 'a' && rest[0] <= 'z' && NameWhere(isType).empty() &&
               !FindStruct(std::string(rest));
    };
    // A pointer of one byte to the program memory ("c") contains no address, but a position in the compiler's
    // list of constants. Therefore, it is shown as a number.
    if (text.starts_with("*.c") && beginsWithMemoryLetter(text.substr(2)) && info.ElementSize() == 1)
        text = "uc";
    info.m_PtrDepth = static_cast<int>(std::count(text.begin(), text.end(), '*'));
    while (text.starts_with('*')) {
        text.remove_prefix(1);
        if (text.starts_with('.')) {
            const std::size_t end = std::min(text.find_first_not_of("0123456789", 1), text.size());
            text.remove_prefix(end == 1 && beginsWithMemoryLetter(text.substr(1)) ? 2 : end);
        }
        skipQualifiers();
    }
    std::string code(text);
    std::erase(code, '*');

    std::string_view name = NameWhere([&](const TTypeName &type) { return type.Code == code; });
    info.m_IsStruct = name.empty() && FindStruct(code);
    if (info.m_IsStruct) name = code;
    if (name.empty() && IsEnumeration(code)) name = info.ElementSize() > 1 ? "UINT" : "BYTE";
    if (name.empty()) name = NameWhere([&](const TTypeName &type) { return Contains(code, type.Code); });
    info.m_Type = (info.m_IsConst ? "const " : "") + std::string(name);
}
