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

// Collects the folders that the project may have had, and finds the best one.
class TFolderSearch {
public:
    TFolderSearch(const QString &projectFile, const TOriginalFolderHints &names)
        : m_Here(RealFolderOf(projectFile)), m_Project(projectFile), m_Names(names),
          m_All(names.Files + names.Others) {
        for (QString folder = m_Here; FolderOf(folder) != folder; folder = FolderOf(folder))
            m_Above << folder;
        for (const QString &name : m_All) {
            if (QFileInfo::exists(name)) m_Kept << name;
            Suggest(name);
        }
    }

    QString Best() {
        TRank most{0, false, 0};
        QString best;
        for (const QString &there : m_Folders)
            if (const TRank rank = RankOf(there); std::get<0>(rank) > 0 && rank > most) {
                most = rank;
                best = there;
            }
        return best;
    }

private:
    // How well a folder fits: its points (see PointsOf), whether it has the same name as the project's
    // current folder, and how few "../" the paths need. The first difference decides.
    using TRank = std::tuple<int, bool, int>;

    // Adds each folder that the project may have had if this path leads to a file or folder that exists here.
    // Example: if the project is in "/new/lamp" now, and there is a file "/new/common/a.c", then the path
    // "/old/common/a.c" suggests the folder "/old/lamp".
    void Suggest(const QString &name) {
        constexpr qsizetype most = 50; // more paths hardly ever suggest another folder
        for (QString above = FolderOf(name), last; above != last; above = FolderOf(last = above)) {
            const QString rest = QDir::cleanPath('/' + name.mid(above.size())).mid(1);
            for (const QString &folder : m_Above) {
                if (m_Folders.size() >= most || !Has(folder, rest)) continue;
                const QString below = m_Here.mid(folder.size() + 1);
                const QString there = below.isEmpty() ? above : JoinPath(above, below), key = there.toLower();
                if (there != m_Here && !m_Folders.contains(key)) m_Folders.insert(key, there);
            }
        }
    }

    TRank RankOf(const QString &there) {
        const bool isCopy = IsCopyOf(there, m_Project);
        int points = 0, ways = 0;
        for (qsizetype i = 0; i < m_All.size(); ++i) {
            const QString entry = RelativePath(m_All[i], there);
            const int above = int(entry.count("../"));
            if (entry.isEmpty() || (m_Kept.contains(m_All[i]) && !(isCopy && above))) continue;
            const int own = PointsOf(entry, above, i < m_Names.Files.size());
            points += own;
            if (own > 0) ways -= above;
        }
        return {points, SameFile(FileNameOf(there), FileNameOf(m_Here)), ways};
    }

    int PointsOf(const QString &entry, int above, bool isListed) {
        const QString path = QDir::cleanPath(JoinPath(m_Here, entry));
        // The project's folder and its parent folders always exist, so they prove nothing.
        if ((m_Here + '/').startsWith(path + '/')) return 0;
        // A file outside of the original folder cannot be inside the project's folder here.
        if (above && path.startsWith(m_Here + '/')) return 0;
        if (isListed && m_Names.Found.contains(entry.toLower())) return 0;
        if (!Has(m_Above.value(above, "/"), entry.mid(3 * above))) return 0;
        if (above) return 1;
        // Files that are directly in the project's folder are usually stored without an absolute path. So
        // this may be another file with the same name, except if the main file or an open page has this name.
        const bool isOdd = isListed && !entry.contains('/');
        return isOdd && !m_Names.Without.contains(entry.toLower()) && !SameFile(entry, "main.c") ? 0 : 2;
    }

    // Returns true if the folder contains the relative path "rest". Starts with the topmost subfolder, so
    // that nothing is searched below a missing folder.
    bool Has(const QString &folder, const QString &rest) {
        for (qsizetype end = rest.indexOf('/'); end >= 0; end = rest.indexOf('/', end + 1))
            if (m_Files.Find(JoinPath(folder, rest.left(end))).isEmpty()) return false;
        return !m_Files.Find(JoinPath(folder, rest)).isEmpty();
    }

    const QString m_Here, m_Project;
    const TOriginalFolderHints &m_Names;
    const QStringList m_All;
    QStringList m_Above;              // the project's current folder and all its parent folders
    QSet<QString> m_Kept;             // the paths that exist on this machine as they are
    TFileSearch m_Files;              // fast, because there may be thousands of paths to missing files
    QMap<QString, QString> m_Folders; // the possible original folders; the keys are in lower case
};

} // namespace

QString GuessOriginalFolder(const QString &projectFile, const TOriginalFolderHints &names) {
    return TFolderSearch(projectFile, names).Best();
}
