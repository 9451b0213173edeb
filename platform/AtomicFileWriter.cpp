#include "platform/AtomicFileWriter.h"

#include <QFile>

#include <algorithm>
#include <cstring>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <vector>

namespace {

// The rights that a file gives to single users and further groups, as the system keeps them.
struct TRight {
    enum TKind : quint16 { Owner = 1, User = 2, OwnGroup = 4, Group = 8, Others = 32 } Kind;
    quint16 Allowed;
    quint32 Id;
};
constexpr char RightsName[] = "system.posix_acl_access";
constexpr size_t HeadSize = 4;

// Who had them as the file's owner or group keeps them by name.
void KeepByName(std::vector<TRight> &rights, TRight::TKind had, TRight::TKind named, quint32 id) {
    const auto former = std::ranges::find(rights, had, &TRight::Kind);
    const bool isNamed = std::ranges::any_of(
        rights, [=](const TRight &right) { return right.Kind == named && right.Id == id; });
    if (former != rights.end() && !isNamed) rights.insert(former + 1, {named, former->Allowed, id});
}

} // namespace

// Root gives a file to anybody, its owner to a group that he is in. What the group before might do is no
// business of another one: that gets the rights of all others.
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
        ::fremovexattr(handle(), RightsName); // those that the folder gives to new files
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

// Network disks tell that they are full when a file is closed.
bool TAtomicFileWriter::Store() { return flush() && ::close(::dup(handle())) == 0; }
