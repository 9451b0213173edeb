#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace fenncc {

// Where something stands in the source: a file of TMessages::files, and a line from 1 on.
struct TPosition {
    int file = 0;
    int line = 0;
    int column = 0; // from 1 on; 0 when nobody knows it
};

// What is wrong with a source. The compiler notes it and goes on behind the next statement.
struct TCompileError : std::runtime_error {
    TCompileError(TPosition position, const std::string &text, std::string culprit = "")
        : runtime_error(text), position(position), culprit(std::move(culprit)) {}
    TPosition position;
    std::string culprit; // the unknown name or the macro that is to blame, if any
};

struct TMessages {
    std::vector<std::string> files; // full paths: the source first, then what it includes
    std::string text;               // a line for each message
    int errors = 0, warnings = 0;

    // %f file, %l line, %c column, %n number of the message, %s what it says
    std::string errorFormat = "%f(%l): Error: %s", warningFormat = "%f(%l): Warning: %s";

    void Error(const TCompileError &error) { Add(errorFormat, error.position, ++errors, error.what()); }
    void Warn(TPosition position, const std::string &message) {
        Add(warningFormat, position, ++warnings, message);
    }

private:
    void Add(const std::string &format, TPosition position, int number, const std::string &message);
};

} // namespace fenncc
