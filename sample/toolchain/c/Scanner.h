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
    std::string text;        // as written; of a "string" and a 'c' without the quotes, with escapes resolved
    std::int64_t number = 0; // of a number or character
    TPosition position;
    bool isFirst = false;  // on its line
    bool isSpaced = false; // a blank stands before it
    bool isFinal = false;  // stands for itself, though a macro has its name
    std::string suffix;    // of a number, in small letters: "ul"

    std::string fault; // "" when it can be used
    std::string macro; // in whose text it stands

    bool Is(std::string_view mark) const { return (kind == Mark || kind == Name) && text == mark; }
    // For messages: nobody finds a macro's text in the line that uses it.
    std::string Quoted() const {
        for (const std::string_view blank :
             {"\u00A0", "\u3000", "\xA1\xA1"}) // the last one of Chinese code pages
            if (text == blank) return "a blank that is no plain one";
        return "\"" + text + "\"" + (macro.empty() ? "" : " of the macro \"" + macro + "\"");
    }
    int Precedence() const { return kind == Mark ? fenncc::Precedence(text) : 0; }
};

// The words and marks of a text, without blanks and comments.
std::vector<TToken> Scan(std::string_view text, int file);

} // namespace fenncc
