#pragma once

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QDir>

// These functions return the paths of the files that a build reads and writes. They do not check whether the
// files exist, unless a comment says so.

inline QString ReplaceFileExtension(const QString &path, const QString &extension) {
    return WithExtension(path, extension);
}

// Returns the file name of an absolute path. Relative paths are returned unchanged.
inline QString StripFileDirectory(const QString &path) {
    return IsAbsolutePath(path) ? FileNameOf(path) : path;
}

// Inserts the folder for build products into the path: "/p/a.c" -> "/p/DEBUGFILE/a.c".
inline QString GetDebugFilePath(const QString &path) {
    return JoinPath(JoinPath(FolderOf(path), "DEBUGFILE"), FileNameOf(path));
}

// Returns the path that a source file would have inside "DEBUGFILE". The paths of its build products only
// differ in the extension. Source files in subfolders of the project keep their subfolder, so that "src/a.c"
// and "test/a.c" have different products. Source files outside the project folder lose their folder:
// "../lib/a.c" -> "a.c".
inline QString ProductName(const QString &entry) {
    const QString name = QDir::cleanPath(WithSlashes(entry));
    return name.startsWith("../") ? FileNameOf(name) : StripFileDirectory(name);
}

// Returns the absolute path that all build products of a source file have in common, without an extension:
// ("/p", "src/a.c") -> "/p/DEBUGFILE/src/a". Use this function wherever such products are written or read.
inline QString OutputStem(const QString &projectFolder, const QString &entry) {
    return WithExtension(JoinPath(JoinPath(projectFolder, "DEBUGFILE"), ProductName(entry)), {});
}

// Returns the path of a build product that belongs to the whole project. "ending" replaces ".prj":
// ("/p/Demo.prj", "_Trim.txt") -> "/p/DEBUGFILE/Demo_Trim.txt".
inline QString ProjectProduct(const QString &projectFile, const QString &ending) {
    return WithExtension(GetDebugFilePath(projectFile), ending);
}

// Finds an existing build product, ignoring case, because some tools write "Demo.lst" and others write
// "Demo.LST". If both files exist, returns the path of the newer file. If neither exists, returns the
// path unchanged.
inline QString LatestProduct(const QString &path) {
    const QString found = TFileSearch().FindLatest(path);
    return found.isEmpty() ? path : found;
}

// Returns the path of the program image with this extension, such as "Demo.hex" next to "Demo.prj". Returns
// "" if the file does not exist.
inline QString ProjectImage(const QString &projectFile, const QString &extension) {
    return FindFile(WithExtension(projectFile, extension));
}

// Returns true if an absolute path leads to a file directly in the project folder, not in a subfolder.
// Relative paths are not checked: the result is always true. If no project is open, projectFolder is "" and
// the result is always false.
inline bool IsFileInProjectFolder(const QString &path, const QString &projectFolder) {
    if (projectFolder.isEmpty()) return false;
    return !IsAbsolutePath(path) || SameFile(FolderOf(path), projectFolder);
}
