#include "sample/toolchain/Labels.h"

#include <cctype>
#include <cstdint>

#include "tools/common/Text.h"

std::string LabelOf(const std::string &name) {
    std::uint64_t capitals = 0;
    for (std::size_t i = 0; i < name.size(); ++i)
        if (std::isupper(static_cast<unsigned char>(name[i]))) capitals ^= std::uint64_t(1) << i % 64;
    return "_" + name + (capitals ? Format("?%llX", static_cast<unsigned long long>(capitals)) : "");
}

std::string NameOf(std::string_view label) {
    return std::string(label.starts_with('_') ? label.substr(1, label.find_first_of("?@") - 1) : label);
}
