#pragma once

#include <QStringView>

#include "tools/common/Numbers.h"

inline std::optional<std::int32_t> ReadNumber(QStringView text) {
    return ReadNumber(std::string_view(text.toUtf8()));
}
