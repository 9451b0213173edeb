#include "tools/listwright/LstConverter.h"

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <cstdio>

void CLstConverter::ParseCommandFile(std::string_view text) {
    for (std::string_view line : LinesOf(text)) {
        auto valueOf = [line](std::string_view option) {
            return WithSlashes(std::string(Trimmed(line.substr(option.size()))));
        };
        if (line.starts_with("-in ")) {
            const std::string source = valueOf("-in ");
            const std::string extension = ExtensionOf(source);
            if (SameText(extension, ".asm") || SameText(extension, ".c"))
                m_Listings.push_back(m_DebugFolder + "/" + BareNameOf(source) + ".lst");
        } else if (line.starts_with("-DebugFolder ")) {
            m_DebugFolder = valueOf("-DebugFolder ");
        } else if (line.starts_with("-prj ")) {
            m_LlsPath = m_DebugFolder + "/" + valueOf("-prj ") + ".lls";
        }
    }
}

void CLstConverter::ReadLlsFile(std::string_view text) {
    m_Items.clear();
    bool isHead = true;
    for (std::string_view line : LinesOf(text)) {
        if (isHead) {
            isHead = line.find("====") == line.npos;
            continue;
        }
        const std::string_view key = TakeWord(line);
        const std::string_view newText = TakeWord(line);
        TakeWord(line); // this column is not used
        if (!newText.empty())
            m_Items["00" + std::string(key)] = {std::string(newText), std::string(Trimmed(line))};
    }
}

std::string CLstConverter::ConvertListing(std::string_view listing) const {
    std::string converted;
    while (!listing.empty()) {
        const auto end = std::min(listing.find('\n'), listing.size() - 1) + 1;
        converted += ConvertLine(listing.substr(0, end));
        listing.remove_prefix(end);
    }
    return converted;
}

// Replaces the program word in a line such as "000000 00 2800   GOTO main". The line consists of its address,
// a column that is not changed, the program word, and the text after it.
std::string CLstConverter::ConvertLine(std::string_view line) const {
    std::string_view rest = line;
    const auto item = m_Items.find(TakeWord(rest));
    if (item == m_Items.end() || item->second.MatchText.empty()) return std::string(line);

    const auto matchStart = line.find(item->second.MatchText, line.size() - rest.size());
    if (matchStart == line.npos) return std::string(line);

    TakeWord(rest);
    const std::string_view replaced = TakeWord(rest);
    const auto start = line.size() - rest.size() - replaced.size();
    if (replaced.empty() || start >= matchStart) return std::string(line);

    std::string text = item->second.NewText;
    text.resize(std::max(text.size(), matchStart - start), ' ');
    return std::string(line.substr(0, start)).append(text).append(line.substr(matchStart));
}

// Reads a file that the assembler or linker has written. Ignores the case of the file name.
static std::optional<std::string> ReadIgnoringCase(const std::string &path) {
    return ReadWholeFile(FindInFolder(FolderOf(path), FileNameOf(path)));
}

bool CLstConverter::Run(const std::string &commandFile) {
    const auto commands = ReadWholeFile(commandFile);
    if (!commands) return false;
    ParseCommandFile(*commands);
    ReadLlsFile(ReadIgnoringCase(m_LlsPath).value_or("")); // without this file, the listings are copied
    // Deletes the results of an earlier build, so that the debugger does not read them if this run fails.
    for (const std::string &path : m_Listings)
        std::remove((path + "1").c_str());
    for (const std::string &path : m_Listings) {
        const auto listing = ReadIgnoringCase(path);
        if (!listing || !WriteWholeFile(path + "1", ConvertListing(*listing))) return false;
    }
    return true;
}
