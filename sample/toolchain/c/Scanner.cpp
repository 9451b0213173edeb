#include "sample/toolchain/c/Scanner.h"

#include <algorithm>
#include <cctype>

#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

const std::string_view Marks[] = {"...", "<<=", ">>=", "->", "++", "--", "<<", ">>", "<=", ">=", "==",
                                  "!=",  "&&",  "||",  "+=", "-=", "*=", "/=", "%=", "&=", "|=", "^="};

// Returns the number of bytes of the first character; 0 if it is not valid UTF-8.
std::size_t Utf8Size(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80) return 1;
    const std::string_view rest = text.substr(1, first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1);
    const bool isUtf8 =
        first >= 0xC2 && std::all_of(rest.begin(), rest.end(), [](char c) { return (c & 0xC0) == 0x80; });
    return isUtf8 ? 1 + rest.size() : 0;
}

// Returns the number of bytes of the first character. If it is not valid UTF-8, it is treated as a Chinese
// character of two bytes.
std::size_t CharacterSize(std::string_view text) {
    const std::size_t size = Utf8Size(text);
    return size ? size : 2;
}

// Returns true if the text seems to use a Chinese code page. In these code pages, the second byte of a
// character can be "\", which must not be treated as the start of an escape sequence. The text is treated as
// Chinese if two bytes above 0x7F are next to each other. In Western code pages, these bytes are accented
// letters, which are rarely next to each other.
bool IsInChineseCodePage(std::string_view text) {
    std::string_view other = text;
    while (!other.empty() && Utf8Size(other) > 0)
        other.remove_prefix(Utf8Size(other));
    bool hasNeighbours = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (static_cast<unsigned char>(text[i]) < 0x80) continue;
        const auto second = static_cast<unsigned char>(++i < text.size() ? text[i] : 0);
        if (second < 0x40) return false;
        hasNeighbours |= second >= 0x80;
    }
    return hasNeighbours && !other.empty();
}

bool IsWord(char c) { return c == '_' || std::isalnum(static_cast<unsigned char>(c)); }

class TScanner {
public:
    TScanner(std::string_view text, int file) : m_Rest(text), m_IsChinese(IsInChineseCodePage(text)) {
        m_Position = {file, 1, 1};
    }

    std::vector<TToken> Tokens() {
        std::vector<TToken> tokens;
        while (SkipBlanks(), !m_Rest.empty()) {
            const std::size_t count = tokens.size();
            m_IsPath = count > 1 && tokens[count - 1].Is("include") && tokens[count - 2].Is("#");
            TToken token = Next();
            token.isFirst = m_IsFirst;
            token.isSpaced = m_IsSpaced;
            m_IsFirst = m_IsSpaced = false;
            const bool isBehindPoint = !tokens.empty() && tokens.back().Is(".");
            if (!token.error.empty() && token.kind == TToken::Number && isBehindPoint)
                token.error = NoFractions; // such as the "08" in "0.08"
            tokens.push_back(token);
        }
        return tokens;
    }

private:
    void Drop(std::size_t count) {
        count = std::min(count, m_Rest.size());
        const std::string_view dropped = m_Rest.substr(0, count);
        const auto lineEnd = dropped.rfind('\n');
        m_Position.line += static_cast<int>(std::count(dropped.begin(), dropped.end(), '\n'));
        m_Position.column =
            static_cast<int>(lineEnd == dropped.npos ? m_Position.column + count : count - lineEnd);
        m_Rest.remove_prefix(count);
    }

    void SkipBlanks() {
        while (!m_Rest.empty()) {
            if (m_Rest[0] == '\n') {
                m_IsFirst = true;
                Drop(1);
            } else if (m_Rest.starts_with("\\\n")) {
                Drop(2); // the line continues
            } else if (m_Rest.starts_with("//")) {
                Drop(std::min(m_Rest.find('\n'), m_Rest.size()));
            } else if (m_Rest.starts_with("/*")) {
                const auto end = m_Rest.find("*/", 2);
                if (end == m_Rest.npos) throw TCompileError(m_Position, "unterminated comment");
                Drop(end + 2);
            } else if (static_cast<unsigned char>(m_Rest[0]) <= ' ') {
                Drop(1);
            } else {
                return;
            }
            m_IsSpaced = true;
        }
    }

