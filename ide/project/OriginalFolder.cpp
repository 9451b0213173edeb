#include "ide/project/OriginalFolder.h"

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QDir>
#include <QMap>

#include <algorithm>
#include <tuple>

bool IsForeignPath(const QString &path) {
    return IsAbsolutePath(path) && (path[0].isLetter() || IsAbsolutePath(QStringView(path).mid(1)));
}

// Splits a path at each "/". The first part is the drive or server, such as "D:" or "//server", or "" for
// paths such as "/home/a.c".
static QStringList PartsOf(const QString &path) {
    const QString folder = path + '/';
    const qsizetype root = IsForeignPath(folder) ? folder.indexOf('/', 2) : 0;
    return QStringList(folder.left(root)) + QDir::cleanPath(folder.mid(root)).split('/', Qt::SkipEmptyParts);
}

QString RelativePath(const QString &path, const QString &folder) {
    const QStringList to = PartsOf(path), from = PartsOf(folder);
    const bool isForeign = !from[0].isEmpty();
    const auto letters = isForeign ? Qt::CaseInsensitive : Qt::CaseSensitive;
    const auto [rest, above] = std::ranges::mismatch(
        to, from, [=](const QString &a, const QString &b) { return a.compare(b, letters) == 0; });
    const bool isBelow = above == from.end();
    if (!isBelow && rest - to.begin() < (isForeign ? 1 : 2)) return {};
    const QStringList names = QStringList(from.end() - above, "..") + QStringList(rest, to.end());
    return names.isEmpty() ? "." : names.join('/');
}

static QString RealFolderOf(const QString &path) { return QFileInfo(FolderOf(path)).canonicalFilePath(); }

bool IsCopyOf(const QString &folder, const QString &projectFile) {
    return SameFile(FileNameOf(folder), FileNameOf(RealFolderOf(projectFile))) &&
           QFileInfo::exists(JoinPath(folder, FileNameOf(projectFile)));
}

namespace {

// Collects the folders in which the project may have been, and finds the most likely one.
class TFolderSearch {
public:
    TFolderSearch(const QString &projectFile, const TOriginalFolderHints &hints)
        : m_CurrentFolder(RealFolderOf(projectFile)), m_ProjectFile(projectFile), m_Hints(hints),
          m_Paths(hints.ListedFiles + hints.OtherPaths) {
        for (QString folder = m_CurrentFolder; FolderOf(folder) != folder; folder = FolderOf(folder))
            m_Ancestors << folder;
        for (const QString &path : m_Paths) {
            if (QFileInfo::exists(path)) m_ExistingPaths << path;
            AddCandidates(path);
        }
    }

    QString FindBest() {
        TRank bestRank{0, false, 0};
        QString best;
        for (const QString &candidate : m_Candidates)
            if (const TRank rank = RankOf(candidate); std::get<0>(rank) > 0 && rank > bestRank) {
                bestRank = rank;
                best = candidate;
            }
        return best;
    }

private:
    // How well a folder fits. Ranks are compared by the folder's points (see PointsOf()), then by whether the
    // folder has the same name as the project's current folder, and then by how few "../" the paths need.
    using TRank = std::tuple<int, bool, int>;

    // Uses a path from the project file to find folders in which the project may have been. Example: if the
    // project is in "/new/lamp" now, and the file "/new/common/a.c" exists, then the path "/old/common/a.c"
    // suggests the folder "/old/lamp".
    void AddCandidates(const QString &path) {
        constexpr qsizetype maxCandidates = 50; // each candidate is compared with all paths
        QString previous;
        for (QString oldFolder = FolderOf(path); oldFolder != previous; oldFolder = FolderOf(oldFolder)) {
            const QString rest = QDir::cleanPath('/' + path.mid(oldFolder.size())).mid(1);
            for (const QString &folder : m_Ancestors) {
                if (m_Candidates.size() >= maxCandidates || !Contains(folder, rest)) continue;
                const QString below = m_CurrentFolder.mid(folder.size() + 1);
                const QString candidate = below.isEmpty() ? oldFolder : JoinPath(oldFolder, below);
                const QString key = candidate.toLower();
                if (candidate != m_CurrentFolder && !m_Candidates.contains(key))
                    m_Candidates.insert(key, candidate);
            }
            previous = oldFolder;
        }
    }

