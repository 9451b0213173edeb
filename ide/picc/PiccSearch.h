#pragma once

#include <QStringList>

// Adds all folders below "root" whose path contains "folderPart" to the list "folders". Then, unless
// foldersOnly is set, searches every folder in this list for programs whose path contains "programPart", and
// adds them to "programs". A program without an extension is treated as if its name ended with ".exe".
// Ignores hidden files and folders.
void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart);

// Finds the installations of the external C compiler.
struct TPiccSearch {
    QStringList m_PiccExeList, m_PiccFolderList, m_PiccIncludeList;

    // Searches for the compiler's program files and their folders, and replaces the results of the last
    // search. "Picc.ini" in the program folder lists the folders in which this function searches.
    void FindCompiler();
    void FindIncludeFolders(); // searches next to the folders that FindCompiler() has found
};

// Returns the compilers that may run without asking the user: those that FindCompiler() finds, and those in
// "chosen", which the user has allowed before.
QStringList KnownCompilers(const QStringList &chosen);

// Returns the path of the first compiler that is found, or "" if there is none. Each of the given paths may
// lead to the compiler itself, to its folder, or to the folder above "bin". Relative paths begin in the
// program folder.
QString FindPicc(const QStringList &paths);

// Returns the folder that contains the compiler itself, such as "/opt/picc/bin", even if "compiler" is a
// symbolic link in another folder.
QString BinFolderOf(const QString &compiler);
