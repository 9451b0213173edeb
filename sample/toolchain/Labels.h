#pragma once

#include <string>
#include <string_view>

// How the assembler knows a C name: it ignores letter case and has names of its own. So "_" stands before
// every name, and behind one with capitals "?" and a hexadecimal number, whose bits tell where they stand.
std::string LabelOf(const std::string &name);

// The C name in a label, also in those of its parameters. Other labels stay as they are.
std::string NameOf(std::string_view label);
