#include "platform/controls/SynCppSyn.h"

#include <algorithm>
#include <unordered_set>

// clang-format off
static const std::unordered_set<std::string_view> KeyWords = {
    "FPLANE", "RPLANE", "__asm", "__asm__", "__automated", "__cdecl", "__classid", "__closure",
    "__declspec", "__dispid", "__except", "__export", "__fastcall", "__finally", "__import", "__int16",
    "__int32", "__int64", "__int8", "__pascal", "__property", "__published", "__rtti", "__stdcall",
    "__thread", "__try", "_asm", "_cdecl", "_export", "_fastcall", "_import", "_pascal", "_stdcall", "asm",
    "auto", "bank1", "bit", "bool", "break", "case", "catch", "cdecl", "char", "class", "const",
    "const_cast", "continue", "default", "delete", "do", "double", "dynamic_cast", "else", "enum",
    "explicit", "extern", "false", "float", "for", "friend", "goto", "if", "inline", "int", "interface",
    "interrupt", "long", "mutable", "namespace", "new", "operator", "pascal", "private", "protected",
    "public", "register", "reinterpret_cast", "return", "rplane", "short", "signed", "sizeof", "static",
    "static_cast", "struct", "switch", "template", "this", "throw", "true", "try", "typedef", "typeid",
    "typename", "union", "unsigned", "using", "virtual", "void", "volatile", "wchar_t", "while",
};
// clang-format on

// The states that StyleLine() returns. They show what continues on the next line, such as a comment.
enum TRange { rsNone, rsComment, rsDirectiveComment, rsString, rsDirective };

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
static bool IsOctal(char c) { return c >= '0' && c <= '7'; }
static bool IsHex(char c) { return IsDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }
static bool IsWord(char c) {
    return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}
static bool IsSpace(char c) { return uchar(c) <= ' '; }
static bool IsSuffix(char c) { return std::string_view("uUlLfF").find(c) != std::string_view::npos; }
static bool IsSymbol(char c) {
    return std::string_view("!%&()*+,-./:;<=>?[]^{|}~").find(c) != std::string_view::npos;
}

// Counts the characters from position "from" up to the first one for which "is" returns false.
static size_t CountWhile(std::string_view text, size_t from, bool (*is)(char)) {
    return std::find_if_not(text.begin() + std::min(from, text.size()), text.end(), is) - text.begin() - from;
}

// Returns the position after the closing quote, or the end of the line if there is none. "from" is the
// position after the opening quote.
static size_t EndOfQuoted(std::string_view text, size_t from, char quote) {
    for (size_t at = from; at < text.size(); ++at) {
        if (text[at] == quote) return at + 1;
        if (text[at] == '\\' && at + 1 < text.size() && (text[at + 1] == quote || text[at + 1] == '\\')) ++at;
    }
    return text.size();
}

// Returns the length of a number, including letters that follow it directly, so that an invalid number is
// highlighted as a whole.
static size_t LengthOfNumber(std::string_view text) {
    bool hex = text.size() > 1 && (text[1] == 'x' || text[1] == 'X');
    size_t length = 1;
    auto continues = [&](char c) {
        bool sign = (c == '+' || c == '-') && !hex && (text[length - 1] == 'e' || text[length - 1] == 'E');
        return IsWord(c) || c == '.' || sign;
    };
    while (length < text.size() && continues(text[length]))
        ++length;
    return length;
}

// Finds out whether a number is decimal, octal, hexadecimal, floating-point or invalid.
static const TSynHighlighterAttributes &KindOfNumber(const TSynCppSyn &syn, std::string_view number) {
    size_t at = 0;
    auto skip = [&](bool (*is)(char)) {
        size_t count = CountWhile(number, at, is);
        at += count;
        return count > 0;
    };
    auto next = [&](char c) { return at < number.size() && (number[at] | 0x20) == c; };

    const TSynHighlighterAttributes *kind = &syn.NumberAttri;
    bool valid = true;
    if (number.size() > 1 && number[0] == '0' && (number[1] | 0x20) == 'x') {
        at = 2;
        kind = &syn.HexAttri;
        valid = skip(IsHex);
    } else {
        skip(IsDigit);
        if (at > 1 && number[0] == '0') {
            kind = &syn.OctalAttri;
            valid = CountWhile(number, 0, IsOctal) >= at;
        }
        if (next('.')) {
            ++at;
            skip(IsDigit);
            kind = &syn.FloatAttri;
            valid = true;
        }
        if (next('e')) {
            ++at;
            if (at < number.size() && !IsWord(number[at])) ++at;
            kind = &syn.FloatAttri;
            valid = skip(IsDigit);
        }
    }
    skip(IsSuffix);
    return valid && at == number.size() ? *kind : syn.InvalidAttri;
}

int TSynCppSyn::StyleLine(std::string_view line, int state, char *styles) const {
    size_t at = 0;
    auto setKind = [&](const TSynHighlighterAttributes &kind, size_t end) {
        end = std::min(end, line.size());
        std::fill(styles + at, styles + end, kind.Number());
        at = end;
    };
    bool isStart = true; // true while only blanks have been found on this line
    for (; at < line.size(); isStart = isStart && IsSpace(line[at - 1])) {
        std::string_view rest = line.substr(at);
        char c = rest[0];
        if (state == rsComment || state == rsDirectiveComment) {
            size_t close = line.find("*/", at);
            setKind(CommentAttri, close == line.npos ? close : close + 2);
            if (close != line.npos) state = state == rsComment ? rsNone : rsDirective;
        } else if (state == rsString || (c == '"' && state == rsNone)) {
            setKind(StringAttri, EndOfQuoted(line, at + (state != rsString), '"'));
            state = at == line.size() && line.ends_with('\\') ? rsString : rsNone;
        } else if (rest.starts_with("//")) {
            setKind(CommentAttri, line.size());
            return rsNone;
        } else if (rest.starts_with("/*")) {
            setKind(CommentAttri, at + 2);
            state = state == rsDirective ? rsDirectiveComment : rsComment;
        } else if (state == rsDirective || (c == '#' && isStart)) {
            size_t comment = std::min(line.find("//", at), line.find("/*", at));
            setKind(DirecAttri, comment);
            state = rsDirective;
        } else if (IsSpace(c)) {
            setKind(SpaceAttri, at + CountWhile(line, at, IsSpace));
        } else if (c == '\'') {
            setKind(CharAttri, EndOfQuoted(line, at + 1, c));
        } else if (IsDigit(c) || (c == '.' && rest.size() > 1 && IsDigit(rest[1]))) {
            std::string_view number = rest.substr(0, LengthOfNumber(rest));
            setKind(KindOfNumber(*this, number), at + number.size());
        } else if (IsWord(c)) {
            std::string_view word = rest.substr(0, CountWhile(rest, 0, IsWord));
            setKind(KeyWords.contains(word) ? KeyAttri : IdentifierAttri, at + word.size());
        } else {
            setKind(IsSymbol(c) ? SymbolAttri : InvalidAttri, at + 1);
        }
    }
    bool continues = state == rsComment || state == rsDirectiveComment || line.ends_with('\\');
    return continues ? state : rsNone;
}
