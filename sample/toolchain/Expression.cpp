#include "sample/toolchain/Expression.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

namespace {

bool IsNameCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '.' || c == '?' || c == '@';
}

TValue Add(TValue a, const TValue &b) {
    if (!a.IsNumber() && !b.IsNumber()) throw TSourceError("cannot add two addresses");
    const std::int64_t sum = a.number + b.number;
    if (a.IsNumber()) a = b;
    a.number = sum;
    return a;
}

TValue Subtract(TValue a, const TValue &b) {
    const bool sameStart =
        a.segment == b.segment && a.label == b.label && a.part == b.part && a.offset == b.offset;
    if (!b.IsNumber() && !sameStart)
        throw TSourceError("addresses can only be subtracted within the same section");
    if (sameStart) return {a.number - b.number};
    a.number -= b.number;
    return a;
}

TValue ByteOf(TValue address, TValue::TPart part) {
    if (address.part != TValue::Whole) throw TSourceError("\"low\" and \"high\" cannot be nested");
    address.part = part;
    address.offset = address.number;
    address.number = 0;
    return address.IsNumber() ? TValue{address.ResolvedAt(0)} : address;
}

class TParser {
public:
    TParser(std::string_view text, const TLookUp &lookUp) : m_Rest(text), m_LookUp(lookUp) {}

    TValue Whole() {
        const TValue value = Sum();
        if (Next()) throw TSourceError("unexpected \"" + std::string(m_Rest) + "\"");
        if (std::abs(value.number) > 0x7FFFFFFF) throw TSourceError("number is too large");
        return value;
    }

private:
    static constexpr int DeepestNesting = 64;

    char Next() {
        m_Rest = Trimmed(m_Rest);
        return m_Rest.empty() ? '\0' : m_Rest.front();
    }

    TValue Sum() {
        TValue value = Term();
        while (Next() == '+' || Next() == '-') {
            const bool add = Next() == '+';
            m_Rest.remove_prefix(1);
            value = add ? Add(value, Term()) : Subtract(value, Term());
        }
        return value;
    }

    TValue Term() {
        if (++m_Nesting > DeepestNesting) throw TSourceError("nesting is too deep");
        TValue value;
        if (Next() == '(') {
            m_Rest.remove_prefix(1);
            value = Sum();
            if (Next() != ')') throw TSourceError("expected \")\"");
            m_Rest.remove_prefix(1);
        } else if (Next() == '-') {
            m_Rest.remove_prefix(1);
            value = Subtract({}, Term());
        } else {
            value = Atom();
        }
        --m_Nesting;
        return value;
    }

    TValue Atom() {
        Next();
        const bool dollar = m_Rest.starts_with('$');
        const auto end = std::find_if_not(m_Rest.begin() + dollar, m_Rest.end(), IsNameCharacter);
        const std::string word(m_Rest.begin(), end);
        m_Rest.remove_prefix(word.size());
        if (word.empty())
            throw TSourceError(m_Rest.empty() ? "expected expression"
                                              : "unexpected \"" + std::string(m_Rest) + "\"");
        const bool isLow = SameText(word, "low");
        if ((isLow || SameText(word, "high")) && Next() == '(')
            return ByteOf(Term(), isLow ? TValue::LowByte : TValue::HighByte);
        if (dollar && word.size() > 1) return Number(word.substr(1), 16, word);
        if (!std::isdigit(static_cast<unsigned char>(word[0]))) return m_LookUp(word);
        if (word.starts_with("0x") || word.starts_with("0X")) return Number(word.substr(2), 16, word);
        if (word.back() == 'h' || word.back() == 'H')
            return Number(word.substr(0, word.size() - 1), 16, word);
        return Number(word, 10, word);
    }

    static TValue Number(const std::string &digits, int base, const std::string &word) {
        const auto number = ReadDigits(digits, base);
        if (!number || *number > 0x7FFFFFFF) throw TSourceError("invalid number \"" + word + "\"");
        return {*number};
    }

    std::string_view m_Rest;
    const TLookUp &m_LookUp;
    int m_Nesting = 0;
};

} // namespace

TValue Evaluate(std::string_view text, const TLookUp &lookUp) { return TParser(text, lookUp).Whole(); }
