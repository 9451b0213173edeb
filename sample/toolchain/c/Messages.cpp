#include "sample/toolchain/c/Messages.h"

namespace fenncc {

void TMessages::Add(const std::string &format, TPosition position, int number, const std::string &message) {
    for (std::size_t i = 0; i < format.size(); ++i) {
        const char field = format[i] == '%' && i + 1 < format.size() ? format[++i] : '\0';
        switch (field) {
        case 'f':
            text += files[static_cast<std::size_t>(position.file)];
            break;
        case 'l':
            text += std::to_string(position.line);
            break;
        case 'c':
            text += std::to_string(position.column);
            break;
        case 'n':
            text += std::to_string(number);
            break;
        case 's':
            text += message;
            break;
        default:
            text += format[i];
        }
    }
    text += "\n";
}

} // namespace fenncc
