#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace fenncc {

// A position in a source file. "file" is an index in TMessages::files, lines start at 1.
struct TPosition {
    int file = 0;
    int line = 0;
    int column = 0; // starts at 1; 0: unknown
};

// An error in a C source file. The parser reports it and continues after the statement that contains it.
struct TCompileError : std::runtime_error {
    TCompileError(TPosition position, const std::string &text, std::string culprit = "")
        : runtime_error(text), position(position), culprit(std::move(culprit)) {}
    TPosition position;
    std::string culprit; // the unknown name or the macro that causes the error, if any
};

struct TMessages {
    std::vector<std::string> files; // paths: the source file first, then the files that it includes
    std::string text;               // one line for each message
    int errors = 0, warnings = 0;

    // %f: file, %l: line, %c: column, %n: number of the message, %s: text of the message
    std::string errorFormat = "%f(%l): Error: %s", warningFormat = "%f(%l): Warning: %s";

    void Error(const TCompileError &error) { Add(errorFormat, error.position, ++errors, error.what()); }
    void Warn(TPosition position, const std::string &message) {
        Add(warningFormat, position, ++warnings, message);
    }

private:
    void Add(const std::string &format, TPosition position, int number, const std::string &message);
};

} // namespace fenncc
