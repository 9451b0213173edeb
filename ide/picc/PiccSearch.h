#pragma once

#include <QStringList>

// Adds all folders below "root" whose path contains "folderPart" to the list "folders". Then, unless
// foldersOnly is set, adds the programs in all these folders whose path contains "programPart" to "programs".
// Programs without an extension are found as if their name ended with ".exe". Ignores everything hidden.
void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart);

// Finds the installations of the external C compiler.
struct TPiccSearch {
    QStringList m_PiccExeList, m_PiccFolderList, m_PiccIncludeList;

    // Searches for the compiler's program files and their folders, and replaces the results of the last
    // search. "Picc.ini" in the program folder lists the folders in which this function searches.
    void FindCompiler();
    void FindIncludeFolders(); // call FindCompiler() first: searches next to the folders of the programs
};

// Returns the compilers that may run without asking the user: those that FindCompiler() finds, and those that
// the user has chosen before.
QStringList KnownCompilers(const QStringList &chosen);

// Returns the path of the first compiler that is found; "" if there is none. Each of the paths is that of the
// compiler itself, of its folder, or of the folder above "bin". Relative paths begin in the program folder.
QString FindPicc(const QStringList &paths);

// Returns the folder that contains the compiler itself, such as "/opt/picc/bin", even if "compiler" is a
// symbolic link in another folder.
QString BinFolderOf(const QString &compiler);
