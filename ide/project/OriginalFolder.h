#pragma once

#include <QSet>
#include <QStringList>

// After a project has been moved or copied, maybe to another machine, its project file can still contain
// absolute paths from the original location. These functions help to find the corresponding files. Example:
// if the project was moved from "/old/lamp" to "/new/lamp", "/old/common/a.c" corresponds to
// "/new/common/a.c".

// Returns true if the path contains a drive letter or a server name, such as "D:/a.c" or "//server/a.c". Such
// paths come from another machine.
bool IsForeignPath(const QString &path);

// Returns the path relative to the folder, for example "../common/a.c". Both may be paths from another
// machine. Returns "" if they are on different drives or servers, or if they have only the root folder "/" in
// common.
QString RelativePath(const QString &path, const QString &folder);

// Returns true if the project seems to be a copy of a project that still exists in the given folder. This is
// the case if the folder has the same name as the project's current folder, and contains a project file with
// the same name.
bool IsCopyOf(const QString &folder, const QString &projectFile);

// The paths in a project file that can show where the project was when the file was written.
struct TOriginalFolderHints {
    // Absolute paths outside the project's current folder:
    QStringList ListedFiles; // the files that the project lists
    QStringList OtherPaths;  // folders with headers or libraries, and unlisted files with breakpoints
    // Relative paths in lower case:
    QSet<QString> KnownEntries;  // the listed files with relative paths or in the project's folder
    QSet<QString> RelativePaths; // the main file and the open pages, if they were stored as relative paths
};

// Guesses which folder contained the project when its file was written. Returns "" if no folder fits. For
// each possible folder, converts the paths as if the project had been moved from there to its current folder.
// Then chooses the folder for which the most converted paths exist. Paths that still exist in their old form
// are ignored, because they do not need to be converted. But if the project is a copy (see IsCopyOf()), they
// are used, because the copy should use the files that were copied with it.
QString GuessOriginalFolder(const QString &projectFile, const TOriginalFolderHints &hints);
