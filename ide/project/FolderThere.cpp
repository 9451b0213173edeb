#include "ide/project/FolderThere.h"

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QDir>
#include <QMap>
#include <QSet>

#include <algorithm>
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

bool IsAbove(const QString &entry) { return (entry + '/').startsWith("../"); }

bool IsNamed(const QStringList &names, const QString &name) {
    return names.contains(name, Qt::CaseInsensitive);
}

class TFolderSearch {
public:
    TFolderSearch(const QString &projectFile, const TFullNames &names)
        : m_Here(RealFolderOf(projectFile)), m_Project(projectFile), m_Names(names),
          m_All(names.Files + names.Others) {
        for (const QString &name : m_All)
            if (QFileInfo::exists(name)) m_Kept << name;
        for (const QString &name : m_All)
            Suggest(name);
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
    // Points, whether the folder is called like ours, and how near the names are.
    using TRank = std::tuple<int, bool, int>;

    // The folders from which the name leads to something here. The project's folder and some above it may
    // have had their names of today.
    void Suggest(const QString &name) {
        constexpr qsizetype most = 200; // those of more names tell nothing new
        if (m_Folders.size() > most) return;
        for (QString above = FolderOf(name), last; above != last; above = FolderOf(last = above)) {
            const QString rest = QDir::cleanPath('/' + name.mid(above.size()));
            QString below;
            for (QString folder = m_Here; FolderOf(folder) != folder; folder = FolderOf(folder)) {
                const QString there = JoinPath(above, below), key = there.toLower();
                const bool isNew = there != m_Here && !m_Folders.contains(key);
                if (isNew && Has(folder + rest) && (!m_Kept.contains(name) || IsCopyOf(there, m_Project)))
                    m_Folders.insert(key, there);
                below = FileNameOf(folder) + (below.isEmpty() ? "" : '/' + below);
            }
        }
    }

    TRank RankOf(const QString &there) {
        const bool isNamesake = SameFile(FileNameOf(there), FileNameOf(m_Here));
        const bool isCopy = IsCopyOf(there, m_Project);
        int points = 0, ways = 0;
        for (qsizetype i = 0; i < m_All.size(); ++i) {
            const QString entry = RelativePath(m_All[i], there);
            if (m_Kept.contains(m_All[i]) && !(isCopy && IsAbove(entry))) continue;
            const int own = entry.isEmpty() ? 0 : PointsOf(entry, i < m_Names.Files.size(), isNamesake);
            points += own;
            if (own > 0) ways -= int(entry.count("../"));
        }
        return {points, isNamesake, ways};
    }

    bool Has(const QString &path) { return !m_Files.Find(path).isEmpty(); }

    int PointsOf(const QString &entry, bool isListed, bool isNamesake) {
        if (entry == ".") return isNamesake;
        const QString path = QDir::cleanPath(JoinPath(m_Here, entry));
        if ((m_Here + '/').startsWith(path + '/')) return 0; // is always there
        // What lay outside there is no file of the project's here.
        const bool isInside = !IsAbove(entry);
        if (!isInside && path.startsWith(m_Here + '/')) return 0;
        if ((isListed && IsNamed(m_Names.Found, entry)) || !Has(path)) return 0;
        // Files of the project's folder are listed without it, but for a few.
        const bool isOdd = isListed && isInside && !entry.contains('/');
        if (isOdd && !IsNamed(m_Names.Without, entry) && !SameFile(entry, "main.c")) return isNamesake;
        return isInside ? 2 : 1;
    }

    const QString m_Here, m_Project;
    const TFullNames &m_Names;
    const QStringList m_All;
    QSet<QString> m_Kept;             // lead somewhere as they stand
    TFileSearch m_Files;              // a thousand names may lead nowhere
    QMap<QString, QString> m_Folders; // that may be it, by their small letters
};

} // namespace

QString FolderThere(const QString &projectFile, const TFullNames &names) {
    return TFolderSearch(projectFile, names).Best();
}
