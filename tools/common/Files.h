#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Returns the content of a file, or nothing if the file is missing or cannot be read to its end.
std::optional<std::string> ReadWholeFile(const std::string &path);

// Writes a file. Replaces an existing file, even a write-protected one, but only when the new content has
// been written completely. If the path is a symbolic link, the link stays and its target is replaced. Returns
// false if the file could not be written; an existing file then stays unchanged.
[[nodiscard]] bool WriteWholeFile(const std::string &path, std::string_view content);

// Returns the path of a file in a folder, or "" if there is none. The name may differ from the real one in
// case, and may contain subfolders. If the name is an absolute path, the folder is ignored.
std::string FindInFolder(const std::string &folder, const std::string &name);

// Returns the lines of a text without their line ends (LF, CR LF or CR) and without the byte order mark that
// some editors write at the beginning of UTF-8 files. The lines are only valid as long as the text.
std::vector<std::string_view> LinesOf(std::string_view text);

// Convert between bytes and 16-bit words, whose low byte comes first. WordsOf() ignores an odd last byte.
std::vector<std::uint16_t> WordsOf(std::string_view bytes);
std::string BytesOf(std::span<const std::uint16_t> words);
