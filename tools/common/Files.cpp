#include "tools/common/Files.h"

#include "tools/common/FolderIndex.h"

#include <filesystem>
#include <fstream>
#include <random>

namespace fs = std::filesystem;

std::optional<std::string> ReadWholeFile(const std::string &path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    if (error) return {};
    std::string content(size, '\0');
    std::ifstream file(path, std::ios::binary);
    if (!file.read(content.data(), static_cast<std::streamsize>(size))) return {};
    return content;
}

// Returns the target of a symbolic link, even if the target does not exist yet. Returns other
// paths unchanged.
static std::string FollowLinks(fs::path path) {
    std::error_code error;
    for (int links = 0; links < 40 && fs::is_symlink(path, error); ++links)
        path = path.parent_path() / fs::read_symlink(path, error);
    return path.string();
}

bool WriteWholeFile(const std::string &path, std::string_view content) {
    std::error_code error;
    const std::string target = FollowLinks(path);
    // Devices such as /dev/null are written directly, because a rename would replace them with a file.
    const bool isDevice = fs::exists(target, error) && !fs::is_regular_file(target, error);
    // The temporary file has a random name, because another program may write the same file at the same time.
    const std::string working =
        isDevice ? target : target + "." + std::to_string(std::random_device()()) + "~";
    std::ofstream file(working, std::ios::binary | std::ios::trunc);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    file.close();
    if (isDevice) return !file.fail();
    if (file) fs::rename(working, target, error);
    if (file && !error) return true;
    fs::remove(working, error);
    return false;
}

std::string FindInFolder(const std::string &folder, const std::string &name) {
    return TFolderIndex().Find(folder, name);
}

std::vector<std::string_view> LinesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    while (!text.empty()) {
        const auto end = std::min(text.find_first_of("\r\n"), text.size());
        lines.push_back(text.substr(0, end));
        text.remove_prefix(end);
        if (text.starts_with("\r\n")) text.remove_prefix(1);
        if (!text.empty()) text.remove_prefix(1);
    }
    return lines;
}

std::vector<std::uint16_t> WordsOf(std::string_view bytes) {
    std::vector<std::uint16_t> words(bytes.size() / 2);
    for (std::size_t i = 0; i < words.size(); ++i)
        words[i] = static_cast<std::uint16_t>(static_cast<std::uint8_t>(bytes[2 * i]) |
                                              static_cast<std::uint8_t>(bytes[2 * i + 1]) << 8);
    return words;
}

std::string BytesOf(std::span<const std::uint16_t> words) {
    std::string bytes;
    bytes.reserve(2 * words.size());
    for (std::uint16_t word : words) {
        bytes += static_cast<char>(word);
        bytes += static_cast<char>(word >> 8);
    }
    return bytes;
}
