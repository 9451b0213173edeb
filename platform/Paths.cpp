#include "platform/Paths.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

#include <algorithm>

static bool IsSeparator(QChar c) { return c == '/' || c == '\\'; }

static qsizetype NameStart(QStringView path) {
    for (qsizetype i = path.size(); i > 0; --i)
        if (IsSeparator(path[i - 1]) || (path[i - 1] == ':' && i == 2)) return i;
    return 0;
}

// Where the extension's dot stands, or the end.
static qsizetype ExtensionStart(QStringView path) {
    qsizetype dot = path.lastIndexOf(u'.');
    return dot >= NameStart(path) ? dot : path.size();
}

QString ProgramFolder() {
    QString home = qEnvironmentVariable("ZENTRA_HOME");
    return QDir(home.isEmpty() ? QCoreApplication::applicationDirPath() : home).absolutePath() + "/";
}

QString FindFile(const QString &path) {
    QString wanted = WithSlashes(path);
    if (wanted.isEmpty() || QFileInfo::exists(wanted)) return wanted;

    QString folder = FolderOf(wanted), name = FileNameOf(wanted);
    if (name.isEmpty()) return {};
    if (!folder.isEmpty() && !QFileInfo(folder).isDir()) {
        folder = FindFile(folder);
        if (folder.isEmpty()) return {};
    }
    for (const QString &entry :
         QDir(folder.isEmpty() ? "." : folder).entryList(QDir::AllEntries | QDir::Hidden))
        if (entry.compare(name, Qt::CaseInsensitive) == 0) return JoinPath(folder, entry);
    return {};
}

bool IsAbsolutePath(QStringView path) {
    if (path.isEmpty()) return false;
    return IsSeparator(path[0]) || (path.size() > 2 && path[1] == ':' && IsSeparator(path[2]));
}

QString FolderOf(const QString &path) {
    qsizetype start = NameStart(path);
    if (start > 1 && IsSeparator(path[start - 1]) && path[start - 2] != ':') --start;
    return path.left(start);
}

QString FileNameOf(const QString &path) { return path.mid(NameStart(path)); }
QString ExtensionOf(const QString &path) { return path.mid(ExtensionStart(path)); }
QString BareNameOf(const QString &path) { return FileNameOf(WithExtension(path, {})); }

QString WithExtension(const QString &path, const QString &extension) {
    return path.left(ExtensionStart(path)) + extension;
}

QString JoinPath(const QString &folder, const QString &name) {
    if (folder.isEmpty() || IsAbsolutePath(name)) return name;
    return IsSeparator(folder.back()) ? folder + name : folder + "/" + name;
}

bool SameFile(const QString &a, const QString &b) {
    return QDir::cleanPath(WithSlashes(a)).compare(QDir::cleanPath(WithSlashes(b)), Qt::CaseInsensitive) == 0;
}

QString WithSlashes(QString path) { return path.replace('\\', '/'); }
QString WithBackslashes(QString path) { return path.replace('/', '\\'); }
