#include "platform/AtomicFileWriter.h"

#include <QFile>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <vector>

namespace {

// An entry of a file's access control list (POSIX ACL), in the format that Linux uses to store it. Allowed
// contains the access rights (4: read, 2: write, 1: execute). Id is the number of the user or group, and is
// only valid for the kinds User and Group.
struct TAclEntry {
    enum TKind : quint16 { Owner = 1, User = 2, OwnGroup = 4, Group = 8, Others = 32 } Kind;
    quint16 Allowed;
    quint32 Id;
};
constexpr char AclAttribute[] = "system.posix_acl_access";
constexpr size_t AclHeaderSize = 4;

// Adds an entry that gives the file's previous owner or group the same rights as before. "id" is the number
// of this user or group. "unnamed" and "named" are Owner and User, or OwnGroup and Group.
void KeepByName(std::vector<TAclEntry> &entries, TAclEntry::TKind unnamed, TAclEntry::TKind named,
                quint32 id) {
    const auto previous = std::ranges::find(entries, unnamed, &TAclEntry::Kind);
    const bool isNamed = std::ranges::any_of(
        entries, [=](const TAclEntry &entry) { return entry.Kind == named && entry.Id == id; });
    if (previous != entries.end() && !isNamed) entries.insert(previous + 1, {named, previous->Allowed, id});
}

} // namespace

bool TAtomicFileWriter::open(OpenMode mode) {
    if (!QSaveFile::open(mode)) return false;
    CopyRights(fileName());
    return true;
}

// Only root can set any owner and group; other users can only choose a group that they belong to. If the old
// group cannot be set, the new group only gets the rights of all other users, because the old group's rights
// were not meant for it.
void TAtomicFileWriter::CopyRights(const QString &oldFile) {
    const QByteArray path = QFile::encodeName(oldFile);
    struct stat old, now;
    if (::stat(path, &old) != 0) return;
    ::fchown(handle(), old.st_uid, -1);
    ::fchown(handle(), -1, old.st_gid);
    if (::fstat(handle(), &now) != 0) return;
    const bool keepsGroup = now.st_gid == old.st_gid;

    char data[4096];
    const ssize_t size = ::getxattr(path, AclAttribute, data, sizeof data);
    if (size <= ssize_t(AclHeaderSize)) {
        // The old file has no access control list, but the new one may have inherited a list from its folder.
        ::fremovexattr(handle(), AclAttribute);
        const mode_t others = old.st_mode & S_IRWXO;
        const mode_t asGroup = others << 3; // the same rights for the group
        const mode_t group = keepsGroup ? old.st_mode & S_IRWXG : asGroup;
        ::fchmod(handle(), (old.st_mode & S_IRWXU) | group | others);
        return;
    }
    std::vector<TAclEntry> entries((size - AclHeaderSize) / sizeof(TAclEntry));
    std::memcpy(entries.data(), data + AclHeaderSize, entries.size() * sizeof(TAclEntry));
    if (now.st_uid != old.st_uid) KeepByName(entries, TAclEntry::Owner, TAclEntry::User, old.st_uid);
    if (!keepsGroup) {
        KeepByName(entries, TAclEntry::OwnGroup, TAclEntry::Group, old.st_gid);
        const auto entryOf = [&](TAclEntry::TKind kind) {
            return std::ranges::find(entries, kind, &TAclEntry::Kind);
        };
        entryOf(TAclEntry::OwnGroup)->Allowed = entryOf(TAclEntry::Others)->Allowed;
    }
    QByteArray all(data, AclHeaderSize);
    all.append(reinterpret_cast<const char *>(entries.data()), qsizetype(entries.size() * sizeof(TAclEntry)));
    ::fsetxattr(handle(), AclAttribute, all, all.size(), 0);
}

// Network disks do not report that they are full until a file handle is closed. This function closes a copy
// of the handle, because commit() still needs the original.
//
// USB sticks and other local disks do not report errors until the data is written to them. QSaveFile ignores
// these errors, and would replace the old file with a file whose content is lost. This function only ignores
// the errors which mean that the disk does not support fdatasync().
bool TAtomicFileWriter::Store() {
    if (!flush() || ::close(::dup(handle())) != 0) return false;
    const auto result = TEMP_FAILURE_RETRY(::fdatasync(handle())); // tries again if a signal interrupts it
    return result == 0 || errno == EINVAL || errno == ENOSYS || errno == EOPNOTSUPP;
}
