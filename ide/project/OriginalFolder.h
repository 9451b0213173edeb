#pragma once

#include <QSet>
#include <QStringList>

bool IsForeignPath(const QString &path); // has a drive or a server, so it stems from another machine

// How the path is told from that folder, by "../" where it lies beside or above it. "" where the two share no
// more than the root of a disk. Both may be of another machine.
QString RelativePath(const QString &path, const QString &folder);

// The project seems to be a copy, with the tree around it, of one that is still in that folder.
bool IsCopyOf(const QString &folder, const QString &projectFile);

// What a project file names by full paths outside its folder, and what tells them apart.
struct TOriginalFolderHints {
    QStringList Files;  // listed
    QStringList Others; // breakpoints in other files, and folders for the build
    // In small letters:
    QSet<QString> Found;   // listed files that need no help, relative to the project's folder
    QSet<QString> Without; // names that somebody wrote without their folder
};

// The folder that the project had where its file was written, or "" when no name tells it: seen from there,
// most names lead to something that lies here. Names that lead somewhere as they stand count only for the
// folder of an original, whose tree they would lead to.
QString GuessOriginalFolder(const QString &projectFile, const TOriginalFolderHints &names);
