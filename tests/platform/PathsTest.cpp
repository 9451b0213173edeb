#include "platform/Paths.h"
#include "tests/Printers.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

TEST(Paths, TakeBothSeparatorsAndDriveLetters) {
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
