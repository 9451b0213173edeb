#include "ide/picc/PiccSearch.h"

#include "platform/Paths.h"

#include <QDirIterator>

void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart) {
    QDirIterator below(root, QDir::Dirs | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
    while (below.hasNext())
        if (QString folder = below.next(); folder.contains(folderPart)) folders << folder;
    if (foldersOnly) return;
    for (const QString &folder : std::as_const(folders))
        for (const QFileInfo &file : QDir(folder).entryInfoList({"*.exe"}, QDir::Files))
            if (file.filePath().contains(programPart)) programs << file.filePath();
}

void TPiccSearch::FindCompiler() {
    m_PiccExeList.clear();
    m_PiccFolderList.clear();
    for (const char *drive : {"C:", "D:", "E:"})
        for (const char *programs : {"/Program Files (x86)", "/Program Files"}) {
            const bool isFirstDrive = *drive == 'C';
            FindFileRecursive(!isFirstDrive, QString(drive) + programs + "/HI-TECH Software", m_PiccExeList,
                              "/picc.exe", m_PiccFolderList, isFirstDrive ? "/bin" : "/HI-TECH Software");
        }
    m_PiccExeList.removeDuplicates();
}

void TPiccSearch::FindIncludeFolders() {
    QStringList none;
    for (const QString &folder : m_PiccFolderList)
        FindFileRecursive(true, folder, none, {}, m_PiccIncludeList, "/include");
    m_PiccIncludeList.removeDuplicates();
}
