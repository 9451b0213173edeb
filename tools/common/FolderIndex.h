#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// Finds files like FindInFolder(), but reads each folder only once. Use this to look for many files.
class TFolderIndex {
public:
    std::string Find(const std::string &folder, const std::string &name);

private:
    // Returns the path as it is spelled on the disk, or "" if there is no such file or folder. "type" is the
    // expected type of the last part of the path.
    std::filesystem::path AsOnDisk(const std::filesystem::path &path, std::filesystem::file_type type);

    // The names of the files and subfolders in each folder. The key is the path of the folder.
    std::map<std::string, std::vector<std::string>> m_Names;
};
