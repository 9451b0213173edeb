#pragma once

#include <string>
#include <string_view>

// All programs of this project use these rules for paths: "/" and "\" separate folders, a path may begin with
// a drive letter, and a "." in the name of a folder does not begin an extension. The templates accept
// std::string, std::string_view and the IDE's QString.
template <class Char> bool IsPathSeparator(Char c) { return c == '/' || c == '\\'; }

// Returns the index of the file name: 5 for "C:/a/main.c".
template <class Text> auto FileNameStart(const Text &path) {
    auto start = path.size();
    while (start > 0 && !IsPathSeparator(path[start - 1]) && !(path[start - 1] == ':' && start == 2))
        --start;
    return start;
}

// Returns the index of the "." before the extension, or the length of the path if there is no extension.
template <class Text> auto ExtensionStart(const Text &path) {
    const auto name = FileNameStart(path);
    for (auto i = path.size(); i > name; --i)
        if (path[i - 1] == '.') return i - 1;
    return path.size();
}

// Returns the length of the folder's path without the separator after it: 4 for "C:/a/main.c". Only a root
// folder keeps its separator: 3 for "C:/main.c".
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
// Returns the file name without its extension.
inline std::string BareNameOf(std::string_view path) { return FileNameOf(WithExtension(path, {})); }

// Replaces each "\" with "/". Paths on command lines and in command files may contain "\", but the file
// system only accepts "/" between folders.
std::string WithSlashes(std::string path);

// Returns the path of a file in a folder. The folder may be "" or end with a separator.
std::string JoinPath(std::string_view folder, std::string_view name);