    TRank RankOf(const QString &candidate) {
        const bool isCopy = IsCopyOf(candidate, m_ProjectFile);
        int points = 0, closeness = 0;
        for (qsizetype i = 0; i < m_Paths.size(); ++i) {
            const QString entry = RelativePath(m_Paths[i], candidate);
            const int levelsUp = int(entry.count("../"));
            if (entry.isEmpty() || (m_ExistingPaths.contains(m_Paths[i]) && !(isCopy && levelsUp))) continue;
            const int pathPoints = PointsOf(entry, levelsUp, i < m_Hints.ListedFiles.size());
            points += pathPoints;
            if (pathPoints > 0) closeness -= levelsUp;
        }
        return {points, SameFile(FileNameOf(candidate), FileNameOf(m_CurrentFolder)), closeness};
    }

    // Returns the points that a path adds to the rank of a possible original folder. "entry" is the path
    // relative to that folder, and levelsUp is the number of "../" in it. If the entry also leads to an
    // existing file or folder from the project's current folder, returns 2 if this file or folder is inside
    // the current folder, and 1 if it is outside. Returns 0 if it does not exist or does not prove anything.
    int PointsOf(const QString &entry, int levelsUp, bool isListed) {
        const QString path = QDir::cleanPath(JoinPath(m_CurrentFolder, entry));
        // The project's folder and its parent folders always exist, so they prove nothing.
        if ((m_CurrentFolder + '/').startsWith(path + '/')) return 0;
        // If a file was outside of the original folder, it cannot be inside the project's current folder now.
        if (levelsUp && path.startsWith(m_CurrentFolder + '/')) return 0;
        if (isListed && m_Hints.KnownEntries.contains(entry.toLower())) return 0;
        const qsizetype prefixSize = 3 * levelsUp; // the length of all "../"
        if (!Contains(m_Ancestors.value(levelsUp, "/"), entry.mid(prefixSize))) return 0;
        if (levelsUp) return 1;
        // The project file usually contains relative paths for files directly in the project folder. So a
        // listed file with an absolute path was probably in another folder, and the existing file only has
        // the same name. This does not apply if the main file or an open page has this name.
        const bool isUnusual = isListed && !entry.contains('/');
        const bool isMainOrOpen =
            m_Hints.RelativePaths.contains(entry.toLower()) || SameFile(entry, "main.c");
        return isUnusual && !isMainOrOpen ? 0 : 2;
    }

    // Returns true if the folder contains the relative path "rest". Starts with the topmost subfolder, so
    // that nothing is searched below a missing folder.
    bool Contains(const QString &folder, const QString &rest) {
        for (qsizetype end = rest.indexOf('/'); end >= 0; end = rest.indexOf('/', end + 1))
            if (m_Files.Find(JoinPath(folder, rest.left(end))).isEmpty()) return false;
        return !m_Files.Find(JoinPath(folder, rest)).isEmpty();
    }

    const QString m_CurrentFolder, m_ProjectFile;
    const TOriginalFolderHints &m_Hints;
    const QStringList m_Paths;
    QStringList m_Ancestors;             // the project's current folder and all its parent folders
    QSet<QString> m_ExistingPaths;       // the paths that are still valid on this machine
    TFileSearch m_Files;                 // a fast search, because there may be thousands of missing files
    QMap<QString, QString> m_Candidates; // the possible original folders; the keys are in lower case
};

} // namespace

QString GuessOriginalFolder(const QString &projectFile, const TOriginalFolderHints &hints) {
    return TFolderSearch(projectFile, hints).FindBest();
}
