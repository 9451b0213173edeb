#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Returns the content of a file, or nothing if the file is missing or cannot be read to its end.
std::optional<std::string> ReadWholeFile(const std::string &path);

// Writes a file. Any existing file is replaced, even if it is write-protected, but only after the new content
// has been written completely. If the path is a symbolic link, the link is kept and its target is replaced.
// Returns false if the file could not be written. Any existing file is then unchanged.
[[nodiscard]] bool WriteWholeFile(const std::string &path, std::string_view content);

// Returns the path of a file in a folder, or "" if there is no such file. Ignores the case of the name, which
// may contain subfolders. If the name is an absolute path, the folder is ignored.
std::string FindInFolder(const std::string &folder, const std::string &name);

// Splits a text into lines, without their line endings (LF, CR LF or CR). Also leaves out the byte order mark
// that some editors write at the beginning of UTF-8 files. The returned lines refer to "text", so they must
// not be used after it has been deleted or changed.
std::vector<std::string_view> LinesOf(std::string_view text);

// Convert between bytes and 16-bit words. The low byte of each word comes first. If the number of bytes is
// odd, WordsOf() ignores the last byte.
std::vector<std::uint16_t> WordsOf(std::string_view bytes);
std::string BytesOf(std::span<const std::uint16_t> words);
