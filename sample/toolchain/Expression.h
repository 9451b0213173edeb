#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "sample/toolchain/ObjectFile.h"

// What is wrong with a source line.
struct TSourceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Numbers, names and "$" (the current address) with +, - and parentheses; "low(address)" and "high(address)"
// give one byte of it. Throws TSourceError.
using TLookUp = std::function<TValue(const std::string &name)>;
TValue Evaluate(std::string_view text, const TLookUp &lookUp);
