#pragma once

#include <string>
#include <string_view>

// Returns the assembler label of a C name: "_" and the name. The assembler ignores letter case, so names with
// capitals also get "?" and a hexadecimal number in which bit i is set if character i is a capital:
// "_ISR_SaveData?117".
std::string LabelOf(const std::string &name);

// Returns the C name from a label. For a parameter's label ("_add@1"), this is the name of the function.
// Labels that do not begin with "_" are returned unchanged.
std::string NameOf(std::string_view label);
