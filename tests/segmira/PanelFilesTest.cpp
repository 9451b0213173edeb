#include "segmira/PanelFiles.h"

#include "segmira/LcdMemory.h"
#include "tests/TestFolder.h"

#include <random>

namespace {

const LcdChipInfo Corvo07{0, "Corvo07", 20, 8, 0x20, 0}, Corvo01{0, "Corvo01", 20, 4, 0x20, 0};

class PanelFiles : public testing::Test, protected TTestFolder {
protected:
    // Writes a file with this content and reads it as a panel. Returns the error message, or "".
    QString Read(const QString &name, const QByteArray &content, const LcdChipInfo &chip = Corvo07) {
        return ReadPanel(Write(name, content), chip, 12, Panel).value_or(TMessageBox()).Text;
    }

    TPanel Panel;
};

QString Text(const PanelComponent &c) {
    return QString("%1 %2 %3 %4 %5 %6").arg(c.Seg).arg(c.Com).arg(c.X).arg(c.Y).arg(c.Pattern).arg(c.Bitmap);
}

} // namespace

TEST_F(PanelFiles, ValidLinesBecomeComponents) {
    const struct {
        const char *Line, *Component;
    } cases[] = {
        {"c6 3 24 36 2 4", "105 3 24 36 2 4"},
        {"c51 0 1 2 3 4", "150 0 1 2 3 4"},
        {"c2147483647 0 1 2 3 4", "98 0 1 2 3 4"},
        {"12 3 40 16 7", "12 3 40 16 7 0"},
        {"12 3 40 16 -2", "12 3 40 16 0 0"},
        {"x 1 2 3 4 5", "1 2 3 4 5 0"},
        {"1  2 -3 4 40 6 7  ", "1 2 -3 4 11 7"},
        {"; 1 2 3 4 5", nullptr},
        {"* 1 2 3 4 5", nullptr},
        {"", nullptr},
        {"1 2 3", nullptr},
        {"a line of words alone", nullptr},
    };
    for (const auto &[line, component] : cases)
        for (const char *end : {"", "\n", "\r\n"}) {
            EXPECT_EQ(Read("a.lcd", QByteArray("corvo07V0.10\r\n") + line + end), "");
            ASSERT_EQ(Panel.Components.size(), component ? 1u : 0u) << line;
            if (component) {
                EXPECT_EQ(Text(Panel.Components[0]), component);
            }
        }
}

TEST_F(PanelFiles, RejectedFilesDoNotChangePanel) {
    const QByteArray head = "Corvo07V0.10\n", line = "1 2 3 4 5 1\n";
    ASSERT_EQ(Read("a.lcd", head + line), "");
    EXPECT_TRUE(Read("b.lcd", "Corvo01V0.10\n").startsWith("Bad Format (file=Corvo01V,sign=Corvo07V0.10)"));
    EXPECT_TRUE(Read("b.lcd", "").startsWith("Bad Format"));
    // Panels of Pixmira are always rejected. If the chip's name is long, the first line does not show the
    // difference, because only its first 8 characters are compared. But panels of Pixmira contain commas.
    const LcdChipInfo longName{0, "Corvo07_LCD", 20, 8, 0x20, 0};
    EXPECT_TRUE(Read("b.lcd", "Corvo07_LCD\r\n0, 0, 64, 60, 0\r\n", longName).startsWith("Bad Format"));
    EXPECT_TRUE(Read("b.lcd", head + line.repeated(2049)).contains("2048"));
    EXPECT_EQ(ReadPanel(File("none.lcd"), Corvo07, 12, Panel).value().Text, "Open failed");
    ASSERT_TRUE(WriteFile(File("B.LBF"), QByteArray("\x01\0\x02\0\x01\0\x01\0\x01\0\xFF\xFF\xFF\x7F", 14)));
    EXPECT_TRUE(Read("b.lcd", head).startsWith("Bad Format"));
    EXPECT_EQ(Panel.Components.size(), 1u);
}

TEST_F(PanelFiles, SaveReplacesAllFilesOrNone) {
    Panel.Pictures.Add(TPicture::FromPattern, PatternBitmap({{3, 2}, "101010"}));
    Panel.Components = {{3, 1, 0, 0, 0, 1}, {105, 2, 24, 36, 2, 1}, {1, 2, 5, 5, 0, 1}, {1, 0, 5, -5, 0, 1}};
    Panel.Selected = 2;
    Panel.Components[0].InBlock = true;
    Panel.Sort();
    EXPECT_EQ(Panel.Selected, 1);
    EXPECT_TRUE(Panel.Components[2].InBlock);
    for (const char *name : {"panel.lcd", "Panel.cfg"})
        ASSERT_TRUE(WriteFile(File(name), "old"));
    EXPECT_EQ(PanelFileName(File("PANEL")), File("panel.lcd"));
    EXPECT_EQ(PanelFileName(File("new.x")), File("new.LCD"));
    ASSERT_FALSE(WritePanel(File("panel.lcd"), Corvo07, Panel));
    EXPECT_EQ(Content("panel.lcd"), "Corvo07V0.10\r\n1 0 5 -5 0 1\r\n1 2 5 5 0 1\r\n3 1 0 0 0 1\r\n"
                                    "c6 2 24 36 2 1\r\n");
    EXPECT_EQ(Content("Panel.cfg"), "Corvo07V0.10\r\n1 0\r\n1 2\r\n3 1\r\nc6 2\r\n");
    EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files).size(), 3);

    // If one of the files cannot be written, none of them is changed.
    QFile::remove(File("Panel.cfg"));
    ASSERT_TRUE(QDir().mkpath(File("panel.CFG/full")));
    const QByteArray before = Content("panel.lcd");
    Panel.Components.pop_back();
    EXPECT_EQ(WritePanel(File("panel.lcd"), Corvo07, Panel).value().Text,
              "File " + File("panel.CFG") + " create failure !");
    EXPECT_EQ(Content("panel.lcd"), before);
}

