#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// What the linker says of one listed line.
struct CLlsItem {
    std::string NewText; // takes the place of the columns before the match text
    std::string MatchText;
};

// Brings the assembler's listings up to date with what the linker made of them: "<source>.lst" becomes
// "<source>.lst1" beside it, which the debugger reads.
class CLstConverter {
public:
    // Lines "-DebugFolder <folder>", then "-in <source>" for each source, last "-prj <project>".
    void ParseCommandFile(std::string_view text);
    void ReadLlsFile(std::string_view text);
    std::string ConvertListing(std::string_view listing) const;

    // False at the first file that cannot be read or written; listings before it stay.
    bool Run(const std::string &commandFile);

    const std::vector<std::string> &Listings() const { return m_Listings; }
    const std::string &LlsPath() const { return m_LlsPath; }

private:
    std::string ConvertLine(std::string_view line) const;

    std::vector<std::string> m_Listings;
    std::string m_DebugFolder;
    std::string m_LlsPath;
    std::map<std::string, CLlsItem, std::less<>> m_Items; // by the first word of a listed line
};
