#include "platform/FileSearch.h"

#include "platform/Paths.h"

#include <QDateTime>
#include <QDir>

#include <algorithm>

const TFileSearch::TFolder &TFileSearch::List(const QString &path) {
    if (const auto known = m_Folders.constFind(path); known != m_Folders.constEnd()) return *known;
    TFolder folder{path, {}};
    if (!path.isEmpty() && !QFileInfo(path).isDir())
        if (const QString found = Find(path); !found.isEmpty()) folder.Path = found;
    for (const QString &name :
         QDir(path.isEmpty() ? "." : folder.Path).entryList(QDir::AllEntries | QDir::Hidden))
        folder.Names[name.toCaseFolded()] << name;
    return *m_Folders.insert(path, folder);
}

QString TFileSearch::Find(const QString &path) {
    constexpr qsizetype longest = 4096; // Linux does not accept longer paths
    const QString wanted = WithSlashes(path), name = FileNameOf(wanted);
    if (name.isEmpty() || wanted.size() > longest) return QFileInfo::exists(wanted) ? wanted : QString();
    const TFolder &folder = List(FolderOf(wanted));
    const QString asNamed = JoinPath(folder.Path, name);
    // The list is also empty if the user may open the files of the folder, but not list them.
    if (folder.Names.isEmpty()) return QFileInfo::exists(asNamed) ? asNamed : QString();
    const QStringList names = folder.Names.value(name.toCaseFolded());
    if (names.isEmpty() || names.contains(name)) return names.isEmpty() ? QString() : asNamed;
    return JoinPath(folder.Path, names.first());
}

QString TFileSearch::AsOnDisk(const QString &path) {
    const QString found = Find(path);
    return found.isEmpty() ? path : found;
}

QString TFileSearch::FindLatest(const QString &path) {
    const QString found = Find(path);
    if (found.isEmpty()) return {};
    const TFolder &folder = List(FolderOf(WithSlashes(path)));
    const QStringList names = folder.Names.value(FileNameOf(found).toCaseFolded());
    if (names.size() < 2) return found;
    // Files from a zip archive can have a time in the future if it was packed in another time zone. But no
    // file was modified after the last change of its metadata, and programs cannot set that time.
    const auto timeOf = [&](const QString &name) {
        const QFileInfo file(JoinPath(folder.Path, name));
        return std::min(file.lastModified(), file.metadataChangeTime());
    };
    return JoinPath(folder.Path, *std::ranges::max_element(names, {}, timeOf));
}
