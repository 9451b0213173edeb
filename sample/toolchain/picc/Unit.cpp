#include "sample/toolchain/picc/Unit.h"

#include <charconv>

#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

constexpr std::string_view UnitHeader = "P1 1", LibraryHeader = "LPP 1";

// Returns a text as hexadecimal digits. The files contain texts in this form, because programs that read a
// library would otherwise mistake a path or a "^" in the text for the name of a member.
std::string HexOf(std::string_view text) {
    std::string digits = "x";
    for (const char c : text)
        AppendHex(digits, static_cast<unsigned char>(c), 2);
    return digits;
}

std::optional<std::string> TextOf(std::string_view digits) {
    if (!digits.starts_with('x') || digits.size() % 2 == 0) return {};
    std::string text;
    for (std::size_t i = 1; i < digits.size(); i += 2) {
        const auto byte = ReadDigits(digits.substr(i, 2), 16);
        if (!byte) return {};
        text += static_cast<char>(*byte);
    }
    return text;
}

// Splits the content of a file into its items. Each item ends with a zero byte.
std::vector<std::string_view> ItemsOf(std::string_view text) {
    std::vector<std::string_view> items;
    for (std::size_t end; (end = text.find('\0')) != text.npos; text.remove_prefix(end + 1))
        items.push_back(text.substr(0, end));
    return items;
}

void AddItem(std::string &text, std::string_view item) { text.append(item).push_back('\0'); }

template <class Number> bool TakeNumber(std::string_view &item, Number &number) {
    const std::string_view word = TakeWord(item);
    return std::from_chars(word.data(), word.data() + word.size(), number).ptr == word.data() + word.size();
}

std::optional<TToken> ReadToken(std::string_view item, std::size_t files) {
    TToken token;
    int kind = 0;
    TPosition &position = token.position;
    const bool areNumbers = TakeNumber(item, kind) && TakeNumber(item, position.file) &&
                            TakeNumber(item, position.line) && TakeNumber(item, position.column) &&
                            TakeNumber(item, token.number);
    const auto text = TextOf(TakeWord(item));
    if (!areNumbers || !text || kind < TToken::End || kind > TToken::Mark || position.file < 0 ||
        position.file >= static_cast<int>(files))
        return {};
    token.kind = static_cast<TToken::TKind>(kind);
    token.text = *text;
    token.suffix = TakeWord(item);
    return token;
}

} // namespace

std::string WriteUnit(const TUnit &unit) {
    std::string text;
    AddItem(text, UnitHeader);
    for (const std::string &file : unit.files)
        AddItem(text, "file " + HexOf(file));
    for (const TToken &token : unit.tokens)
        AddItem(text, Format("%d %d %d %d %lld ", token.kind, token.position.file, token.position.line,
                             token.position.column, static_cast<long long>(token.number)) +
                          HexOf(token.text) + " " + token.suffix);
    return text;
}

std::optional<TUnit> ReadUnit(std::string_view text) {
    const auto items = ItemsOf(text);
    if (items.empty() || items[0] != UnitHeader) return {};
    TUnit unit;
    for (std::size_t i = 1; i < items.size(); ++i) {
        if (items[i].starts_with("file ")) {
            unit.files.push_back(TextOf(items[i].substr(5)).value_or(""));
        } else if (const auto token = ReadToken(items[i], unit.files.size())) {
            unit.tokens.push_back(*token);
        } else {
            return {};
        }
    }
    if (unit.tokens.empty() || unit.tokens.back().kind != TToken::End) return {};
    return unit;
}

std::string WriteUnitLibrary(const std::vector<::TMember> &members) {
    std::string text;
    AddItem(text, LibraryHeader);
    for (const ::TMember &member : members) {
        AddItem(text, "^" + member.name);
        text += member.content;
    }
    return text;
}

std::optional<std::vector<::TMember>> ReadUnitLibrary(std::string_view text) {
    const auto items = ItemsOf(text);
    if (items.empty() || items[0] != LibraryHeader) return {};
    std::vector<::TMember> members;
    for (std::size_t i = 1; i < items.size(); ++i) {
        if (items[i].starts_with('^'))
            members.push_back({std::string(items[i].substr(1)), {}});
        else if (members.empty())
            return {};
        else
            AddItem(members.back().content, items[i]);
    }
    return members;
}

const TLibraryFormat LibrKind = {"r", "d", "m", WriteUnitLibrary, ReadUnitLibrary, [](std::string_view file) {
                                     return ReadUnit(file).has_value();
                                 }};

} // namespace fenncc
