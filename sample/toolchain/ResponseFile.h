#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A tool's command line, which the build writes to a response file: lines with "-option value" and lines with
// the path of an input file.
struct TToolArguments {
    std::string toolFolder; // the folder that contains the tool and the chips' instruction tables
    std::map<std::string, std::vector<std::string>> values;
    std::vector<std::string> inputs;

    bool Has(const std::string &option) const { return values.contains(option); }
    // Returns the last value of the option; "" if the option is missing.
    std::string Value(const std::string &option) const;
};
TToolArguments ReadResponseFile(std::string_view responseFile);

// Runs a tool that was started as "<program> --collectivefile <response file>". Returns its exit code.
int RunTool(int count, char **arguments, int (*tool)(const TToolArguments &));
