#include "ide/picc/TemporaryFileSwap.h"

#include "ide/picc/PiccSearch.h"
#include "platform/AtomicFileWriter.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QDataStream>
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QThread>
#include <QUuid>

#include <cstdio>
#include <fcntl.h>
#include <list>
#include <sys/stat.h>

// A replaced file. Its new content is recorded as well, so that RestoreFrom() can detect whether another
// program has changed the file in the meantime.
struct TSwappedFile {
    bool HadOriginal = false; // false if the file did not exist before
    QByteArray Original, Replacement;
};
using TRecord = QMap<QString, TSwappedFile>; // the keys are paths relative to the installation folder

static QDataStream &operator<<(QDataStream &stream, const TSwappedFile &file) {
    return stream << file.HadOriginal << file.Original << file.Replacement;
}
static QDataStream &operator>>(QDataStream &stream, TSwappedFile &file) {
    return stream >> file.HadOriginal >> file.Original >> file.Replacement;
}

static QByteArray Content(const TRecord &record) {
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    stream << record;
    return content;
}

// All users may be able to write to the compiler's folders "include" and "dat". There, another user could
// replace a file by a link to somebody's private file at any moment, even while the IDE is using it. So the
// following two functions never read or write through a link.

// Like ReadFile(), but also returns nothing if the path is a link, or if the file is so large that the memory
// could run out.
static std::optional<QByteArray> ReadSharedFile(const QString &path) {
    constexpr off_t largest = 64 << 20; // the real files are much smaller
    // O_NONBLOCK does not wait if the file is a pipe.
    const int handle = ::open(QFile::encodeName(path), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    struct stat info;
    QFile file;
    if (handle < 0 || !file.open(handle, QIODevice::ReadOnly, QFile::AutoCloseHandle) ||
        ::fstat(handle, &info) != 0 || !S_ISREG(info.st_mode) || info.st_size > largest)
        return {};
    QByteArray content = file.readAll();
    if (file.error() != QFileDevice::NoError) return {};
    return content;
}

// Like WriteFile(), but replaces a link. "added" contains access rights that the old file may not have.
static bool WriteSharedFile(const QString &path, const QByteArray &content, QFile::Permissions added = {}) {
    const QString fresh = path + "." + QUuid::createUuid().toString(QUuid::Id128);
    TAtomicFileWriter file(fresh);
    if (!file.open(QIODevice::WriteOnly)) return false;
    file.CopyRights(path);
    if (added) file.setPermissions(file.permissions() | added);
    if (file.write(content) != content.size() || !file.commit()) return false;
    if (::rename(QFile::encodeName(fresh), QFile::encodeName(path)) == 0) return true;
    QFile::remove(fresh);
    return false;
}

// If the path is a link to another file in the same folder, returns the path of that file.
static QString WithoutLink(const QString &path) {
    const QFileInfo real(QFileInfo(path).canonicalFilePath());
    const QString folder = FolderOf(path);
    return real.exists() && SameFolder(real.path(), folder) ? JoinPath(folder, real.fileName()) : path;
}

// Returns true if the path of a file, relative to the installation folder, is directly in "include" or "dat".
static bool IsShared(const QString &path) {
    const QString folder = FolderOf(path).toLower();
    return folder == "include" || folder == "dat";
}

// Restores the original files and deletes the record. Returns the path of the first file that could not be
// read or written, or "" if there was no error. Files that another program has changed in the meantime are
// not restored. If the record is in the installation folder "folder", another user could have forged it. So
// files outside of "include" and "dat" are ignored, such as the compiler itself.
static QString RestoreFrom(const QString &recordPath, const QString &folder) {
    const auto content = ReadSharedFile(recordPath);
    if (!content) return QFileInfo::exists(recordPath) ? recordPath : QString();
    TRecord record;
    QDataStream stream(*content);
    stream >> record;
    if (stream.status() != QDataStream::Ok) return recordPath;
    for (auto file = record.begin(); file != record.end(); ++file) {
        const QString path = WithoutLink(folder + file.key());
        if (!folder.isEmpty() && !IsShared(file.key())) continue;
        if (ReadSharedFile(path) != file->Replacement) continue;
        if (!(file->HadOriginal ? WriteSharedFile(path, file->Original) : QFile::remove(path))) return path;
    }
    return QFile::remove(recordPath) ? QString() : recordPath;
}

TTemporaryFileSwap::TTemporaryFileSwap(const QString &compiler)
    : m_Folder(QDir::cleanPath(FolderOf(BinFolderOf(compiler))) + "/"),
      m_Record(AsOnDisk(m_Folder + "dat") + "/ZentraFiles.sav") {}

bool TTemporaryFileSwap::Reserve(int timeLimitMs, const std::function<void()> &whileWaiting) {
    const QDeadlineTimer limit(timeLimitMs);
    const QString lock = WithExtension(m_Record, ".lock");
    m_IsReserved = m_Lock.TryLock(lock);
    while (!m_IsReserved && !limit.hasExpired()) {
        if (whileWaiting) whileWaiting();
        QThread::msleep(20);
        m_IsReserved = m_Lock.TryLock(lock);
    }
    return m_IsReserved;
}

bool TTemporaryFileSwap::Replace(const QMap<QString, QString> &files) {
    if (!Restore()) return false;
    TRecord record;
    for (auto file = files.begin(); file != files.end(); ++file) {
        m_FailedFile = WithoutLink(AsOnDisk(m_Folder + file.key()));
        const auto replacement = ReadFile(file.value()), original = ReadSharedFile(m_FailedFile);
        if (!original && QFileInfo::exists(m_FailedFile)) return false;
        if (!replacement || replacement == original) continue;
        record[m_FailedFile.mid(m_Folder.size())] = {original.has_value(), original.value_or(QByteArray()),
                                                     *replacement};
    }
    m_FailedFile.clear();
    if (record.isEmpty()) return true;
    m_FailedFile = m_Record;
    // All users may read the record. If this build is interrupted, the IDE of another user may have to
    // restore the files.
    if (!WriteSharedFile(m_Record, Content(record), QFile::ReadGroup | QFile::ReadOther) ||
        ReadSharedFile(m_Record) != Content(record))
        return false;
    for (auto file = record.begin(); file != record.end(); ++file) {
        m_FailedFile = m_Folder + file.key();
        if (!WriteSharedFile(m_FailedFile, file->Replacement)) return false;
    }
    m_FailedFile.clear();
    return true;
}

bool TTemporaryFileSwap::Restore() {
    if (m_IsReserved) m_FailedFile = RestoreFrom(m_Record, m_Folder);
    return m_FailedFile.isEmpty();
}

void RestoreSwappedFiles(const QStringList &compilers) {
    std::list<TTemporaryFileSwap> reserved;
    bool isAnyInUse = false;
    for (const QString &compiler : compilers)
        if (!reserved.emplace_back(compiler).Reserve(0)) isAnyInUse = true;
    if (!isAnyInUse) RestoreFrom(ProgramFolder() + "PiccFiles.sav", {}); // the record of earlier IDE versions
}
