#include "platform/Files.h"
#include "platform/Xml.h"
#include "tests/Printers.h"

#include <QFileInfo>
#include <QLocale>
#include <QTemporaryDir>

#include <cerrno>
#include <csignal>
#include <grp.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

TEST(TextEncoding, IsDetectedAndKept) {
    struct {
        QByteArray content;
        unsigned language;
        QByteArray encoding;
        QString text;
    } cases[] = {
        {"plain\r\nmixed\n", 0, "UTF-8", "plain\r\nmixed\n"},
        {"\xE4\xB8\xAD", 1, "UTF-8", u"中"_qs},
        {"\xEF\xBB\xBFx", 0, "UTF-8 BOM", "x"},
        {QByteArray("\xFF\xFE\x2D\x4E", 4), 0, "UTF-16LE", u"中"_qs},
        {"\xD6\xD0\xB9\xFA", 1, "GB18030", u"中国"_qs},
        {"\xA4\xA4", 2, "Big5", u"中"_qs},
        {"caf\xE9 \x80", 0, "windows-1252", u"café €"_qs},
        {"cut \xE9", 0, "windows-1252", u"cut é"_qs},
        {"\xFF\xFE!", 0, "windows-1252", u"ÿþ!"_qs},
        {"\x81\xFF\xFF", 1, "windows-1252", QString::fromLatin1("\x81\xFF\xFF")},
        {"\xC4\xA3\xCA\xBD", 1, "GB18030", u"模式"_qs},             // also valid UTF-8
        {"\xCD\xA3\xD6\xB9 \xCA\xB1", 1, "GB18030", u"停止 时"_qs}, // also valid UTF-8
        {"\xB5\xC6" + QByteArray("\xD7\xB4\xCC\xAC\n").repeated(8), 1, "GB18030",
         u"灯"_qs + u"状态\n"_qs.repeated(8)},
        {"caf\xC3\xA9", 1, "UTF-8", u"café"_qs},
        {"10 \xCE\xBCs", 1, "UTF-8", u"10 μs"_qs},
        {"10 \xCE\xBC\xCE\xA9", 1, "UTF-8", u"10 μΩ"_qs},
        {"\xCA\xFD\xC2\xEB\xB9\xDC", 2, "GB18030", u"数码管"_qs}, // also valid Big5
        {"\xB9\xD8\xB1\xD5\xB7\xE4\xC3\xF9\xC6\xF7", 2, "GB18030", u"关闭蜂鸣器"_qs},
        {"\xA6\xB3\xA4\xE9\xAB\xC8", 2, "Big5", u"有日客"_qs},
        {"\xC6\xA1\xB1\xA1\xB9\xD2", 2, "Big5", u"\uF6B1情境"_qs},      // begins with a ① of Big5-HKSCS
        {"\xD6\xD0\xB9\xFA \xD6\n", 1, "GB18030", u"中国 \uF8A6\n"_qs}, // the last character is incomplete
        {"\xB4y\xADz\n\xFF", 2, "Big5", u"描述\n\uF8F8"_qs},            // some editors append this byte
        {"\xAD\x70\xBC\xC6\xBE\xB9\n\xE5\x8F\x96\n", 2, "Big5",
         u"計數器\n\uF8B5\uF85F\uF866\n"_qs}, // one line is in UTF-8
        {u"读取按键状态"_qs.toUtf8() + "\xE4\n", 0, "incomplete UTF-8", u"读取按键状态\uF8B4\n"_qs},
        {u"한글 ภาษาไทย"_qs.toUtf8() + "\xE4\n", 0, "incomplete UTF-8", u"한글 ภาษาไทย\uF8B4\n"_qs},
        {QByteArray("\xD7\xB4\xCC\xAC\n").repeated(8) + "\xD6\n", 1, "GB18030",
         u"状态\n"_qs.repeated(8) + u"\uF8A6\n"_qs},
        {"\xEF\xA2\xB4", 0, "UTF-8", u"\uF8B4"_qs}, // a valid file may contain the same character
    };
    for (auto &c : cases) {
        TEncodedText text = DecodeText(c.content, c.language);
        EXPECT_EQ(text.Encoding, c.encoding);
        EXPECT_EQ(text.Text, c.text);
        EXPECT_EQ(EncodeText(text), c.content);
    }
    EXPECT_FALSE(EncodeText({u"中"_qs, "windows-1252"}));
    // The byte of the incomplete character and the letter would become one character.
    EXPECT_FALSE(EncodeText({u"中国 \uF8A6a"_qs, "GB18030"}));
    // The user has joined two lines, and with them the two parts of a character.
    EXPECT_EQ(EncodeText({u"\uF8B4\uF888\uF87D"_qs, "incomplete UTF-8"}), u"中"_qs.toUtf8());
}

