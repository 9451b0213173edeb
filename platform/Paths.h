#pragma once

#include <QString>

// The programs write paths with "/". The functions below also accept "\" and drive letters, because project
// files and the command lines of external tools contain them.

// Returns the folder that contains the program's settings and data. This is the folder of the program file,
// unless the environment variable ZENTRA_HOME names another folder. The path ends with "/".
QString ProgramFolder();
// Returns the path of a settings file. The file is in the program folder if the user may write to it there.
// Otherwise, the user has his own copy in his configuration folder, which this function creates if necessary.
QString SettingsPath(const QString &name);

// Searches for a file, ignoring case, and returns its path as it is spelled on the disk, or "" if there is no
// such file. Use this for paths that people or other programs have written.
QString FindFile(const QString &path);
// Like FindFile(), but returns the path unchanged if there is no such file.
QString AsOnDisk(const QString &path);

bool IsAbsolutePath(QStringView path);    // true for "/x", "C:\x" and "\\server\x"
QString FolderOf(const QString &path);    // "/src" for "/src/main.c"; "" if there is none
QString FileNameOf(const QString &path);  // "main.c" for "/src/main.c"
QString ExtensionOf(const QString &path); // ".c" for "/src/main.c"; "" if there is none
QString BareNameOf(const QString &path);  // "main" for "/src/main.c"
// Replaces or appends an extension, such as ".hex". An empty extension removes the old one.
QString WithExtension(const QString &path, const QString &extension);
// Returns the path of a file in a folder. If "name" is an absolute path, returns it unchanged.
QString JoinPath(const QString &folder, const QString &name);
// Returns true if both paths refer to the same file. "/" and "\" are treated as equal. Case is ignored,
// unless two different files exist whose names differ only in case.
bool SameFile(const QString &a, const QString &b);
// Returns true if both paths lead to the same folder, even through links.
bool SameFolder(const QString &a, const QString &b);

QString WithSlashes(QString path);     // replaces "\" by "/", for paths from a project file
QString WithBackslashes(QString path); // replaces "/" by "\", for paths that are written to a project file
