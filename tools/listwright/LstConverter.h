#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The linker's correction for one line of a listing.
struct CLlsItem {
    std::string NewText;   // the program word with its final address, such as "2802"
    std::string MatchText; // the text after the program word, such as "GOTO main"
};

// The assembler writes listings before the linker has assigned the addresses. This class corrects the program
// words in "<source>.lst", and writes the result to "<source>.lst1" in the same folder, for the debugger.
class CLstConverter {
public:
    // Reads the names of the files from a command file, which contains these lines:
    //   -DebugFolder <folder of the listings>
    //   -in <source>  (for each source)
    //   -prj <project>
    void ParseCommandFile(std::string_view text);
    // Reads the linker's corrections from the content of its ".lls" file.
    void ReadLlsFile(std::string_view text);
    // Returns the corrected listing.
    std::string ConvertListing(std::string_view listing) const;

    // Corrects all listings that a command file names. Stops and returns false if the command file or a
    // listing cannot be read, or if a result cannot be written. The results that have been written before
    // are kept.
    bool Run(const std::string &commandFile);

    const std::vector<std::string> &Listings() const { return m_Listings; }
    const std::string &LlsPath() const { return m_LlsPath; }

private:
    std::string ConvertLine(std::string_view line) const;

    std::vector<std::string> m_Listings;
    std::string m_DebugFolder;
    std::string m_LlsPath;
    // The corrections. The key is the first word of the line, which is its address.
    std::map<std::string, CLlsItem, std::less<>> m_Items;
};
