#pragma once

#include <string>
#include <string_view>

// Path rules of every program here: "/" and "\" separate folders, a drive letter may stand in front, and a
// "." in a folder's name begins no extension. The templates serve any kind of text; the IDE uses them too.
template <class Char> bool IsPathSeparator(Char c) { return c == '/' || c == '\\'; }

template <class Text> auto FileNameStart(const Text &path) {
    auto start = path.size();
    while (start > 0 && !IsPathSeparator(path[start - 1]) && !(path[start - 1] == ':' && start == 2))
        --start;
    return start;
}

// Where the extension's dot stands, or the end.
template <class Text> auto ExtensionStart(const Text &path) {
    const auto name = FileNameStart(path);
    for (auto i = path.size(); i > name; --i)
        if (path[i - 1] == '.') return i - 1;
    return path.size();
}

// Where the folder's name ends: a separator behind it does not count, unless it is the root's.
template <class Text> auto FolderEnd(const Text &path) {
    const auto start = FileNameStart(path);
    return start > 1 && IsPathSeparator(path[start - 1]) && path[start - 2] != ':' ? start - 1 : start;
}

inline std::string FolderOf(std::string_view path) { return std::string(path.substr(0, FolderEnd(path))); }
inline std::string FileNameOf(std::string_view path) { return std::string(path.substr(FileNameStart(path))); }
inline std::string ExtensionOf(std::string_view path) {
    return std::string(path.substr(ExtensionStart(path)));
}
inline std::string WithExtension(std::string_view path, std::string_view extension) {
    return std::string(path.substr(0, ExtensionStart(path))).append(extension);
}
inline std::string BareNameOf(std::string_view path) { return FileNameOf(WithExtension(path, {})); }

// Command lines and command files may hold "\"; the file system wants "/".
std::string WithSlashes(std::string path);

// The folder may be empty or end with a separator.
std::string JoinPath(std::string_view folder, std::string_view name);
