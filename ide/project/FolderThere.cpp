#include "ide/project/FolderThere.h"

#include "platform/Paths.h"

#include <QDir>
#include <QDirIterator>

#include <algorithm>
#include <map>
#include <tuple>

bool IsForeignPath(const QString &path) {
    return IsAbsolutePath(path) && (path[0].isLetter() || IsAbsolutePath(QStringView(path).mid(1)));
}

// First "D:", "//server" or, on this machine, "".
static QStringList PartsOf(const QString &path) {
    const QString folder = path + '/';
    const qsizetype root = IsForeignPath(folder) ? folder.indexOf('/', 2) : 0;
    return QStringList(folder.left(root)) + QDir::cleanPath(folder.mid(root)).split('/', Qt::SkipEmptyParts);
}

QString MovedPath(const QString &path, const QString &from, const QString &to) {
    const QStringList parts = PartsOf(path), old = PartsOf(from), now = PartsOf(to);
    const auto letters = old[0].isEmpty() ? Qt::CaseSensitive : Qt::CaseInsensitive;
    const auto [rest, above] = std::ranges::mismatch(
        parts, old, [=](const QString &a, const QString &b) { return a.compare(b, letters) == 0; });
    const qsizetype kept = now.size() - (old.end() - above);
    if (rest == parts.begin() || kept < 1) return path;
    const QStringList moved = now.first(kept) + QStringList(rest, parts.end());
    return moved.size() > 1 ? moved.join('/') : moved[0] + '/';
}

TFolderThere::TFolderThere(const QString &here, const QStringList &listed, const QStringList &others)
    : m_Here(here) {
    Path = FolderWithSameFiles(here, listed, others);
    if (!Path.isEmpty()) return;
    const QString above = FolderWithSameFiles(FolderOf(here), listed, others);
    if (!above.isEmpty()) Path = above + '/' + FileNameOf(here);
}

QString TFolderThere::EntryHere(const QString &name, bool isFolder) {
    if (Path.isEmpty() || !IsForeignPath(name)) return name;
    const QString path = MovedPath(name, Path, m_Here), entry = QDir(m_Here).relativeFilePath(path);
    if (path == name || entry.startsWith('-')) return name; // "-..." would be an option to the build's tools
    if (!entry.startsWith("..")) return entry;
    return Find(isFolder ? path : FolderOf(path)).isEmpty() ? name : path;
}

QString TFolderThere::FolderWithSameFiles(const QString &here, const QStringList &listed,
                                          const QStringList &others) {
    using TVotes = std::tuple<int, int, bool>; // of listed files, of others; the folder is called like ours
    const auto isBefore = [](const QString &a, const QString &b) {
        return a.compare(b, Qt::CaseInsensitive) < 0;
    };
    std::map<QString, TVotes, decltype(isBefore)> folders(isBefore);
    const auto count = [&](const QString &name, bool isListed) {
        if (!IsForeignPath(name)) return;
        for (qsizetype end = name.indexOf('/', 2); end >= 0; end = name.indexOf('/', end + 1)) {
            const QString folder = name.left(end), rest = name.mid(end + 1);
            // Files of the project's folder itself are listed by their bare names: this is another one.
            if (rest.isEmpty() || (isListed && !rest.contains('/'))) continue;
            if (Find(JoinPath(here, rest)).isEmpty()) continue;
            auto &[ofListed, ofOthers, isNamesake] = folders[folder];
            ++(isListed ? ofListed : ofOthers);
            isNamesake = SameFile(FileNameOf(folder), FileNameOf(here));
        }
    };
    for (const QString &name : listed)
        count(name, true);
    for (const QString &name : others)
        if (!listed.contains(name, Qt::CaseInsensitive)) count(name, false);
    const auto best = std::ranges::max_element(folders, {}, [](const auto &folder) { return folder.second; });
    return best == folders.end() ? QString() : best->first;
}

// As FindFile, but no folder is read twice: a thousand names may lead nowhere.
QString TFolderThere::Find(const QString &path) {
    if (path.isEmpty() || QFileInfo::exists(path)) return path;
    const QString folder = FolderOf(path);
    if (!m_Entries.contains(folder)) {
        QHash<QString, QString> entries;
        const QString found = Find(folder);
        QDirIterator entry(found, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
        while (!found.isEmpty() && entry.hasNext()) {
            const QString path = entry.next();
            entries.insert(FileNameOf(path).toLower(), path);
        }
        m_Entries.insert(folder, entries);
    }
    return m_Entries[folder].value(FileNameOf(path).toLower());
}
