#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "sample/toolchain/c/Messages.h"
#include "sample/toolchain/c/Operators.h"

namespace fenncc {

inline constexpr char NoFractions[] = "numbers with a fraction are not known here";

struct TToken {
    enum TKind { End, Name, Number, Text, Mark };
    TKind kind = End;
    // As in the source. For a "string" or 'c': the text without quotes, with escapes replaced.
    std::string text;
    std::int64_t number = 0; // value of a number or character
    TPosition position;
    bool isFirst = false;  // first token on its line
    bool isSpaced = false; // follows a blank, comment or new line
    bool isFinal = false;  // not replaced, although there is a macro with this name
    std::string suffix;    // of a number, in lower case: "ul"

    std::string error; // the error in this token; "" if it is valid
    std::string macro; // name of the macro that contains it, if any

    bool Is(std::string_view mark) const { return (kind == Mark || kind == Name) && text == mark; }
    // Returns the text for messages. It includes the name of the macro that contains the token, because the
    // user does not see the token in the line that uses the macro.
    std::string Quoted() const {
        for (const std::string_view blank :
             {"\u00A0", "\u3000", "\xA1\xA1"}) // the last is a blank in Chinese code pages
            if (text == blank) return "a blank that is no plain one";
        return "\"" + text + "\"" + (macro.empty() ? "" : " of the macro \"" + macro + "\"");
    }
    int Precedence() const { return kind == Mark ? fenncc::Precedence(text) : 0; }
};

// Splits a source into tokens, without blanks and comments. "file" is its index in TMessages::files.
std::vector<TToken> Scan(std::string_view text, int file);

} // namespace fenncc
