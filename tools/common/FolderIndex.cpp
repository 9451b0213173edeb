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
    const auto [folder, isNew] = m_Names.try_emplace(parent.string());
    if (isNew)
        for (const auto &entry : fs::directory_iterator(parent, error))
            folder->second.push_back(entry.path().filename().string());
    const std::string wanted = path.filename().string();
    for (const std::string &name : folder->second)
        if (SameText(name, wanted) && fs::status(parent / name, error).type() == type) return parent / name;
    return {};
}
