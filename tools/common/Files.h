#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Nothing when the file is missing or cannot be read to its end.
std::optional<std::string> ReadWholeFile(const std::string &path);

// Writes beside the target and renames when complete, also over a write-protected file. False leaves an
// existing file as it was. Links are followed.
[[nodiscard]] bool WriteWholeFile(const std::string &path, std::string_view content);

// The file in that folder whatever the letter case, "" when there is none. A full path stands for itself.
std::string FindInFolder(const std::string &folder, const std::string &name);

// The lines without their ends (LF, CR LF or CR), and without the mark by which some editors know UTF-8.
std::vector<std::string_view> LinesOf(std::string_view text);

// 16-bit words, low byte first. An odd last byte is no word.
std::vector<std::uint16_t> WordsOf(std::string_view bytes);
std::string BytesOf(std::span<const std::uint16_t> words);
