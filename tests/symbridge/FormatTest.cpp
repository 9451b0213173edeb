#include "tests/symbridge/Conversion.h"
#include "tools/common/Numbers.h"

#include <cctype>
#include <random>

namespace {

using TFields = CAutoBuffer<std::string>;

bool IsNumber(const std::string &text, int base, std::size_t digits = 1) {
    return text.size() >= digits && ReadDigits(text, base);
}

// Returns true for a hexadecimal address such as "2A", and for a decimal one such as "@42:FPLANE" or
// "@42.7:FPLANE".
bool IsAddress(std::string text) {
    if (!text.starts_with('@')) return IsNumber(text, 16);
    if (text.ends_with(":FPLANE")) text.resize(text.size() - 7);
    const auto dot = text.find('.');
    return IsNumber(text.substr(1, dot - 1), 10) && (dot == text.npos || IsNumber(text.substr(dot + 1), 10));
}

// Returns true for the offset of a structure member, such as "2A", or "2A:0~3" for a bit-field.
bool IsOffset(const std::string &text) {
    const auto colon = text.find(':'), tilde = text.find('~');
    if (colon == text.npos) return IsNumber(text, 16);
    return IsNumber(text.substr(0, colon), 16) && IsNumber(text.substr(colon + 1, tilde - colon - 1), 10) &&
           IsNumber(text.substr(tilde + 1), 10);
}

bool IsVariable(const std::string &line, bool isMember) {
    const TFields fields = SplitText(line, " \t");
    const bool isComposite = line.ends_with('{');
    // The words of the type are between the name and the other fields.
    const std::size_t others = isComposite ? 5 : 3, words = fields.GetCount() - others;
    if (line.size() > 511 || fields.GetCount() <= others || words > 3) return false;
    for (std::size_t i = 1; i <= words; ++i)
        if (!std::isalpha(fields.GetAt(i)[0]) || fields.GetAt(i).size() > (words == 1 ? 31 : 19))
            return false;
    const std::string address = fields.GetAt(words + 2);
    return fields.GetAt(0).size() <= 127 && IsNumber(fields.GetAt(words + 1), 10) &&
           (isMember ? IsOffset(address) : IsAddress(address));
}

bool IsFunction(const std::string &line) {
    const TFields fields = SplitText(line, " ");
    return fields.GetCount() == 4 && fields.GetAt(0).size() > 1 && IsNumber(fields.GetAt(1), 16) &&
           IsNumber(fields.GetAt(2), 16) && fields.GetAt(3) == "{";
}

// Returns the first malformed line of a variable table, or "" if there is none.
std::string BrokenCfnLine(const std::string &table) {
    int level = 0;
    bool inFunction = false;
    for (const std::string_view view : LinesOf(table)) {
        const std::string line(view);
        if (Trimmed(line) == "}") {
            if (level == 0 && !inFunction) return line;
            if (level > 0)
                --level;
            else
                inFunction = false;
        } else if (level == 0 && line.starts_with('*')) {
            if (inFunction || !(line.starts_with("*GLOBAL_FILE:") || line.starts_with("*AUTO_FILE:")))
                return line;
        } else if (level == 0 && line.starts_with('@')) {
            if (inFunction || !IsFunction(line)) return line;
            inFunction = true;
        } else {
            if (!IsVariable(line, level > 0)) return line;
            if (line.ends_with('{') && ++level > 9) return line;
        }
    }
    return level > 0 || inFunction ? "an open block at the end" : "";
}

bool IsBlockHeader(const TFields &fields) {
    return fields.GetCount() == 4 && fields.GetAt(1) == "FILE" && fields.GetAt(3) == "{";
}

// Returns the first malformed line of a source correlation, or "" if there is none.
std::string BrokenScdLine(const std::string &correlation) {
    const auto lines = LinesOf(correlation);
    std::uint32_t files = 0, lastLine = 1;
    bool isOpen = false;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const TFields fields = SplitText(lines[i], " ");
        auto hex = [&](std::size_t field) { return ReadDigits(fields.GetAt(field), 16).value_or(0); };
        if (i == 0 && fields.GetAt(0) == "main" && IsNumber(fields.GetAt(1), 16, 4)) continue;
        if (!isOpen && IsBlockHeader(fields)) {
            isOpen = true;
            lastLine = 1;
            files = ReadDigits(fields.GetAt(2), 10).value_or(0);
            for (std::uint32_t file = 0; file < files; ++file)
                if (++i >= lines.size() || lines[i].empty()) return "a missing path";
        } else if (isOpen && lines[i] == "}") {
            isOpen = false;
        } else {
            if (!isOpen || fields.GetCount() != 4 || fields.GetAt(1).size() != 8)
                return std::string(lines[i]);
            if (ReadDigits(fields.GetAt(0), 10).value_or(files) >= files) return std::string(lines[i]);
            if (!IsNumber(fields.GetAt(2), 16, 4) || !IsNumber(fields.GetAt(3), 16, 4))
                return std::string(lines[i]);
            if (hex(1) < lastLine || hex(2) > hex(3)) return std::string(lines[i]);
            lastLine = hex(1);
        }
    }
    return isOpen ? "an open block at the end" : "";
}

void ExpectValidFiles(Conversion &program) {
    program.Run();
    if (program.Cfn == "none") {
        EXPECT_FALSE(program.Errors.empty());
        return;
    }
    EXPECT_EQ(BrokenCfnLine(program.Cfn), "");
    EXPECT_EQ(BrokenScdLine(program.Scd), "");
}

// Damages a text: cuts off its end, or replaces, deletes, repeats or inserts random parts.
void Damage(std::string &text, std::mt19937 &random) {
    if (text.empty()) return;
    auto below = [&](std::size_t limit) { return random() % limit; };
    if (below(4) == 0) return text.resize(below(text.size()));
    const std::string alphabet = "[]{}\"@*:;~_ \n\t\r`-0123456789abcdefDVECPs\x01\xFF";
    for (std::size_t changes = 1 + below(8); changes > 0 && !text.empty(); --changes) {
        const std::size_t at = below(text.size()), length = 1 + below(12);
        switch (below(4)) {
        case 0:
            text[at] = alphabet[below(alphabet.size())];
            break;
        case 1:
            text.erase(at, length);
            break;
        case 2:
            text.insert(at, text.substr(below(text.size()), length * 8));
            break;
        default:
            text.insert(at, std::string(length * 3, alphabet[below(alphabet.size())]));
            break;
        }
    }
}

} // namespace

TEST(SymbridgeFormat, DamagedInputNeverCreatesInvalidFiles) {
    Conversion undamaged = SampleProgram();
    ExpectValidFiles(undamaged);
    ASSERT_NE(undamaged.Cfn, "none");

    std::mt19937 random(11);
    std::string Conversion::*const inputs[] = {&Conversion::Sdb, &Conversion::Sym, &Conversion::Lst,
                                               &Conversion::Startup, &Conversion::Sources};
    for (int round = 0; round < 2000 && !testing::Test::HasFailure(); ++round) {
        Conversion program = SampleProgram();
        std::string &input = program.*inputs[round % std::size(inputs)];
        Damage(input, random);
        ExpectValidFiles(program);
        if (testing::Test::HasFailure()) std::cerr << "round " << round << ":\n" << input << "\n";
    }
}
