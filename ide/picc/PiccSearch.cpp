#include "ide/picc/PiccSearch.h"

#include "platform/IniFile.h"
#include "platform/Paths.h"
#include "platform/Process.h"

#include <QDirIterator>
#include <QRegularExpression>

void FindFileRecursive(bool foldersOnly, const QString &root, QStringList &programs,
                       const QString &programPart, QStringList &folders, const QString &folderPart) {
    QDirIterator below(root, QDir::Dirs | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
    QStringList found;
    while (below.hasNext())
        if (QString folder = below.next(); folder.contains(folderPart)) found << folder;
    found.sort(); // otherwise, several installed versions would be in random order
    folders += found;
    if (foldersOnly) return;
    for (const QString &folder : std::as_const(folders))
        for (const QFileInfo &file : QDir(folder).entryInfoList(QDir::Files)) {
            const QString name = file.suffix().isEmpty() ? file.filePath() + ".exe" : file.filePath();
            if (name.endsWith(".exe", Qt::CaseInsensitive) && name.contains(programPart))
                programs << file.filePath();
        }
}

// Returns true for a path from another machine, such as "C:/PICC". Qt would search for the folder "C:" in the
// current folder, where another user may have created it.
static bool HasDriveLetter(const QString &path) { return QDir::isRelativePath(path); }

void TPiccSearch::FindCompiler() {
    m_PiccExeList.clear();
    m_PiccFolderList.clear();
    const TIniFile settings(ProgramFolder() + "Picc.ini");
    for (const QString &folder : settings.ReadString("PICC", "Folders").split(';', Qt::SkipEmptyParts)) {
        const QString root = JoinPath(ProgramFolder(), WithSlashes(folder.trimmed()));
        if (HasDriveLetter(root)) continue;
        // All users may be able to write to the compiler's folders "include" and "dat". So a program in these
        // folders may come from another user, and must not run without a question. Other folders with these
        // names may contain an installation, for example "/opt/dat/PICC".
        static const QRegularExpression name("/(include|dat)(?=/)",
                                             QRegularExpression::CaseInsensitiveOption);
        const auto isShared = [&](const QString &path) {
            for (const auto &match : name.globalMatch(path, root.size() - 1))
                if (!FindPicc({path.left(match.capturedStart())}).isEmpty()) return true;
            return false;
        };
        QStringList programs, folders;
        FindFileRecursive(false, root, programs, "/picc.exe", folders, "/bin");
        programs.removeIf(isShared);
        folders.removeIf(isShared);
        m_PiccExeList += programs;
        m_PiccFolderList += folders;
    }
    m_PiccExeList.removeDuplicates();
}

void TPiccSearch::FindIncludeFolders() {
    QStringList none;
    for (const QString &folder : m_PiccFolderList)
        FindFileRecursive(true, FolderOf(folder), none, {}, m_PiccIncludeList, "/include");
    m_PiccIncludeList.removeDuplicates();
}

QStringList KnownCompilers(const QStringList &chosen) {
    TPiccSearch installed;
    installed.FindCompiler();
    QStringList known = installed.m_PiccExeList + chosen;
    for (QString &program : known)
        program = QDir::cleanPath(program);
    return known;
}

QString FindPicc(const QStringList &paths) {
    for (const QString &entry : paths) {
        const QString path = QDir::cleanPath(JoinPath(ProgramFolder(), entry));
        if (HasDriveLetter(path)) continue;
        if (QFileInfo(path).isFile()) return path;
        for (const QString &folder : {path, JoinPath(path, "bin")})
            if (const QString program = FindProgram(folder, "picc.exe"); !program.isEmpty()) return program;
    }
    return {};
}

QString BinFolderOf(const QString &compiler) {
    const QString program = QFileInfo(compiler).canonicalFilePath();
    return FolderOf(program.isEmpty() ? compiler : program);
}
