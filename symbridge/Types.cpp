#include "symbridge/HiTech2Zent.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <algorithm>

namespace {

struct TTypeName {
    std::string_view Code, Name;
};

// Each two-letter code stands before the one-letter code that it contains.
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

// "[4][2]" at the start of the text is taken off it. A dimension without a number ends them.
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

} // namespace

// A type code is a mark, a memory letter, qualifiers, dimensions and "*", each optional but the first, and
// the base type: "`DC[4]uc" is a constant array of four bytes.
void CHiTech2Zent::ResolveType(CParamInfo &info) const {
    std::string_view text = info.m_TypeCode;
    text.remove_prefix(std::min<std::size_t>(1, text.size()));
    auto skip = [&](std::string_view prefix) {
        if (!text.starts_with(prefix) || FindStruct(std::string(text))) return false; // "Point" has no "P"
        text.remove_prefix(prefix.size());
        return true;
    };
    skip("P") || skip("X") || skip("Y") || skip("Z");
    info.m_IsConst = false;
    if (skip("D")) {
        skip("VE");
        info.m_IsConst = skip("C");
    }
    skip("VE");
    info.m_Dimensions = TakeDimensions(text);
    info.m_PtrDepth = static_cast<int>(std::count(text.begin(), text.end(), '*'));

    std::string code(text);
    std::erase(code, '*');
    if (code.starts_with("VE") && !FindStruct(code)) code.erase(0, 2);

    std::string_view name = NameWhere([&](const TTypeName &type) { return type.Code == code; });
    info.m_IsStruct = name.empty() && FindStruct(code);
    if (info.m_IsStruct) name = code;
    if (name.empty()) name = NameWhere([&](const TTypeName &type) { return Contains(code, type.Code); });
    info.m_Type = (info.m_IsConst ? "const " : "") + std::string(name);
}
