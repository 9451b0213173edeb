#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace fenncc {

// Where something stands in the source: a file of TMessages::files, and a line from 1 on.
struct TPosition {
    int file = 0;
    int line = 0;
};

// What is wrong with a source. The compiler notes it and goes on behind the next statement.
struct TCompileError : std::runtime_error {
    TCompileError(TPosition position, const std::string &text) : runtime_error(text), position(position) {}
    TPosition position;
};

struct TMessages {
    std::vector<std::string> files; // full paths: the source first, then what it includes
    std::string text;               // "path(line): Error: ...", a line each
    int errors = 0;

    void Error(const TCompileError &error) { Add(error.position, "Error", error.what()), ++errors; }
    void Warn(TPosition position, const std::string &text) { Add(position, "Warning", text); }

private:
    void Add(TPosition position, const char *kind, const std::string &message) {
        text +=
            files[position.file] + "(" + std::to_string(position.line) + "): " + kind + ": " + message + "\n";
    }
};

} // namespace fenncc
