#include "ide/shell/IdeSettings.h"
#include "ide/shell/Shortcut.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/IniFile.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(IdeSettings, InvalidValuesAreReplacedByDefaults) {
    QTemporaryDir folder;
    QString path = folder.filePath("default.ini");
    ASSERT_TRUE(
        WriteFile(path, "[Defalut Language]\nLanguage=english\n[Recent Files]\nRecentFile2=/a.c\n"
                        "[Font]\nFontSize=12\nTabStop=4000000\n[Timer]\nTimer=soon\n[Window]\nMaximum=maybe\n"
                        "Window_Left=-20\n[Position]\nPanel_CVAV_Visible=1\nPanel_OS_Width=-1\n"
                        "[EQUWatchShow]\nCHeaderItem6=90\nHex=0\n"
                        "[KeyAssignments]\nMainMenu_FileSave=0\nMainMenu_DebugGo=116\nBad=?\n"));
    g_iLanguage = 2;
    TIdeSettings settings;
    settings.m_ColumnWidths[5].resize(7);
    settings.m_ColumnWidths[10].resize(6);
    settings.Load(path, {1024, 768});
    EXPECT_EQ(g_iLanguage, 0u);
    EXPECT_EQ(settings.m_iRecentFileCount, 1);
    EXPECT_EQ(settings.m_asRecentFiles[2], "/a.c");
    EXPECT_EQ(g_asEditorFontName, "Courier");
    EXPECT_EQ(g_iEditorFontSize, 12);
    EXPECT_EQ(g_iEditorTabStop, 8);
    EXPECT_EQ(g_iDebugTimerInterval, 500);
    EXPECT_TRUE(settings.m_bMaximum);
    EXPECT_EQ(settings.m_iWindowLeft, -20);
    EXPECT_EQ(settings.m_PanelSettings[0].Width, 256);
    EXPECT_EQ(settings.m_PanelSettings[2].Width, 256);
    EXPECT_EQ(settings.m_PanelSettings[0].Height, 512);
    EXPECT_TRUE(settings.m_PanelSettings[3].Visible);
    EXPECT_FALSE(settings.m_PanelSettings[3].Dock);
    EXPECT_EQ(settings.m_PanelSettings[3].DockParent, "Panel_Bottom");
    EXPECT_EQ(settings.m_ColumnWidths[5], std::vector<int>({40, 40, 40, 40, 40, 40, 90}));
    EXPECT_EQ(settings.m_ColumnWidths[10], std::vector<int>(6, 45));
    EXPECT_TRUE(settings.m_bRegistersShowHex);
    EXPECT_FALSE(settings.m_bEQUWatchShowHex);
    EXPECT_EQ(settings.m_Shortcuts,
              (QMap<QString, quint16>{{"MainMenu_DebugGo", 116}, {"MainMenu_FileSave", 0}}));
}

TEST(IdeSettings, FirstStartUsesTheDefaults) {
    g_iLanguage = 2;
    g_iEditorFontSize = 40;
    TIdeSettings settings;
    settings.Load("missing.ini", {1024, 768});
    EXPECT_EQ(g_iLanguage, 0u);
    EXPECT_EQ(g_asEditorFontName, "Courier New");
    EXPECT_EQ(g_iEditorFontSize, 10);
    EXPECT_EQ(settings.m_PanelSettings[0].Width, 0);
    EXPECT_FALSE(settings.m_PanelSettings[1].Visible);
}

TEST(IdeSettings, SavedSettingsAreLoadedAgain) {
    QTemporaryDir folder;
    QString path = folder.filePath("default.ini");
    ASSERT_TRUE(WriteFile(path, "[Mine]\nx=1\n[KeyAssignments]\nHidden=5\n"));
    TIdeSettings settings;
    g_iLanguage = 1;
    settings.m_asRecentProjects[9] = "/p=1.prj";
    settings.m_PanelSettings[4] = {false, "", false, -5, 6, 7, 8};
    settings.m_ColumnWidths[0] = {40, 40, 40, 99};
    settings.m_bCodeCompletion = true;
    settings.m_Shortcuts["MainMenu_FileSave"] = 16467;
    ASSERT_TRUE(settings.Save(path));
    EXPECT_FALSE(settings.Save(folder.filePath("missing/default.ini")));

    g_iLanguage = 0;
    TIdeSettings again;
    again.m_ColumnWidths[0].resize(4);
    again.Load(path, {1920, 1080});
    EXPECT_EQ(std::exchange(g_iLanguage, 0), 1u);
    EXPECT_EQ(again.m_asRecentProjects, settings.m_asRecentProjects);
    EXPECT_FALSE(again.m_PanelSettings[4].Dock);
    EXPECT_EQ(again.m_PanelSettings[4].DockParent, "");
    EXPECT_EQ(again.m_PanelSettings[4].Left, -5);
    EXPECT_EQ(again.m_PanelSettings[4].Height, 8);
    EXPECT_EQ(again.m_ColumnWidths, settings.m_ColumnWidths);
    EXPECT_TRUE(again.m_bCodeCompletion);
    EXPECT_EQ(again.m_Shortcuts, (QMap<QString, quint16>{{"Hidden", 5}, {"MainMenu_FileSave", 16467}}));
    EXPECT_EQ(TIniFile(path).ReadString("Mine", "x"), "1");
}

TEST(Shortcut, IsConvertedToItsNumberAndBack) {
    struct {
        QKeyCombination shortcut;
        quint16 number;
    } cases[] = {{Qt::CTRL | Qt::Key_S, 16467},
                 {Qt::Key_F5, 116},
                 {Qt::SHIFT | Qt::CTRL | Qt::ALT | Qt::Key_Delete, 0xE02E},
                 {Qt::CTRL | Qt::Key_Minus, 0x40BD},
                 {Qt::ALT | Qt::Key_PageDown, 0x8022},
                 {Qt::Key(0), 0}};
    for (auto &c : cases) {
        EXPECT_EQ(ShortcutNumber(c.shortcut), c.number);
        EXPECT_EQ(ShortcutOfNumber(c.number).toCombined(), c.shortcut.toCombined());
    }
}
