#include "pixmira/LcdConfig.h"
#include "pixmira/LcdPanel.h"
#include "tests/pixmira/PanelFolder.h"

#include <QDir>

#include <random>

namespace {

class LcdFiles : public PanelFolder {};

TEST_F(LcdFiles, SavedPanelIsByteIdentical) {
    CLcdStore store;
    ASSERT_EQ(store.LoadLcdFile(File("clock.lcd"), "CORVO01"), 0);
    // Add an item that differs from the first item only in its picture, and an item without a picture.
    _LCD item = store.GetLcdData(1);
    item.SetImage("1");
    store.Add(item);
    store.Add(_LCD{.Com = 3, .Seg = 19, .X = -5});
    ASSERT_EQ(store.Save(File("copy.lcd")), 1);
    CLcdStore copy;
    ASSERT_EQ(copy.LoadLcdFile(File("copy.lcd"), "Corvo01"), 0);
    EXPECT_EQ(copy.GetCount(), 32);
    ASSERT_EQ(copy.Save(File("again.lcd")), 1);
    EXPECT_EQ(Content("again.lcd"), Content("copy.lcd"));
    EXPECT_EQ(Content("again_LCD.xml"), Content("copy_LCD.xml"));

    copy.Delete(32);
    copy.Delete(31);
    ASSERT_EQ(copy.Save(File("clock.lcd")), 1);
    EXPECT_EQ(Content("clock.lcd"), Sample("clock.lcd"));
    EXPECT_EQ(Content("clock_LCD.xml"), Sample("clock_LCD.xml"));
}

TEST_F(LcdFiles, PanelsOfOtherChipsAndEditorsAreRejected) {
    const QByteArray item = "3, 12, 40, 56, 7\r\n";
    const struct {
        QByteArray Content;
        const char *Chip;
        int Result, Count;
    } cases[] = {
        {"Corvo07V1.2\r\n 3,12,40,56\r\nremark\r\n", "Corvo07", 0, 1},
        {"Corvo07\r\n" + item, "corvo07", 0, 1},
        {"TV8L20\r\n" + item, "TV8L20", 0, 1},
        {"TV8L20\r\n" + item, "T", 0, 1}, // read as chip "T" and a version
        {"Corvo07\r\n" + item, "Corvo08", 3, 30},
        {"Corvo070\r\n" + item, "Corvo07", 3, 30},
        {"Corvo07\r\n" + item, "", 0, 1},
        {"Corvo\x1F\r\n" + item, "", 0, 1}, // a control character in the name
        {Sample("meter.lcd", "TripMeter"), "Corvo01", 4, 30},
    };
    for (const auto &c : cases) {
        CLcdStore store;
        ASSERT_EQ(store.LoadLcdFile(File("clock.lcd"), "Corvo01"), 0);
        EXPECT_EQ(store.LoadLcdFile(Write("case.lcd", c.Content), c.Chip), c.Result) << c.Content.data();
        EXPECT_EQ(store.GetCount(), c.Count) << c.Content.data();
        EXPECT_EQ(store.GetErrorText().contains("are missing or do not match"), c.Result == 0)
            << "a warning is expected, because there is no picture file";
        EXPECT_EQ(store.Save(File("again.lcd")), 1);
        EXPECT_EQ(store.LoadLcdFile(File("again.lcd"), ""), 0) << store.GetErrorText().toStdString();
    }
}

TEST_F(LcdFiles, TooLargePicturesAreRejected) {
    CLcdStore store;
    Write("clock_LCD.xml", Sample("clock_LCD.xml").replace("width=\"30\"", "width=\"3000\""));
    EXPECT_EQ(store.LoadLcdFile(File("clock.lcd"), "Corvo01"), 5);
    EXPECT_FALSE(store.Add(_LCD{.Width = 65, .Height = 64}));
    EXPECT_FALSE(store.Add(_LCD{.Width = 1 << 17, .Height = 1 << 17}));
    EXPECT_EQ(store.GetCount(), 0);
}

TEST_F(LcdFiles, XmlFilesOfOtherProgramsAreRejected) {
    CLcdStore store;
    Write("clock_LCD.xml", "<Root><Project/></Root>");
    for (const QByteArray &panel : {Sample("clock.lcd"), QByteArray("Corvo01\r\n")})
        EXPECT_EQ(store.LoadLcdFile(Write("clock.lcd", panel), "Corvo01"), 5);
}

TEST_F(LcdFiles, LargePatternsKeepTheRowsThatFit) {
    Write("large.pat", "PATTERN\n1\nSIZE=100*50\n" + (QByteArray(100, '1') + '\n').repeated(50));
    CPatStore patterns;
    ASSERT_EQ(patterns.LoadPatFile(File("large.pat")), 0);
    Patmap pattern;
    ASSERT_TRUE(patterns.GetPattern(1, pattern));
    EXPECT_EQ(pattern.Bits.size(), 5000) << "the preview must show the whole pattern";
    TLcdPanel panel;
    panel.PlacePattern({7, 8}, pattern);
    ASSERT_TRUE(panel.Save(File("large.lcd")));
    const QByteArray saved = Content("large_LCD.xml");
    EXPECT_EQ(saved.count("height=\"40\""), 1);

    // A panel with a picture that is too large can still be opened. Only a part of the picture is kept.
    Write("large_LCD.xml", QByteArray(saved)
                               .replace("\"40\"", "\"50\"")
                               .replace("</Image>", QByteArray(1000, '1') + "</Image>"));
    ASSERT_TRUE(panel.Load(File("large.lcd"), {}));
    EXPECT_EQ(panel.Store().GetErrorText(), "");
    ASSERT_TRUE(panel.Save(File("again.lcd")));
    EXPECT_EQ(Content("again_LCD.xml"), saved);
}

TEST_F(LcdFiles, FailedSaveChangesNoFile) {
    TLcdPanel panel;
    ASSERT_TRUE(panel.Load(File("clock.lcd"), "Corvo01"));
    panel.SetPosition(1, {7, 7});
    QDir().mkdir(File("copy_LCD.xml"));
    EXPECT_FALSE(panel.Save(File("copy.lcd")));
    EXPECT_FALSE(panel.Save(File("missing/copy.lcd")));
    EXPECT_EQ(Content("copy.lcd"), "(none)");
    EXPECT_TRUE(panel.m_bModified);
}

// Simulates a save that was interrupted after the new picture file had replaced the old one.
TEST_F(LcdFiles, InterruptedSaveLosesNothing) {
    TLcdPanel panel;
    ASSERT_TRUE(panel.Load(File("clock.lcd"), "Corvo01"));
    panel.SetPosition(1, {7, 7});
    ASSERT_TRUE(panel.Save(File("new.lcd")));
    ASSERT_TRUE(QFile::remove(File("clock_LCD.xml")));
    ASSERT_TRUE(QFile::rename(File("new_LCD.xml"), File("clock_LCD.xml")));
    CLcdStore store;
    EXPECT_EQ(store.LoadLcdFile(File("clock.lcd"), "Corvo01"), 0);
    EXPECT_TRUE(store.GetErrorText().contains("are missing or do not match"));
    EXPECT_EQ(store.GetCount(), 30);
    EXPECT_EQ(store.GetLcdData(1).X, 7);
    EXPECT_TRUE(store.GetLcdData(1).Width && store.GetLcdData(30).Width);

    // Now another program changes the .lcd file. It is newer than the picture file, so its items are used.
    Write("clock.lcd", "Corvo01\r\n" + Content("new.lcd").split('\n')[2]);
    EXPECT_EQ(store.LoadLcdFile(File("clock.lcd"), "Corvo01"), 0);
    EXPECT_TRUE(store.GetErrorText().contains("are missing or do not match"));
    EXPECT_EQ(store.GetCount(), 1);
    EXPECT_TRUE(store.GetLcdData(1).Width);
}

TEST_F(LcdFiles, PatternFilesAreReadOrRejected) {
    const struct {
        const char *Content;
        int Result, Count;
        QString First; // the first pattern: width, height, pixels
    } cases[] = {
        {"pattern\r\n1\r\nSIZE=3*2\r\n101\r\n\r\n020\r\n", 0, 1, "3 2 101020"},
        {"PATTERN\n1\nsize 3 2 0 0 0 0\n1011\n1\n", 0, 1, "3 2 101110"},
        {"PATTERN\n1\nSIZE=1*1\n1\nSIZE=2*2\n1\n", 0, 1, "1 1 1"},
        {"PATTERN\n5\nSIZE=2*2\n11\nSIZE=1*1\n1\n", 0, 2, "2 2 "},
        {"PATTERN\n1\nSIZE=70000*70000\n11\n", 0, 1, "70000 70000 "},
        {"PATTERN\n0\n", 1, 14, {}},
        {"PATTERNS\n1\nSIZE=1*1\n1\n", 3, 14, {}},
        {"PATTERN\nmany\nSIZE=1*1\n1\n", 3, 14, {}},
    };
    for (const auto &c : cases) {
        CPatStore store;
        ASSERT_EQ(store.LoadPatFile(SOURCE_FOLDER "/sample/chips/Segments.pat"), 0);
        EXPECT_EQ(store.LoadPatFile(Write("case.pat", c.Content)), c.Result) << c.Content;
        EXPECT_EQ(store.GetPatCount(), c.Count) << c.Content;
        if (c.Result) continue;
        Patmap pattern;
        ASSERT_TRUE(store.GetPattern(1, pattern));
        QString text = QString("%1 %2 ").arg(pattern.Width).arg(pattern.Height);
        for (char pixel : pattern.Bits)
            text += QChar('0' + pixel);
        EXPECT_EQ(text, c.First) << c.Content;
    }
    EXPECT_EQ(CPatStore().LoadPatFile(File("missing.pat")), 2);
}

// Any result is fine, as long as nothing crashes and the items that were read can be drawn and saved.
TEST_F(LcdFiles, DamagedFilesDoNotCrash) {
    std::mt19937 random(1);
    const auto damaged = [&](QByteArray content) {
        for (int change = 0; change < 4; ++change) {
            const auto at = random() % content.size();
            if (random() % 2)
                content[at] = char(random());
            else
                content.replace(at, random() % 12, content.mid(random() % content.size(), random() % 40));
        }
        return content;
    };
    const QByteArray patterns = ReadFile(SOURCE_FOLDER "/sample/chips/Segments.pat").value();
    const QByteArray chips = ReadFile(SOURCE_FOLDER "/sample/chips/LcdConfig.xml").value();
    TLcdPanel clock;
    ASSERT_TRUE(clock.Load(File("clock.lcd"), {}));
    clock.SetSelectMode(true);
    clock.Press({0, 0}, nullptr);
    clock.Drag({700, 200});
    clock.Release();
    const QByteArray copied = clock.Copy();
    ASSERT_EQ(copied.size(), 4 + 30 * 4124);
    for (int i = 0; i < 150; ++i) {
        CLcdStore store;
        Write("case.lcd", damaged(Sample("clock.lcd")));
        Write("case_LCD.xml", damaged(Sample("clock_LCD.xml")));
        (void)store.LoadLcdFile(File("case.lcd"), {});
        for (const _LCD &item : store.Items())
            ASSERT_TRUE(item.HasValidSize());
        (void)CPatStore().LoadPatFile(Write("case.pat", damaged(patterns)));
        (void)TConfigManager().LoadLcdConfigure(Write("case.xml", damaged(chips)));
        TLcdPanel panel;
        panel.Paste(damaged(copied.left(4 + 3 * 4124)));
        EXPECT_EQ(panel.Save(File("pasted.lcd")), 1);
    }
}

} // namespace
