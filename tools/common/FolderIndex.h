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
    std::map<std::string, std::vector<std::filesystem::directory_entry>> m_Entries;
};
