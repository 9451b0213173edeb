#include "segmira/PanelSettings.h"

#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(PanelSettings, InvalidSettingsAreIgnoredOrLimited) {
    const QTemporaryDir home;
    qputenv("ZENTRA_HOME", home.path().toUtf8());
    const QString file = home.filePath("_LCDED_.INI");
    EXPECT_FALSE(TPanelSettings::Load().Window.isValid());
    EXPECT_EQ(TPanelSettings::Load().PatternFile, home.filePath("PROBEQ.PAT"));

    const QByteArray others = "; mine\n[more]\nPATFILE = no\n";
    ASSERT_TRUE(WriteFile(file, others +
                                    "[others]\nmainwin_rect = 10,20,809,619\n"
                                    "PATFILE = /pat/a.pat // the old one\n"
                                    "LCD_DATA_WND_COLUMN_WIDTH = 5,300 40\nLCD_DATA_WND_IMAGE_MODE = 2\n"));
    TPanelSettings settings = TPanelSettings::Load();
    EXPECT_EQ(settings.Window, QRect(10, 20, 800, 600));
    EXPECT_EQ(settings.PatternFile, "/pat/a.pat");
    EXPECT_EQ(settings.ColumnWidths, (std::array<int, 8>{20, 256, 40}));
    EXPECT_FALSE(settings.IsBinary);

    settings.Window = {1, 2, 3, 4};
    settings.StoreWindow();
    settings.StoreColumnWidths(3);
    EXPECT_EQ(TPanelSettings::Load().Window, QRect(1, 2, 3, 4));
    EXPECT_TRUE(ReadFile(file)->startsWith(others));
    EXPECT_TRUE(ReadFile(file)->contains("LCD_DATA_WND_COLUMN_WIDTH=20,256,40"));
    qunsetenv("ZENTRA_HOME");
}
