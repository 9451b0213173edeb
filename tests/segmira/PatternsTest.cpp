#include "segmira/Patterns.h"

#include "platform/Files.h"
#include "segmira/Pictures.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

static TPatternFile Read(const QByteArray &content) {
    const QTemporaryDir folder;
    EXPECT_TRUE(WriteFile(folder.filePath("a.pat"), content));
    return ReadPatternFile(folder.filePath("a.pat"));
}

TEST(Patterns, PatternFilesAreReadOrRejected) {
    const struct {
        const char *Content;
        std::vector<std::pair<QSize, QByteArray>> Patterns;
        const char *Error;
    } cases[] = {
        {"PATTERN\nSIZE 3 2\n101\n010\n", {{{3, 2}, "101010"}}, ""},
        {"PATTERN of mine\r\n2\r\nsize 2,1\r\n11x\r\nSIZE=1*2\r\n1\r\n0\r\n",
         {{{2, 1}, "11"}, {{1, 2}, "10"}},
         ""},
        {"PATTERN\nSIZE 4 1\n11\n", {{{4, 1}, "1100"}}, ""},
        // A pattern that cannot be read still has a number, so the following patterns keep their numbers.
        {"PATTERN\nSIZE 4000000000 2\nSIZE 129 1\n1\nSIZE 5\nSIZE 1 1\n1\nSIZE 1 9\n1\n",
         {{{0, 0}, ""}, {{0, 0}, ""}, {{0, 0}, ""}, {{1, 1}, "1"}, {{0, 0}, ""}},
         ""},
        {"pattern\nSIZE 1 1\n1\n", {}, "Pattern file header error(pattern)"},
        {"PATTERN\n101\n", {}, "Can't find pattern in file"},
        {"", {}, "Pattern file header error()"},
    };
    for (const auto &[content, patterns, error] : cases) {
        const TPatternFile file = Read(content);
        EXPECT_EQ(file.Error.value_or(TMessageBox()).Text, error);
        ASSERT_EQ(file.Patterns.size(), patterns.size()) << content;
        for (size_t i = 0; i < patterns.size(); ++i) {
            EXPECT_EQ(file.Patterns[i].Size, patterns[i].first) << content << i;
            EXPECT_EQ(file.Patterns[i].Cells, patterns[i].second) << content << i;
        }
    }
    EXPECT_EQ(ReadPatternFile("/none.pat").Error.value().Text, "Pattern file \"/none.pat\" not found");
}

TEST(Patterns, PatternIsConvertedToBitmap) {
    const QByteArray bitmap = PatternBitmap({{3, 2}, "101010"});
    EXPECT_EQ(bitmap.size(), 66);
    EXPECT_EQ(bitmap.left(10), QByteArray("BM\x42\0\0\0\0\0\0\0", 10));
    EXPECT_EQ(bitmap.mid(62), QByteArray("\x40\0\xA0\0", 4)); // bits with the value 1 are white
    EXPECT_EQ(PatternBitmap({{17, 1}, QByteArray(17, '1')}).size(), 62 + 4);

    TPictures pictures;
    const int picture = pictures.Add(TPicture::FromPattern, bitmap);
    QByteArray dots;
    for (int i = 0; i < 6; ++i)
        dots += pictures.Find(picture)->IsDot({i % 3, i / 3}) ? '1' : '0';
    EXPECT_EQ(dots, "101010");
}

TEST(Pictures, IdenticalPicturesAreStoredOncePerKind) {
    const QByteArray bitmap = PatternBitmap({{1, 1}, "1"});
    TPictures pictures;
    EXPECT_EQ(pictures.Add(TPicture::FromFile, bitmap), 1);
    EXPECT_EQ(pictures.Add(TPicture::FromFile, bitmap), 1);
    EXPECT_EQ(pictures.Add(TPicture::FromPattern, bitmap), 2);
    EXPECT_EQ(pictures.Add(TPicture::FromFile, bitmap + "x"), 0); // longer than the header specifies
    EXPECT_EQ(pictures.Add(TPicture::FromFile, "BM"), 0);
    EXPECT_FALSE(pictures.Find(0) || pictures.Find(3) || pictures.Find(-1));
}
