#include "platform/Paths.h"

#include "platform/FileSearch.h"
#include "platform/Files.h"
#include "tools/common/Paths.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

#include <filesystem>

QString ProgramFolder() {
    QString home = qEnvironmentVariable("ZENTRA_HOME");
    return QDir(home.isEmpty() ? QCoreApplication::applicationDirPath() : home).absolutePath() + "/";
}

QString SettingsPath(const QString &name) {
    const QFileInfo common(ProgramFolder() + name), folder(ProgramFolder());
    if (folder.isWritable() && (common.isWritable() || !common.exists())) return common.filePath();
    const QDir own(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/Zentra_IDE");
    const QString path = own.filePath(name);
    if (own.mkpath(".") && !QFileInfo::exists(path))
        if (const auto content = ReadFile(common.filePath())) (void)WriteFile(path, *content);
    // If the copy could not be created, for example because the disk is full, the common settings are used,
    // which can at least be read.
    return QFileInfo::exists(path) || !common.isReadable() ? path : common.filePath();
}

QString FindFile(const QString &path) {
    const QString wanted = WithSlashes(path);
    return wanted.isEmpty() || QFileInfo::exists(wanted) ? wanted : TFileSearch().Find(wanted);
}

QString AsOnDisk(const QString &path) {
    const QString existing = FindFile(path);
    return existing.isEmpty() ? path : existing;
}

bool IsAbsolutePath(QStringView path) {
    if (path.isEmpty()) return false;
    return IsPathSeparator(path[0]) || (path.size() > 2 && path[1] == ':' && IsPathSeparator(path[2]));
}

QString FolderOf(const QString &path) { return path.left(FolderEnd(path)); }
QString FileNameOf(const QString &path) { return path.mid(FileNameStart(path)); }
QString ExtensionOf(const QString &path) { return path.mid(ExtensionStart(path)); }
QString BareNameOf(const QString &path) { return FileNameOf(WithExtension(path, {})); }

QString WithExtension(const QString &path, const QString &extension) {
    return path.left(ExtensionStart(path)) + extension;
}

QString JoinPath(const QString &folder, const QString &name) {
    if (folder.isEmpty() || IsAbsolutePath(name)) return name;
    return IsPathSeparator(folder.back()) ? folder + name : folder + "/" + name;
}

// Returns true if two absolute paths lead to existing files that are not the same file.
static bool AreDifferentFiles(const QString &a, const QString &b) {
    std::error_code none;
    return IsAbsolutePath(a) && QFileInfo::exists(a) && QFileInfo::exists(b) &&
           !std::filesystem::equivalent(QFile::encodeName(a).toStdString(),
                                        QFile::encodeName(b).toStdString(), none);
}

bool SameFile(const QString &a, const QString &b) {
    if (a == b) return true;
    const QString one = QDir::cleanPath(WithSlashes(a)), other = QDir::cleanPath(WithSlashes(b));
    return one.compare(other, Qt::CaseInsensitive) == 0 && (one == other || !AreDifferentFiles(one, other));
}

bool SameFolder(const QString &a, const QString &b) {
    if (a == b) return true;
    const QString realA = QFileInfo(a).canonicalFilePath(), realB = QFileInfo(b).canonicalFilePath();
    return realA.isEmpty() || realB.isEmpty() ? SameFile(a, b) : realA == realB;
}

QString WithSlashes(QString path) { return path.replace('\\', '/'); }
QString WithBackslashes(QString path) { return path.replace('/', '\\'); }
