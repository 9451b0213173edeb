#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// Finds files as FindInFolder does, but reads no folder twice: for tools that look for many names in one run.
class TFolderIndex {
public:
    std::string Find(const std::string &folder, const std::string &name);

private:
    // "" when there is none of that type. Its folders may be spelled in other letters, too.
    std::filesystem::path AsOnDisk(const std::filesystem::path &path, std::filesystem::file_type type);

    std::map<std::string, std::vector<std::string>> m_Names; // by folder
};
