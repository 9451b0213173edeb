#include "platform/Paths.h"
#include "platform/FileSearch.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QThread>

#include <sys/stat.h>
#include <unistd.h>

TEST(Paths, MayContainBothSeparatorsAndDriveLetters) {
    struct {
        const char *path, *folder, *name, *bare, *extension;
        bool absolute;
    } cases[] = {
        {"/home/me/main.c", "/home/me", "main.c", "main", ".c", true},
        {"C:\\p.d\\main", "C:\\p.d", "main", "main", "", true},
        {"C:\\main.c", "C:\\", "main.c", "main", ".c", true},
        {"/main.c", "/", "main.c", "main", ".c", true},
        {"src\\a.b.c", "src", "a.b.c", "a.b", ".c", false},
        {"main", "", "main", "main", "", false},
        {"\\\\server\\x.c", "\\\\server", "x.c", "x", ".c", true},
        {"", "", "", "", "", false},
    };
    for (auto &c : cases) {
        SCOPED_TRACE(c.path);
        EXPECT_EQ(FolderOf(c.path), c.folder);
        EXPECT_EQ(FileNameOf(c.path), c.name);
        EXPECT_EQ(BareNameOf(c.path), c.bare);
        EXPECT_EQ(ExtensionOf(c.path), c.extension);
        EXPECT_EQ(IsAbsolutePath(QString(c.path)), c.absolute);
    }
    EXPECT_EQ(WithExtension("C:\\p.d\\main", ".AERR"), "C:\\p.d\\main.AERR");
    EXPECT_TRUE(SameFile("C:\\P\\x\\..\\Main.c", "c:/p/main.c"));
    EXPECT_EQ(JoinPath("a/", "b"), "a/b");
    EXPECT_EQ(JoinPath("a", "/b"), "/b");
}

TEST(Paths, FindFileIgnoresLetterCaseInEveryFolder) {
    QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkpath("Library/CHIPLIB"));
    QFile file(folder.filePath("Library/CHIPLIB/Corvo01.COE"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    EXPECT_EQ(FindFile(folder.filePath("library\\ChipLib\\corvo01.coe")), file.fileName());
    EXPECT_EQ(FindFile(folder.filePath("library/other.coe")), QString());

    const QString twin = folder.filePath("Library/CHIPLIB/corvo01.coe");
    EXPECT_TRUE(SameFile(file.fileName(), twin));
    ASSERT_TRUE(file.copy(twin));
    EXPECT_FALSE(SameFile(file.fileName(), twin));
}

// If a zip file was packed in another time zone, its files can get a time in the future.
TEST(Paths, LatestFileIsFoundDespiteTimesInTheFuture) {
    QTemporaryDir folder;
    QFile old(folder.filePath("Demo.SCD"));
    const QString latest = folder.filePath("Demo.scd");
    ASSERT_TRUE(old.open(QIODevice::WriteOnly) &&
                old.setFileTime(QDateTime::currentDateTime().addSecs(6 * 3600), QFile::FileModificationTime));
    QThread::msleep(20); // the system measures times in steps of up to 10 ms
    ASSERT_TRUE(WriteFile(latest, "new"));
    EXPECT_EQ(TFileSearch().FindLatest(latest), latest);
}

TEST(Paths, SettingsAreCopiedIfTheProgramFolderIsReadOnly) {
    if (::geteuid() != 0) GTEST_SKIP() << "only root can act as several users";
    constexpr uid_t ann = 5001;
    const QTemporaryDir program, config;
    const QString common = program.filePath("default.ini"), own = config.filePath("Zentra_IDE/default.ini");
    ASSERT_TRUE(WriteFile(common, "[x]"));
    ASSERT_TRUE(::chmod(qPrintable(program.path()), 0755) == 0 &&
                ::chmod(qPrintable(config.path()), 0777) == 0);
    qputenv("ZENTRA_HOME", program.path().toUtf8());
    qputenv("XDG_CONFIG_HOME", config.path().toUtf8());
    const auto pathFor = [](uid_t user) {
        EXPECT_EQ(::setresuid(user, user, 0), 0);
        const QString path = SettingsPath("default.ini");
        EXPECT_EQ(::setresuid(0, 0, 0), 0);
        return path;
    };
    EXPECT_EQ(pathFor(0), common);
    EXPECT_EQ(pathFor(ann), own);
    EXPECT_EQ(ReadFile(own), QByteArray("[x]"));
    ASSERT_TRUE(WriteFile(own, "[y]"));
    EXPECT_EQ(pathFor(ann), own);
    EXPECT_EQ(ReadFile(own), QByteArray("[y]"));
    ASSERT_EQ(::chown(qPrintable(program.path()), ann, ann), 0); // the file itself still belongs to root
    EXPECT_EQ(pathFor(ann), own);
    ASSERT_EQ(::chown(qPrintable(common), ann, ann), 0);
    EXPECT_EQ(pathFor(ann), common);
    qunsetenv("ZENTRA_HOME");
    qunsetenv("XDG_CONFIG_HOME");
}
