#include "platform/PrivateFolder.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QStandardPaths>

#include <sys/stat.h>
#include <unistd.h>

// Someone else may have made a folder or a link of that name first, so its owner and rights are looked at.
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
    // Not the temporary folder: there anybody could take the name first and keep the programs apart.
    QString cache = QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation);
    QDir().mkpath(cache);
    return MakePrivate(cache + "/zentra") ? cache + "/zentra/" : QString();
}

QString HashedFileName(const QString &text) {
    return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha1).toHex();
}
