#include "platform/FileVersion.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ProgramFile.h"

#include <QCoreApplication>
#include <QTemporaryDir>

TEST(FileVersion, ReadsTheVersionResource) {
    int count = 1;
    char name[] = "test", *arguments = name;
    QCoreApplication application(count, &arguments);
    EXPECT_TRUE(FileVersionOf(QCoreApplication::applicationFilePath()));

    QTemporaryDir folder;
    QString path = folder.filePath("tool.exe");
    QByteArray file = ProgramFile();
    ASSERT_TRUE(WriteFile(path, file));
    EXPECT_EQ(FileVersionOf(path), (std::array{2, 3, 5, 7}));

    EXPECT_FALSE(FileVersionOf(folder.filePath("missing.exe")));
    for (int size = 0; size < 0x2B8; size += 9) { // a truncated file has no version
        ASSERT_TRUE(WriteFile(path, file.left(size)));
        EXPECT_FALSE(FileVersionOf(path)) << size;
    }
}
