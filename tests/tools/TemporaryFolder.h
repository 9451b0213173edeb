#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

struct TemporaryFolder {
    std::string Path = (std::filesystem::temp_directory_path() / "zentra-XXXXXX").string();
    TemporaryFolder() {
        if (!mkdtemp(Path.data())) std::abort();
    }
    ~TemporaryFolder() { std::filesystem::remove_all(Path); }
    TemporaryFolder(const TemporaryFolder &) = delete;
    std::string operator/(const std::string &name) const { return Path + "/" + name; }
};
