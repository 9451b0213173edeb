#pragma once

#include <QStringList>

// Collects the folders below the root whose path holds the folder part. Unless they alone are wanted, adds
// then the programs in all folders of the list whose path holds the program part; ".exe" may be missing in
// their names. Hidden ones do not count.
void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart);

// Where the outside C compiler is installed.
struct TPiccSearch {
    QStringList m_PiccExeList, m_PiccFolderList, m_PiccIncludeList;

    void FindCompiler();       // programs and folders, anew; "Picc.ini" of the program folder says where
    void FindIncludeFolders(); // beside the compiler's folders; adds to those that are known
};

// The compilers that need no question: those that "Picc.ini" leads to, and those that the user has chosen.
QStringList KnownCompilers(const QStringList &chosen);

// The program to which the first of these places leads that leads to one: a place is the program itself, its
// folder or the one above, in the program folder when it is relative. "" when none does.
QString FindPicc(const QStringList &paths);

// Where the compiler's other files lie beside it: it may have been chosen through a link.
QString InstalledFolderOf(const QString &compiler);
