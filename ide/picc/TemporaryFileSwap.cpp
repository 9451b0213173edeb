#include "ide/picc/TemporaryFileSwap.h"

#include "ide/picc/PiccSearch.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QDataStream>
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QThread>

#include <list>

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

// Returns true if an existing file is in a subfolder of the installation folder, and not only a link to a
// file somewhere else. All users may be able to write to "include" and "dat", and could put links to another
// user's files into these subfolders. They cannot replace "include" itself, so it may be a link.
static bool IsInFolder(const QString &folder, const QString &path) {
    const QString subfolder = path.left(path.indexOf('/', folder.size()));
    return path.startsWith(folder) &&
           QFileInfo(path).canonicalFilePath().startsWith(QFileInfo(subfolder).canonicalFilePath() + "/");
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
    const auto content = ReadFile(recordPath);
    if (!content) return QFileInfo::exists(recordPath) ? recordPath : QString();
    TRecord record;
    QDataStream stream(*content);
    stream >> record;
    if (stream.status() != QDataStream::Ok) return recordPath;
    for (auto file = record.begin(); file != record.end(); ++file) {
        const QString path = QDir::cleanPath(folder + file.key());
        if (!folder.isEmpty() && !IsShared(path.mid(folder.size()))) continue;
        if (!IsInFolder(folder, path) || ReadFile(path) != file->Replacement) continue;
        if (!(file->HadOriginal ? WriteFile(path, file->Original) : QFile::remove(path))) return path;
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
        m_FailedFile = AsOnDisk(m_Folder + file.key());
        const auto replacement = ReadFile(file.value()), original = ReadFile(m_FailedFile);
        if (!original && QFileInfo::exists(m_FailedFile)) return false;
        if (!replacement || replacement == original) continue;
        if (original ? !IsInFolder(m_Folder, m_FailedFile) : !RemoveDanglingLink(m_FailedFile)) return false;
        record[m_FailedFile.mid(m_Folder.size())] = {original.has_value(), original.value_or(QByteArray()),
                                                     *replacement};
    }
    m_FailedFile.clear();
    if (record.isEmpty()) return true;
    m_FailedFile = m_Record;
    if (!RemoveDanglingLink(m_Record) || !WriteFile(m_Record, Content(record)) ||
        ReadFile(m_Record) != Content(record))
        return false;
    // Allows all users to read the record. If this build is interrupted, the IDE of another user may have to
    // restore the files.
    QFile::setPermissions(m_Record, QFile::permissions(m_Record) | QFile::ReadGroup | QFile::ReadOther);
    for (auto file = record.begin(); file != record.end(); ++file) {
        m_FailedFile = m_Folder + file.key();
        if (!WriteFile(m_FailedFile, file->Replacement)) return false;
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
