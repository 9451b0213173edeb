#include "sample/toolchain/c/Operators.h"

#include <algorithm>
#include <iterator>

namespace fenncc {

namespace {

struct TLevel {
    std::string_view op;
    int level;
};
constexpr TLevel Levels[] = {{"||", 1}, {"&&", 2}, {"|", 3}, {"^", 4},  {"&", 5},  {"==", 6},
                             {"!=", 6}, {"<", 7},  {">", 7}, {"<=", 7}, {">=", 7}, {"<<", 8},
                             {">>", 8}, {"+", 9},  {"-", 9}, {"*", 10}, {"/", 10}, {"%", 10}};

} // namespace

int Precedence(std::string_view op) {
    const auto found = std::find_if(std::begin(Levels), std::end(Levels),
                                    [&](const TLevel &level) { return level.op == op; });
    return found == std::end(Levels) ? 0 : found->level;
}

bool Calculate(std::string_view op, std::int64_t a, std::int64_t b, std::int64_t &result) {
    if ((op == "/" || op == "%") && b == 0) return false;
    const auto shift = static_cast<unsigned>(b) & 31;
    const auto product = static_cast<std::uint64_t>(a) * static_cast<std::uint64_t>(b);
    result = op == "+"    ? a + b
             : op == "-"  ? a - b
             : op == "*"  ? static_cast<std::int64_t>(product)
             : op == "/"  ? a / b
             : op == "%"  ? a % b
             : op == "&"  ? a & b
             : op == "|"  ? a | b
             : op == "^"  ? a ^ b
             : op == "<<" ? static_cast<std::int64_t>(static_cast<std::uint64_t>(a) << shift)
             : op == ">>" ? a >> shift
             : op == "==" ? a == b
             : op == "!=" ? a != b
             : op == "<"  ? a < b
             : op == ">"  ? a > b
             : op == "<=" ? a <= b
             : op == ">=" ? a >= b
             : op == "&&" ? a && b
                          : a || b;
    return true;
}

} // namespace fenncc
