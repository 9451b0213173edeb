#include "platform/AtomicFileWriter.h"

#include <QFile>

#include <algorithm>
#include <cstring>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <vector>

namespace {

// An entry of a file's access control list (POSIX ACL), as Linux stores it. "Allowed" contains the rights of
// a user or group. "Id" is only used by User and Group.
struct TRight {
    enum TKind : quint16 { Owner = 1, User = 2, OwnGroup = 4, Group = 8, Others = 32 } Kind;
    quint16 Allowed;
    quint32 Id;
};
constexpr char RightsName[] = "system.posix_acl_access";
constexpr size_t HeadSize = 4;

// Adds an entry for the previous owner or group of a file, so that it keeps its rights.
void KeepByName(std::vector<TRight> &rights, TRight::TKind had, TRight::TKind named, quint32 id) {
    const auto former = std::ranges::find(rights, had, &TRight::Kind);
    const bool isNamed = std::ranges::any_of(
        rights, [=](const TRight &right) { return right.Kind == named && right.Id == id; });
    if (former != rights.end() && !isNamed) rights.insert(former + 1, {named, former->Allowed, id});
}

} // namespace

// Opens the temporary file, and gives it the owner, group and access rights of the old file. Only root can
// set any owner and group; other users can only choose groups that they belong to. If the file gets another
// group for this reason, this group has the same rights as all other users, because the old rights were meant
// for the previous group.
bool TAtomicFileWriter::open(OpenMode mode) {
    const QByteArray path = QFile::encodeName(fileName());
    struct stat old;
    const bool isThere = ::stat(path, &old) == 0;
    if (!QSaveFile::open(mode)) return false;
    if (!isThere) return true;
    ::fchown(handle(), old.st_uid, -1);
    ::fchown(handle(), -1, old.st_gid);
    struct stat now;
    if (::fstat(handle(), &now) != 0) return true;
    const bool hasGroup = now.st_gid == old.st_gid;

    char data[4096];
    const ssize_t size = ::getxattr(path, RightsName, data, sizeof data);
    if (size <= ssize_t(HeadSize)) {
        ::fremovexattr(handle(), RightsName); // the rights that the folder defines for new files
        ::fchmod(handle(), hasGroup ? old.st_mode & 0777 : (old.st_mode & 0707) | (old.st_mode & 07) << 3);
        return true;
    }
    std::vector<TRight> rights((size - HeadSize) / sizeof(TRight));
    std::memcpy(rights.data(), data + HeadSize, rights.size() * sizeof(TRight));
    if (now.st_uid != old.st_uid) KeepByName(rights, TRight::Owner, TRight::User, old.st_uid);
    if (!hasGroup) {
        KeepByName(rights, TRight::OwnGroup, TRight::Group, old.st_gid);
        const auto rightOf = [&](TRight::TKind kind) {
            return std::ranges::find(rights, kind, &TRight::Kind);
        };
        rightOf(TRight::OwnGroup)->Allowed = rightOf(TRight::Others)->Allowed;
    }
    QByteArray all(data, HeadSize);
    all.append(reinterpret_cast<const char *>(rights.data()), qsizetype(rights.size() * sizeof(TRight)));
    ::fsetxattr(handle(), RightsName, all, all.size(), 0);
    return true;
}

// Closes a copy of the handle, because network disks report only then that they are full.
bool TAtomicFileWriter::Store() { return flush() && ::close(::dup(handle())) == 0; }