// Even if the IDE is set to English, a source file may contain Chinese comments: it may be older than this
// setting, or come from another country.
TEST(TextEncoding, ChineseIsDetectedIfTheLanguageIsEnglish) {
    const struct {
        const char *Locale;
        QString Text;
        QByteArray Encoding;
    } cases[] = {
        {"zh_CN", u"开"_qs, "GB18030"},
        {"zh_CN", u"│键│值│ 5 kΩ"_qs, "GB18030"},
        {"zh_CN", u"// 記憶體"_qs, "Big5"},
        {"zh_CN", u"╔═══╗\n║LED║\n╚═══╝"_qs, "GB18030"},
        {"en_US", u"// ★★★★ LED ★★★★"_qs, "GB18030"},
        {"zh_TW", u"開"_qs, "Big5"},
        {"en_US", u"中国"_qs, "GB18030"},
        {"en_US", u"i = 0; // 跑馬燈\nj = 1; // 延時 10 ms"_qs, "Big5"},
        {"en_US", u"i = 0; // 流水灯\nj = 1; // 文档"_qs, "GB18030"},
        {"en_US", u"configuração, FUNÇÃO"_qs, "windows-1252"},
        {"en_US", u"TÄMÄN; 5 µs, 20 °C ±½ K"_qs, "windows-1252"},
        {"en_US", u"³¹czy po³o¿enie"_qs, "windows-1252"},            // Polish text in another code page
        {"en_US", u"ÉÍÍÍÍÍÍÍÍÍÍ»\nÈÍÍÍÍÍÍÍÍÍÍ¼"_qs, "windows-1252"}, // a box made of DOS line characters
    };
    for (auto &c : cases) {
        QLocale::setDefault(QLocale(c.Locale));
        const QByteArray source = EncodeText({c.Text, c.Encoding}).value();
        EXPECT_EQ(DecodeText(source, 0).Text, c.Text);
        EXPECT_EQ(DecodeText(source, OwnFile).Encoding, "windows-1252");
    }
    QLocale::setDefault(QLocale::system());
}

TEST(WriteFile, ReportsFailuresAndRefusesPipes) {
    QTemporaryDir folder;
    QString path = folder.filePath("a.txt");
    ASSERT_TRUE(WriteFile(path, "old"));
    EXPECT_EQ(ReadFile(path), QByteArray("old"));
    EXPECT_FALSE(WriteFile(folder.filePath("missing/a.txt"), "new"));
    EXPECT_FALSE(ReadFile(folder.filePath("b.txt")));
    ASSERT_TRUE(QFile::link("/dev/null", folder.filePath("device"))); // reading a device may never end
    EXPECT_FALSE(ReadFile(folder.filePath("device")));
    EXPECT_FALSE(WriteFile("/dev/full", "new"));
    EXPECT_FALSE(QFileInfo("/dev/full").isFile());
    ASSERT_EQ(mkfifo(qPrintable(folder.filePath("pipe")), 0600), 0); // nobody reads from it
    EXPECT_FALSE(WriteFile(folder.filePath("pipe"), "new"));
}

TEST(WriteFile, KeepsTheOldFileIfTheDiskIsFull) {
    QTemporaryDir folder;
    const QString path = folder.filePath("a.txt");
    ASSERT_TRUE(WriteFile(path, "old"));
    // A limit of four bytes for each file has the same effect as a full disk.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{4, before.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const bool isWritten = WriteFile(path, "new text");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_FALSE(isWritten);
    EXPECT_EQ(ReadFile(path), QByteArray("old"));
}

// Replaces the system's function, so that a test can simulate a disk that fails while it stores the data.
static int SyncError = 0;
extern "C" int fdatasync(int) {
    errno = SyncError;
    if (errno == EINTR) SyncError = 0; // a signal only interrupts one call
    return errno ? -1 : 0;
}

