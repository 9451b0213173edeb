#pragma once

#include <QSet>
#include <QStringList>

// A project file can contain absolute paths from another machine, or from the folder that the project was
// copied from. These functions help to find the corresponding files near the project's current folder.

// Returns true if the path contains a drive letter or a server name, such as "D:/a.c" or "//server/a.c". Such
// paths come from another machine.
bool IsForeignPath(const QString &path);

// Returns the path relative to the folder, for example "../common/a.c". Both may be paths from another
// machine. Returns "" if they are on different drives or servers. Paths without a drive or server, such as
// "/home/a.c", must have at least one folder in common.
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

// Returns the folder that contained the project when its file was written, or "" if no folder fits. Tries the
// folders that the paths suggest, and chooses the folder for which most paths lead to existing files near the
// current project. Paths that are still valid do not count, unless the current project is a copy and the
// original still exists (see IsCopyOf()). In that case, the paths should lead to the copied files.
QString GuessOriginalFolder(const QString &projectFile, const TOriginalFolderHints &hints);
