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

// Inserts the folder for build products: "/p/a.c" -> "/p/DEBUGFILE/a.c".
inline QString GetDebugFilePath(const QString &path) {
    return JoinPath(JoinPath(FolderOf(path), "DEBUGFILE"), FileNameOf(path));
}

// Returns the path of a source file inside the folder for build products. Sources below the project folder
// keep their subfolder, so that "src/a.c" and "test/a.c" have different products. All other sources lose
// their folder: "../lib/a.c" -> "a.c".
inline QString ProductName(const QString &entry) {
    const QString name = QDir::cleanPath(WithSlashes(entry));
    return name.startsWith("../") ? FileNameOf(name) : StripFileDirectory(name);
}

// Returns the absolute path that all build products of a source file have in common, without an extension:
// ("/p", "src/a.c") -> "/p/DEBUGFILE/src/a". Use this function wherever such products are written or read.
inline QString OutputStem(const QString &projectFolder, const QString &entry) {
    return WithExtension(JoinPath(JoinPath(projectFolder, "DEBUGFILE"), ProductName(entry)), {});
}

// Returns the path of a build product that belongs to the whole project. The ending replaces ".prj":
// ("/p/Demo.prj", "_Trim.txt") -> "/p/DEBUGFILE/Demo_Trim.txt".
inline QString ProjectProduct(const QString &projectFile, const QString &ending) {
    return WithExtension(GetDebugFilePath(projectFile), ending);
}

// Different tools may have written the same product with different spellings, such as "Demo.lst" and
// "Demo.LST". Returns the path of the newest of these files, or the path itself if there is no such file.
inline QString LatestProduct(const QString &path) {
    const QString found = TFileSearch().FindLatest(path);
    return found.isEmpty() ? path : found;
}

// Returns the program image with this extension that is next to the project file, or "" if it does not exist.
// Such images are used to order programmed chips.
inline QString ProjectImage(const QString &projectFile, const QString &extension) {
    return FindFile(WithExtension(projectFile, extension));
}

// Returns true if the file is directly in the project folder, not in a subfolder, and also for every relative
// path. Returns false if no project is open (projectFolder is "").
inline bool IsFileInProjectFolder(const QString &path, const QString &projectFolder) {
    if (projectFolder.isEmpty()) return false;
    return !IsAbsolutePath(path) || SameFile(FolderOf(path), projectFolder);
}