TEST(WriteFile, KeepsTheOldFileIfTheDiskCannotStoreTheNewOne) {
    const QTemporaryDir folder;
    const QString a = folder.filePath("a.txt"), b = folder.filePath("b.txt");
    // ENODATA means a bad sector, and EINVAL that the disk does not support fdatasync().
    const struct {
        int Error;
        bool IsWritten;
    } cases[] = {{EIO, false}, {ENODATA, false}, {EINVAL, true}, {EINTR, true}};
    for (const auto &c : cases) {
        ASSERT_EQ(WriteFilesTogether({{a, "old"}, {b, "old"}}), "");
        SyncError = c.Error;
        const bool isWritten = WriteFile(a, "new"), areWritten = WriteFilesTogether({{b, "new"}}).isEmpty();
        SyncError = 0;
        EXPECT_EQ(isWritten, c.IsWritten) << c.Error;
        EXPECT_EQ(areWritten, c.IsWritten) << c.Error;
        for (const QString &path : {a, b})
            EXPECT_EQ(ReadFile(path), QByteArray(c.IsWritten ? "new" : "old")) << c.Error;
    }
}

// Only root can change the owner of a file. Other users can only choose a group that they belong to.
TEST(WriteFile, KeepsOwnerGroupAndAccessRights) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can act as several users";
    constexpr uid_t ann = 5001, ben = 5002;
    constexpr gid_t common = 6001, closed = 6002;
    // forBen is the access control list that "setfacl -m u:5002:rw" creates. forAnn is the same list after
    // ben has saved one of ann's files: it then also has entries for ann and the old group.
    const auto forBen = QByteArray::fromHex("02000000 01000600ffffffff 020006008a130000 04000400ffffffff"
                                            "10000600ffffffff 20000000ffffffff"),
               forAnn = QByteArray::fromHex("02000000 01000600ffffffff 0200060089130000 020006008a130000"
                                            "04000000ffffffff 0800040072170000 10000600ffffffff"
                                            "20000000ffffffff");
    const struct {
        uid_t Saver, Owner;
        gid_t Group;
        mode_t Mode;
        QByteArray Rights;
        const char *After;
        QByteArray RightsAfter;
    } cases[] = {
        {0, ann, common, 0640, {}, "5001:6001 640", {}},
        {ben, ann, common, 0664, {}, "5002:6001 664", {}},
        {ben, ben, closed, 0664, {}, "5002:5002 644", {}}, // the new group gets the rights of other users
        {0, ann, closed, 0660, forBen, "5001:6002 660", forBen},
        {ben, ann, closed, 0660, forBen, "5002:5002 660", forAnn}, // the old owner may still write
    };
    const QTemporaryDir folder;
    const QByteArray path = folder.filePath("a.txt").toUtf8();
    ASSERT_EQ(::chmod(qPrintable(folder.path()), 0777), 0);
    ASSERT_EQ(::setgroups(1, &common), 0);
    // New files in this folder get an access control list, which must not replace the rights of the old file.
    ::setxattr(qPrintable(folder.path()), "system.posix_acl_default", forBen, forBen.size(), 0);
    for (const auto &[saver, owner, group, mode, rights, after, rightsAfter] : cases) {
        const char *const acl = "system.posix_acl_access";
        QFile::remove(path);
        ASSERT_TRUE(WriteFile(path, "old"));
        ::removexattr(path, acl);
        ASSERT_TRUE(::chown(path, owner, group) == 0 && ::chmod(path, mode) == 0);
        // Some disks do not support access control lists.
        if (!rights.isEmpty() && ::setxattr(path, acl, rights, rights.size(), 0) != 0) continue;
        ASSERT_TRUE(::setegid(saver) == 0 && ::seteuid(saver) == 0);
        const bool isWritten = WriteFile(path, "new");
        ASSERT_TRUE(::seteuid(0) == 0 && ::setegid(0) == 0);
        EXPECT_TRUE(isWritten);
        struct stat now;
        ASSERT_EQ(::stat(path, &now), 0);
        EXPECT_EQ(QString::asprintf("%u:%u %o", now.st_uid, now.st_gid, now.st_mode & 0777), after);
        QByteArray kept(200, 0);
        kept.resize(std::max<ssize_t>(::getxattr(path, acl, kept.data(), kept.size()), 0));
        EXPECT_EQ(kept, rightsAfter);
    }
}

TEST(Xml, Gb2312MeansTheWindowsCodePage) {
    const QByteArray content = "<?xml version='1.0' encoding='gb2312'?><a>\xD6\xEC\xE9\x46</a>";
    const auto document = ReadXml(content);
    ASSERT_TRUE(document);
    EXPECT_EQ(document->documentElement().text(), u"朱镕"_qs);
}

TEST(Xml, DocumentsWithTooManyLevelsAreRejected) {
    const auto nested = [](int levels) {
        return ReadXml(QByteArray("<a>").repeated(levels) + QByteArray("</a>").repeated(levels)).has_value();
    };
    EXPECT_TRUE(nested(100));
    EXPECT_FALSE(nested(10000));
}
