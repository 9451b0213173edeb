#include "ide/picc/PiccSearch.h"

#include "platform/Files.h"
#include "tests/Printers.h"

#include <QDir>
#include <QTemporaryDir>

TEST(PiccSearch, FindsProgramsInMatchingFolders) {
    QTemporaryDir root;
    for (const char *folder : {"9.83/bin/more", "9.83/.hidden/bin", "9.83/BIN", "9.83/include"})
        ASSERT_TRUE(QDir(root.path()).mkpath(folder));
    for (const char *file :
         {"9.83/bin/picc.exe", "9.83/bin/picc.txt", "9.83/bin/other.exe", "9.83/BIN/picc.exe"})
        ASSERT_TRUE(WriteFile(root.filePath(file), ""));
    QStringList programs, folders;
    FindFileRecursive(true, root.path(), programs, "/picc.exe", folders, "/bin");
    folders.sort();
    EXPECT_EQ(folders, QStringList({root.filePath("9.83/bin"), root.filePath("9.83/bin/more")}));
    EXPECT_TRUE(programs.isEmpty());
    FindFileRecursive(false, root.filePath("missing"), programs, "/picc.exe", folders, "/bin");
    EXPECT_EQ(programs, QStringList(root.filePath("9.83/bin/picc.exe")));
}

TEST(PiccSearch, SortsVersionsInEachFolder) {
    QTemporaryDir roots;
    QStringList expected, programs, folders;
    for (const char *root : {"second", "first"}) {
        for (const char *version : {"9.83", "9.60", "9.82", "9.81", "9.70"})
            ASSERT_TRUE(QDir(roots.path()).mkpath(QString(root) + "/" + version + "/bin"));
        for (const char *version : {"9.60", "9.70", "9.81", "9.82", "9.83"})
            expected << roots.filePath(QString(root) + "/" + version + "/bin");
        FindFileRecursive(true, roots.filePath(root), programs, "/picc.exe", folders, "/bin");
    }
    EXPECT_EQ(folders, expected);
}

TEST(PiccSearch, FindPiccReturnsFirstCompilerOfPaths) {
    QTemporaryDir root;
    const QString program = root.filePath("a/bin/picc"), other = root.filePath("other.exe");
    ASSERT_TRUE(QDir(root.path()).mkpath("a/bin") && WriteFile(program, "") && WriteFile(other, ""));
    qputenv("ZENTRA_HOME", root.path().toUtf8());
    const QString current = QDir::currentPath(); // may contain a folder "C:" that another user has created
    ASSERT_TRUE(QDir(root.path()).mkpath("C:/none/bin") && QDir::setCurrent(root.path()) &&
                WriteFile("C:/none/bin/picc.exe", ""));
    for (const QString &path : {program, root.filePath("a/bin"), root.filePath("a")})
        EXPECT_EQ(FindPicc({"C:/none", root.path(), path, other}), program) << path.toStdString();
    EXPECT_EQ(FindPicc({root.path()}), "");

    TPiccSearch search;
    search.FindCompiler();
    EXPECT_EQ(search.m_PiccExeList, QStringList());
    ASSERT_TRUE(WriteFile(root.filePath("Picc.ini"), "[PICC]\nFolders=C:\\none; a; b\n"));
    const QString trap = root.filePath("a/DAT/other/bin");  // any user can create a program here
    const QString second = root.filePath("b/dat/picc/bin"); // this "dat" does not belong to a compiler
    for (const QString &folder : {trap, second})
        ASSERT_TRUE(QDir(folder).mkpath(".") && WriteFile(folder + "/picc", ""));
    search.FindCompiler();
    EXPECT_EQ(search.m_PiccExeList, QStringList({program, second + "/picc"}));
    EXPECT_EQ(KnownCompilers({root.filePath("a/../other.exe")}),
              QStringList({program, second + "/picc", other}));
    EXPECT_EQ(FindPicc({"a"}), program); // relative to the program folder, not to the current folder
    QDir::setCurrent(current);
    qunsetenv("ZENTRA_HOME");
}
