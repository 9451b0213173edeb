#pragma once

#include <QStringList>

// Collects the folders below the root whose path holds the folder part. Unless they alone are wanted, adds
// then the programs in all folders of the list whose path holds the program part. Hidden ones do not count.
void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart);

// Where the outside C compiler is installed.
struct TPiccSearch {
    QStringList m_PiccExeList, m_PiccFolderList, m_PiccIncludeList;

    void FindCompiler();       // programs and folders, anew
    void FindIncludeFolders(); // below the compiler's folders; adds to those that are known
};
