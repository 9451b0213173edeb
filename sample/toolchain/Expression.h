#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "sample/toolchain/ObjectFile.h"

// An error in a source line.
struct TSourceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Returns the value of an expression. It may contain numbers, names, "$" (the current address), "+", "-" and
// parentheses, and "low(address)" or "high(address)" for one byte of an address. "lookUp" returns the values
// of names and of "$". Throws TSourceError if the expression is invalid.
using TLookUp = std::function<TValue(const std::string &name)>;
TValue Evaluate(std::string_view text, const TLookUp &lookUp);
