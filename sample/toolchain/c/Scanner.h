#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/c/Messages.h"
#include "sample/toolchain/c/Operators.h"

namespace fenncc {

inline constexpr char NoFractions[] = "floating-point numbers are not supported";

struct TToken {
    enum TKind { End, Name, Number, Text, Mark };
    TKind kind = End;
    // The text in the source file. For a string or character, this is the text between the quotes, in which
    // escape sequences have been replaced.
    std::string text;
    std::int64_t number = 0; // value of a number or character
    TPosition position;
    bool isFirst = false;  // first token on its line
    bool isSpaced = false; // follows a blank, comment or line break
    bool isFinal = false;  // must not be replaced by the macro with this name
    std::string suffix;    // suffix of a number in lower case, such as "ul"

    std::string error; // the error in this token; "" if it is valid
    std::string macro; // name of the macro that contains the token, if any

    bool Is(std::string_view mark) const { return (kind == Mark || kind == Name) && text == mark; }
    // Returns the token as messages show it. If the token comes from a macro, the name of the macro is added,
    // because the source line with the error only contains this name.
    std::string Quoted() const {
        if (kind == End) return text;
        // The last of these blanks is used in Chinese code pages.
        for (const std::string_view blank : {"\u00A0", "\u3000", "\xA1\xA1"})
            if (text == blank) return "a non-ASCII space";
        return "\"" + text + "\"" + (macro.empty() ? "" : " in macro \"" + macro + "\"");
    }
    int Precedence() const { return kind == Mark ? fenncc::Precedence(text) : 0; }
};

// Splits a source file into tokens, without blanks and comments. "file" is its index in TMessages::files.
std::vector<TToken> Scan(std::string_view text, int file);

} // namespace fenncc
