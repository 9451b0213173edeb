#include "tools/common/FolderIndex.h"

#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace fs = std::filesystem;

std::string TFolderIndex::Find(const std::string &folder, const std::string &name) {
    return AsOnDisk(fs::path(folder) / WithSlashes(name), fs::file_type::regular).string();
}

fs::path TFolderIndex::AsOnDisk(const fs::path &path, fs::file_type type) {
    std::error_code error;
    if (fs::status(path, error).type() == type) return path;
    const fs::path parent =
        path.has_parent_path() ? AsOnDisk(path.parent_path(), fs::file_type::directory) : ".";
    if (parent.empty()) return {};
    const auto [entries, isNew] = m_Entries.try_emplace(parent.string());
    if (isNew)
        for (const auto &entry : fs::directory_iterator(parent, error))
            entries->second.push_back(entry);
    for (const auto &entry : entries->second)
        if (SameText(entry.path().filename().string(), path.filename().string()) &&
            entry.status(error).type() == type)
            return entry.path();
    return {};
}
