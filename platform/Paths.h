#pragma once

#include <QString>

// Inside the programs a path is written with "/". The functions below also take "\" and drive letters,
// because project files and command lines of outside tools carry them.

// Where the program file lies, or ZENTRA_HOME; ends with "/". Settings and data are found there.
QString ProgramFolder();
// Where a settings file of the user's lies: in the program folder for who may write it there. Others have
// their own one, which begins as a copy of that.
QString SettingsPath(const QString &name);

// The existing file that the path names whatever its letter case, or "" when there is none.
// For names that people or other programs wrote.
QString FindFile(const QString &path);
QString AsOnDisk(const QString &path); // as that file is spelled; unchanged when there is none

bool IsAbsolutePath(QStringView path);    // "/x", "C:\x", "\\server\x"
QString FolderOf(const QString &path);    // without the separator at its end; "" when none
QString FileNameOf(const QString &path);  // "main.c"
QString ExtensionOf(const QString &path); // ".c"; of the last component, "" when none
QString BareNameOf(const QString &path);  // "main"
QString WithExtension(const QString &path,
                      const QString &extension);              // the extension comes with its dot; "" removes
QString JoinPath(const QString &folder, const QString &name); // an absolute name stands for itself
// Separators do not matter, nor does letter case, unless both files exist.
bool SameFile(const QString &a, const QString &b);
bool SameFolder(const QString &a, const QString &b); // by whatever links

QString WithSlashes(QString path);     // "\" to "/": from a project file into the program
QString WithBackslashes(QString path); // "/" to "\": into a project file
