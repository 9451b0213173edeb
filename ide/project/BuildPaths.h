#pragma once

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QDir>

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

// A listed source as it is named among the build products: folders below the project stay apart, sources from
// elsewhere keep their bare name.
inline QString ProductName(const QString &entry) {
    const QString name = QDir::cleanPath(WithSlashes(entry));
    return name.startsWith("../") ? FileNameOf(name) : StripFileDirectory(name);
}

// Where the build products of a listed source lie, without their extension. Everybody who makes them or looks
// for them asks here.
inline QString OutputStem(const QString &projectFolder, const QString &entry) {
    return WithExtension(JoinPath(JoinPath(projectFolder, "DEBUGFILE"), ProductName(entry)), {});
}

// A build product of the project itself, whose ending takes the place of ".prj".
inline QString ProjectProduct(const QString &projectFile, const QString &ending) {
    return WithExtension(GetDebugFilePath(projectFile), ending);
}

// As the tool that has written it spells it. Another tool, used before, may have left one in other letters.
inline QString LatestProduct(const QString &path) {
    const QString found = TFileSearch().FindLatest(path);
    return found.isEmpty() ? path : found;
}

// An image for those who write chips, beside the project file. "" when there is none.
inline QString ProjectImage(const QString &projectFile, const QString &extension) {
    return FindFile(WithExtension(projectFile, extension));
}

// Directly in the folder; relative paths count as such. Without a project there is no folder.
inline bool IsFileInProjectFolder(const QString &path, const QString &projectFolder) {
    if (projectFolder.isEmpty()) return false;
    return !IsAbsolutePath(path) || SameFile(FolderOf(path), projectFolder);
}
