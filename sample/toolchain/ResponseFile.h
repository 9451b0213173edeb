#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// What the build writes into a response file: lines "-option value", and lines that name an input.
struct TToolArguments {
    std::string toolFolder; // where the program lies, with the chips' tables
    std::map<std::string, std::vector<std::string>> values;
    std::vector<std::string> inputs;

    bool Has(const std::string &option) const { return values.contains(option); }
    // The last value, empty when the option is missing.
    std::string Value(const std::string &option) const;
};
TToolArguments ReadResponseFile(std::string_view responseFile);

// Runs a tool as "<program> --collectivefile <response file>"; gives the exit code.
int RunTool(int count, char **arguments, int (*tool)(const TToolArguments &));
