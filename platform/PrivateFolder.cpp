#include "platform/PrivateFolder.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QStandardPaths>

#include <sys/stat.h>
#include <unistd.h>

// Creates the folder if it is missing. Returns true if it belongs to this user and nobody else can enter it.
// This must be checked, because another user may already have created a folder or a link with this name.
static bool MakePrivate(const QString &folder) {
    QByteArray path = QFile::encodeName(folder);
    ::mkdir(path.constData(), 0700);
    struct stat info;
    return ::lstat(path.constData(), &info) == 0 && S_ISDIR(info.st_mode) && info.st_uid == ::geteuid() &&
           (info.st_mode & 077) == 0;
}

QString PrivateFolder() {
    QString runtime = qEnvironmentVariable("XDG_RUNTIME_DIR");
    if (!runtime.isEmpty() && MakePrivate(runtime + "/zentra")) return runtime + "/zentra/";
    // The folder for temporary files is not used, because another user could create "zentra" in it first. The
    // programs could then no longer find each other.
    QString cache = QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation);
    QDir().mkpath(cache);
    return MakePrivate(cache + "/zentra") ? cache + "/zentra/" : QString();
}

QString HashedFileName(const QString &text) {
    return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha1).toHex();
}
