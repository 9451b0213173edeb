#pragma once

#include <cstdint>
#include <string_view>

namespace fenncc {

// Returns the precedence of a binary operator, from 1 for "||" to 10 for "*"; 0 for everything else.
int Precedence(std::string_view op);
inline bool IsLogic(std::string_view op) { return op == "&&" || op == "||"; }
inline bool IsComparison(std::string_view op) { return Precedence(op) == 6 || Precedence(op) == 7; }
inline bool IsShift(std::string_view op) { return op == "<<" || op == ">>"; }

// Calculates "a op b". Returns false for a division by 0.
bool Calculate(std::string_view op, std::int64_t a, std::int64_t b, std::int64_t &result);

} // namespace fenncc
