#pragma once

#include "platform/Paths.h"

// The names of files that belong together in a build.
inline QString ReplaceFileExtension(const QString &path, const QString &extension) {
    return WithExtension(path, extension);
}

// The bare name of an absolute path; a relative one stays as it is.
inline QString StripFileDirectory(const QString &path) {
    return IsAbsolutePath(path) ? FileNameOf(path) : path;
}

// The same name in the subfolder that holds the build's products.
inline QString GetDebugFilePath(const QString &path) {
    return JoinPath(JoinPath(FolderOf(path), "DEBUGFILE"), FileNameOf(path));
}

// Directly in the folder; relative paths count as such. Without a project there is no folder.
inline bool IsFileInProjectFolder(const QString &path, const QString &projectFolder) {
    if (projectFolder.isEmpty()) return false;
    return !IsAbsolutePath(path) || SameFile(FolderOf(path), projectFolder);
}