TEST_F(PanelFiles, FilesOfDifferentPanelsAreDetected) {
    const struct {
        const char *Components, *Lines;
        bool SavedTogether;
    } cases[] = {{"1 2 3 4 5 1\r\nc6 0 0 0 0 0", "1 2\r\nc6 0\r\n", true},
                 {"1 2 3 4 5 1", "1 2\n", true},
                 {"1 2 3 4 5 2", "1 2\r\n", false}, // picture 2 does not exist
                 {"1 2 3 4 5 1", "1 3\r\n", false},
                 {"1 2 3 4 5 1", "1 2\r\n1 3\r\n", false},
                 {"", "", true}};
    Panel.Pictures.Add(TPicture::FromPattern, PatternBitmap({{3, 2}, "101010"}));
    Write("a.lbf", Panel.Pictures.ToBytes());
    for (const auto &[components, lines, savedTogether] : cases) {
        Write("a.cfg", QByteArray("Corvo07V0.10\r\n") + lines);
        ASSERT_EQ(Read("a.lcd", QByteArray("Corvo07V0.10\r\n") + components), "");
        EXPECT_EQ(WereSavedTogether(File("a.lcd"), Panel), savedTogether) << components;
    }
}

TEST_F(PanelFiles, SavedSamplePanelIsByteIdentical) {
    const QDir sample(SOURCE_FOLDER "/sample/projects/TripMeter");
    ASSERT_FALSE(ReadPanel(sample.filePath("meter.lcd"), Corvo01, 14, Panel));
    EXPECT_TRUE(WereSavedTogether(sample.filePath("meter.lcd"), Panel));
    Panel.Sort();
    for (const char *name : {"meter.lcd", "meter.cfg", "meter.lbf"})
        ASSERT_TRUE(WriteFile(File(name), "old"));
    ASSERT_FALSE(WritePanel(File("meter.lcd"), Corvo01, Panel));
    for (const char *name : {"meter.lcd", "meter.cfg", "meter.lbf"})
        EXPECT_EQ(Content(name), ReadFile(sample.filePath(name)).value()) << name;
}

TEST_F(PanelFiles, DamagedFilesDoNotCrash) {
    const QDir sample(SOURCE_FOLDER "/sample/projects/TripMeter");
    const QByteArray lcd = ReadFile(sample.filePath("meter.lcd")).value(),
                     lbf = ReadFile(sample.filePath("meter.lbf")).value(),
                     patterns = ReadFile(PROGRAM_FOLDER "/PROBEQ.PAT").value();
    std::mt19937 random(1);
    const auto damaged = [&](QByteArray content) {
        for (int i = 0; i < 4; ++i)
            content[int(random() % content.size())] = char(random());
        return content.left(random() % 4 ? content.size() : random() % content.size());
    };
    int read = 0;
    for (int i = 0; i < 100; ++i) {
        ASSERT_TRUE(WriteFile(File("a.pat"), damaged(patterns)));
        for (const TPattern &pattern : ReadPatternFile(File("a.pat")).Patterns)
            EXPECT_EQ(pattern.Cells.size(), pattern.Size.width() * pattern.Size.height());
        ASSERT_TRUE(WriteFile(File("a.lbf"), damaged(lbf)));
        ASSERT_TRUE(WriteFile(File("a.lcd"), damaged(lcd)));
        read += !ReadPanel(File("a.lcd"), Corvo01, 14, Panel);
        for (int number = 1; const TPicture *picture = Panel.Pictures.Find(number); ++number)
            if (picture->Kind == TPicture::FromPattern && !picture->Size.isEmpty())
                (void)picture->IsDot({picture->Size.width() - 1, picture->Size.height() - 1});
    }
    EXPECT_GT(read, 0);
}

TEST(LcdMemory, EachSegmentHasItsBit) {
    const struct {
        int16_t SegCount, ComCount;
        int Seg, Com, Byte, Bit; // Byte is -1 if the segment is never lit
    } cases[] = {{20, 8, 3, 5, 3, 5},   {20, 4, 7, 2, 3, 6},   {20, 4, 6, 2, 3, 2},     {20, 8, 6, 9, 7, 1},
                 {20, 3, 19, 2, 19, 2}, {20, 4, 20, 0, -1, 0}, {300, 8, 200, 0, -1, 0}, {20, 0, 1, 1, -1, 0}};
    for (const auto &[segs, coms, seg, com, byte, bit] : cases) {
        const LcdChipInfo chip{0, "Corvo07", segs, coms, 0x20, 0};
        TLcdMemory lit{}, others;
        others.fill(0xFF);
        if (byte >= 0) {
            lit[byte] = uint8_t(1 << bit);
            others[byte] = uint8_t(~lit[byte]);
            EXPECT_TRUE(IsSegmentLit(chip, lit, seg, com)) << seg << "/" << com;
        }
        EXPECT_FALSE(IsSegmentLit(chip, others, seg, com)) << seg << "/" << com;
    }
}
