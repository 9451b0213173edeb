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

// Each display has its own folder. So a user who has left the IDE open at work can start it again when he
// logs in from another computer. The name is a short hash, because the path of a socket cannot have more than
// 107 bytes.
static QString FolderName() {
    QString display = qEnvironmentVariable("DISPLAY", qEnvironmentVariable("WAYLAND_DISPLAY"));
    if (display.endsWith(".0")) display.chop(2);           // ":0.0" is the same display as ":0",
    if (display.startsWith("unix:")) display.remove(0, 4); // and so is "unix:0"
    return "/zentra-" + HashedFileName(display).left(8);
}

QString PrivateFolder() {
    const QString runtime = qEnvironmentVariable("XDG_RUNTIME_DIR"), name = FolderName();
    if (!runtime.isEmpty() && MakePrivate(runtime + name)) return runtime + name + "/";
    // The folder for temporary files is not used, because another user could create a folder with this name
    // in it first. The programs could then no longer find each other.
    QString cache = QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation);
    QDir().mkpath(cache);
    return MakePrivate(cache + name) ? cache + name + "/" : QString();
}

QString HashedFileName(const QString &text) {
    return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha1).toHex();
}