    // Stores an error in the token instead of throwing it, because "#if 0" may exclude the token.
    TToken Next() {
        TToken token;
        token.position = m_Position;
        try {
            Read(token);
        } catch (const TCompileError &error) {
            token.error = error.what();
        }
        return token;
    }

    void Read(TToken &token) {
        if (m_Rest[0] == '"' || m_Rest[0] == '\'') {
            Quoted(token);
        } else if (IsWord(m_Rest[0])) {
            const auto end = std::find_if_not(m_Rest.begin(), m_Rest.end(), IsWord);
            token.text = std::string(m_Rest.begin(), end);
            token.kind = std::isdigit(static_cast<unsigned char>(m_Rest[0])) ? TToken::Number : TToken::Name;
            Drop(token.text.size());
            if (token.kind == TToken::Number) ReadNumber(token);
        } else {
            const auto mark = std::find_if(std::begin(Marks), std::end(Marks),
                                           [&](std::string_view text) { return m_Rest.starts_with(text); });
            token.kind = TToken::Mark;
            token.text = mark == std::end(Marks) ? m_Rest.substr(0, CharacterSize(m_Rest)) : *mark;
            Drop(token.text.size());
        }
    }

    static void ReadNumber(TToken &token) {
        std::string digits = Lowered(token.text);
        const auto base = digits.starts_with("0x")   ? 16
                          : digits.starts_with("0b") ? 2
                          : digits[0] == '0'         ? 8
                                                     : 10;
        if (base == 16 || base == 2) digits.erase(0, 2);
        const auto end = digits.find_last_not_of("ul") + 1;
        token.suffix = digits.substr(end);
        const auto number = ReadDigits(digits.substr(0, end), base);
        if (!number)
            throw TCompileError(token.position,
                                (base == 8 ? "invalid octal number \"" : "invalid number \"") + token.text +
                                    "\"");
        token.number = *number;
    }

    void Quoted(TToken &token) {
        const char quote = m_Rest[0];
        Drop(1);
        while (!m_Rest.empty() && m_Rest[0] != quote && m_Rest[0] != '\n') {
            const bool isDouble = m_IsChinese && static_cast<unsigned char>(m_Rest[0]) >= 0x80;
            if (isDouble || m_IsPath) {
                token.text += m_Rest.substr(0, isDouble ? 2 : 1);
                Drop(isDouble ? 2 : 1);
            } else if (m_Rest.starts_with("\\\n")) {
                Drop(2); // the text continues on the next line
            } else {
                token.text += Character();
            }
        }
        if (m_Rest.empty() || m_Rest[0] != quote)
            throw TCompileError(token.position, "expected closing quote");
        Drop(1);
        token.kind = quote == '"' ? TToken::Text : TToken::Number;
        if (quote == '"') return;
        if (token.text.size() != 1)
            throw TCompileError(token.position, "expected one character between single quotes");
        token.number = static_cast<signed char>(token.text[0]);
    }

    char Character() {
        char c = m_Rest[0];
        Drop(1);
        if (c != '\\' || m_Rest.empty()) return c;
        const std::size_t digits = m_Rest[0] == 'x'
                                       ? m_Rest.find_first_not_of("0123456789abcdefABCDEF", 1) - 1
                                       : std::min<std::size_t>(m_Rest.find_first_not_of("01234567"), 3);
        if (m_Rest[0] == 'x' || digits > 0) {
            const bool isHex = m_Rest[0] == 'x';
            const auto number = ReadDigits(m_Rest.substr(isHex, digits), isHex ? 16 : 8);
            if (!number || *number > 255) throw TCompileError(m_Position, "invalid escape sequence");
            Drop(digits + isHex);
            return static_cast<char>(*number);
        }
        const std::string_view letters = "ntrabfv", codes = "\n\t\r\a\b\f\v";
        const auto letter = letters.find(c = m_Rest[0]);
        Drop(1);
        return letter == letters.npos ? c : codes[letter];
    }

    std::string_view m_Rest;
    const bool m_IsChinese;
    TPosition m_Position;
    bool m_IsFirst = true, m_IsSpaced = false;
    bool m_IsPath = false; // true in the path of an "#include", where "\" is an ordinary character
};

} // namespace

std::vector<TToken> Scan(std::string_view text, int file) { return TScanner(text, file).Tokens(); }

} // namespace fenncc
