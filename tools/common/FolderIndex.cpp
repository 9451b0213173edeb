#include "tools/common/FolderIndex.h"

#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace fs = std::filesystem;

std::string TFolderIndex::Find(const std::string &folder, const std::string &name) {
    const fs::path path = fs::path(folder) / WithSlashes(name);
    std::error_code error;
    if (fs::is_regular_file(path, error)) return path.string();
    const fs::path parent = path.has_parent_path() ? path.parent_path() : ".";
    const auto [entries, isNew] = m_Entries.try_emplace(parent.string());
    if (isNew)
        for (const auto &entry : fs::directory_iterator(parent, error))
            entries->second.push_back(entry);
    for (const auto &entry : entries->second)
        if (SameText(entry.path().filename().string(), path.filename().string()) &&
            entry.is_regular_file(error))
            return entry.path().string();
    return {};
}
