// Part of TMainWindowControls: menus, popup menus and tool bars.
#include "ide/shell/ui/MainWindowControls.h"

#include "ide/texts/Multilanguage.h"
#include "platform/controls/VirtualStringTree.h"

#include <QActionGroup>
#include <QMenuBar>

using C = TMainWindowControls;
using namespace MenuNeeds;

enum TItemKind { Plain, Check, Checked, Radio, Hidden, Menu };

struct TItemRow {
    int Depth;                   // 0: in the menu bar; 1: in one of its menus; 2: in a submenu
    QAction *C::*Item = nullptr; // null: a separator
    const char *Name = "";
    TLanguageCategory Texts = nullptr; // the text is entry Index of this category; null: it is FixedText
    int Index = 0, Needs = 0;          // Needs is a combination of MenuNeeds
    const char *Shortcut = "", *Icon = "";
    TItemKind Kind = Plain;
    const char *FixedText = "";
};

#define ITEM(name) &C::name, #name

static const TItemRow MainMenuItems[] = {
    {0, ITEM(MainMenu_File), GetLangFileMenu, 0},
    {1, ITEM(MainMenu_FileNew), GetLangFileMenu, 1},
    {2, ITEM(MainMenu_FileNewFile), GetLangFileMenu, 2, 0, "", "document-new"},
    {2, ITEM(MainMenu_FileNewLibrary), GetLangFileMenu, 3},
    {2, ITEM(MainMenu_FileNewProject), GetLangFileMenu, 4, 0, "", "project-development-new-template"},
    {1, ITEM(MainMenu_FileOpen), GetLangFileMenu, 5},
    {2, ITEM(MainMenu_FileOpenFile), GetLangFileMenu, 6, 0, "", "document-open"},
    {2, ITEM(MainMenu_FileOpenLibrary), GetLangFileMenu, 7, 0, "", "", Hidden},
    {2, ITEM(MainMenu_FileOpenProject), GetLangFileMenu, 8, 0, "", "project-open"},
    {1},
    {1, ITEM(MainMenu_FileSave), GetLangFileMenu, 9, Page, "Ctrl+S", "document-save"},
    {1, ITEM(MainMenu_FileSaveAs), GetLangFileMenu, 10, Page, "", "document-save-as"},
    {1, ITEM(MainMenu_FileSaveProject), GetLangFileMenu, 11, Project},
    {1, ITEM(MainMenu_FileSaveProjectAs), GetLangFileMenu, 12, Project},
    {1, ITEM(MainMenu_FileSaveAll), GetLangFileMenu, 13, Project, "", "document-save-all"},
    {1},
    {1, ITEM(MainMenu_FileClose), GetLangFileMenu, 14, Page},
    {1, ITEM(MainMenu_FileCloseAll), GetLangFileMenu, 15, Project},
    {1, ITEM(MainMenu_FilePageSetup), GetLangFileMenu, 16, 0, "", "", Hidden},
    {1, ITEM(MainMenu_FilePrint), GetLangFileMenu, 17, Page, "", "", Hidden},
    {1},
    {1, ITEM(MainMenu_FileRecentFile), GetLangFileMenu, 18, 0, "", "", Menu},
    {1, ITEM(MainMenu_FileRecentProject), GetLangFileMenu, 19, 0, "", "", Menu},
    {1},
    {1, ITEM(MainMenu_FileExit), GetLangFileMenu, 20, 0, "", "application-exit"},
    {0, ITEM(MainMenu_Edit), GetLangEditMenu, 0},
    {1, ITEM(MainMenu_EditUndo), GetLangEditMenu, 1, 0, "Ctrl+Z", "edit-undo"},
    {1, ITEM(MainMenu_EditRedo), GetLangEditMenu, 2, 0, "Ctrl+Y", "edit-redo"},
    {1},
    {1, ITEM(MainMenu_EditCopy), GetLangEditMenu, 5, 0, "Ctrl+C", "edit-copy"},
    {1, ITEM(MainMenu_EditCut), GetLangEditMenu, 6, 0, "Ctrl+X", "edit-cut"},
    {1, ITEM(MainMenu_EditPaste), GetLangEditMenu, 7, 0, "Ctrl+V", "edit-paste"},
    {1, ITEM(MainMenu_EditDelete), GetLangEditMenu, 8, Page, "", "edit-delete"},
    {1, ITEM(MainMenu_EditSelectAll), GetLangEditMenu, 9, Page, "Ctrl+A", "edit-select-all"},
    {1},
    {1, ITEM(MainMenu_EditFind), GetLangEditMenu, 10, Page, "Ctrl+F", "edit-find"},
    {1, ITEM(MainMenu_EditFindPrevious), GetLangEditMenu, 11, Page, "Ctrl+F3", "go-up-search"},
    {1, ITEM(MainMenu_EditFindNext), GetLangEditMenu, 12, Page, "F3", "go-down-search"},
    {1, ITEM(MainMenu_EditFindInProject), GetLangEditMenu, 13, Page | Project, "", "document-preview"},
    {1, ITEM(MainMenu_EditFindAndReplace), GetLangEditMenu, 14, Page, "Ctrl+R", "edit-find-replace"},
    {1, ITEM(MainMenu_EditGoTo), GetLangEditMenu, 15, Page, "Ctrl+G", "go-jump"},
    {0, ITEM(MainMenu_View), GetLangViewMenu, 0},
    {1, ITEM(MainMenu_ViewProjectManager), GetLangViewMenu, 1},
    {1, ITEM(MainMenu_ViewFunctionViewer), GetLangViewMenu, 2},
    {1, ITEM(MainMenu_ViewMemoryWindow), GetLangViewMenu, 3},
    {1, ITEM(MainMenu_ViewRegistersViewer), GetLangViewMenu, 4},
    {1, ITEM(MainMenu_ViewWatch), GetLangViewMenu, 5},
    {1, ITEM(MainMenu_ViewICEStatusStack), GetLangViewMenu, 6},
    {1, ITEM(MainMenu_ViewProgramMemory), GetLangViewMenu, 7},
    {1, ITEM(MainMenu_ViewCVariables), GetLangViewMenu, 8},
    {1, ITEM(MainMenu_ViewASMFPlane1), GetLangViewMenu, 9},
    {1, ITEM(MainMenu_ViewASMFPlane2), GetLangViewMenu, 10},
    {1, ITEM(MainMenu_ViewASMRPlane), GetLangViewMenu, 11},
    {1, ITEM(MainMenu_ViewOutput), GetLangViewMenu, 12},
    {1, ITEM(MainMenu_ViewFindandSearchResult), GetLangViewMenu, 13},
    {1, ITEM(MainMenu_ViewLCDEditor), GetLangViewMenu, 14, Project | Lcd, "", "", Check},
    {1},
    {1, ITEM(MainMenu_ViewToolBar), GetLangViewMenu, 15},
    {2, ITEM(MainMenu_ViewToolBarFile), GetLangViewMenu, 16, 0, "", "", Checked},
    {2, ITEM(MainMenu_ViewToolBarEdit), GetLangViewMenu, 17, 0, "", "", Checked},
    {2, ITEM(MainMenu_ViewToolBarBuild), GetLangViewMenu, 18, 0, "", "", Checked},
    {2, ITEM(MainMenu_ViewToolBarDebug), GetLangViewMenu, 19, 0, "", "", Checked},
    {0, ITEM(MainMenu_Project), GetLangProjectMenu, 0},
    {1, ITEM(MainMenu_ProjectAdd), GetLangProjectMenu, 1},
    {2, ITEM(MainMenu_ProjectAddNew), GetLangProjectMenu, 2, Project},
    {2, ITEM(MainMenu_ProjectAddExistFiles), GetLangProjectMenu, 3, Project},
    {1, ITEM(MainMenu_ProjectRemove), GetLangProjectMenu, 4, Project},
    {1},
    {1, ITEM(MainMenu_ProjectProjectSettings), GetLangProjectMenu, 5, Project, "", "configure"},
    {1, ITEM(UseSoftwareEmulator), nullptr, 0, Project | Program, "", "", Check, "Use Software Simulator"},
    {0, ITEM(MainMenu_Build), GetLangBuildMenu, 0},
    {1, ITEM(MainMenu_BuildBuild), GetLangBuildMenu, 1, Project, "F10", "run-build"},
    {1, ITEM(MainMenu_BuildRebuild), GetLangBuildMenu, 2, Project, "F11", "run-build-clean"},
    {1, ITEM(MainMenu_BuildBuildAndDownloadToICE), GetLangBuildMenu, 3, Project | Program | Board, "Ctrl+F10",
     "run-build-install"},
    {1, ITEM(MainMenu_BuildBuildAndDebugRun), GetLangBuildMenu, 9, Project | Program, "", "debug-run"},
    {1, ITEM(MainMenu_BuildCompileFile), GetLangBuildMenu, 4, Page | Project, "F12", "run-build-file"},
    {1},
    {1, ITEM(MainMenu_BuildConfiguration), GetLangBuildMenu, 5},
    {2, ITEM(MainMenu_BuildConfigurationDebug), GetLangBuildMenu, 6, Project, "", "", Radio},
    {2, ITEM(MainMenu_BuildConfigurationRelease), GetLangBuildMenu, 7, Project, "", "", Radio},
    {1},
    {1, ITEM(MainMenu_MakeLibrary), GetLangBuildMenu, 8},
    {0, ITEM(MainMenu_Debug), GetLangDebugMenu, 0},
    {1, ITEM(MainMenu_DebugPause), GetLangDebugMenu, 5, Project | Program, "F4", "media-playback-pause"},
    {1, ITEM(MainMenu_DebugRunToCursor), GetLangDebugMenu, 9, Project | Program, "Ctrl+F4",
     "debug-run-cursor"},
    {1, ITEM(MainMenu_DebugGo), GetLangDebugMenu, 1, Project | Program, "F5", "media-playback-start"},
    {1, ITEM(MainMenu_DebugFreeRun), GetLangDebugMenu, 2, Project | Program, "Ctrl+F5", "media-skip-forward"},
    {1, ITEM(MainMenu_DebugSingleStep), GetLangDebugMenu, 3, Project | Program, "F6", "debug-step-into"},
    {1, ITEM(MainMenu_DebugAutoSingleStep), GetLangDebugMenu, 4, Project | Program, "Ctrl+F6",
     "debug-step-instruction"},
    {1, ITEM(MainMenu_DebugStepOver), GetLangDebugMenu, 6, Project | Program, "F7", "debug-step-over"},
    {1, ITEM(MainMenu_DebugAutoStepOver), GetLangDebugMenu, 7, Project | Program, "Ctrl+F7",
     "media-seek-forward"},
    {1, ITEM(MainMenu_DebugStepOut), GetLangDebugMenu, 8, Project | Program, "F8", "debug-step-out", Hidden},
    {1, ITEM(MainMenu_DebugAutoStepOut), nullptr, 0, 0, "", "", Hidden, "Auto Step Out"},
    {1, ITEM(MainMenu_DebugResetICE), GetLangDebugMenu, 10, Project | Program, "F9", "view-refresh"},
    {1, ITEM(MainMenu_DebugInitializeICEBoard), GetLangDebugMenu, 11, Project | Program | Board, "Ctrl+F9",
     "network-connect"},
    {1},
    {1, ITEM(MainMenu_DebugInsertRemoveBreakPoint), GetLangDebugMenu, 12, Project | Program, "Ctrl+B",
     "media-record"},
    {1, ITEM(MainMenu_DebugRemoveAllBreakPoint), GetLangDebugMenu, 13, Project | Program, "Ctrl+E",
     "edit-clear-all"},
    {1},
    {1, ITEM(MainMenu_DebugASMCodeDebugIntoMarco), GetLangDebugMenu, 14, 0, "", "", Hidden},
    {1, ITEM(MainMenu_DebugDebugWithListFile), GetLangDebugMenu, 15, 0, "", "", Radio},
    {1, ITEM(MainMenu_DebugDebugWithSourceFile), GetLangDebugMenu, 16, 0, "", "", Radio},
    {0, ITEM(MainMenu_Tools), GetLangToolsMenu, 0},
    {1, ITEM(MainMenu_ToolsLanguage), GetLangToolsMenu, 1},
    {2, ITEM(MainMenu_ToolsLanguageEnglish), GetLangToolsMenu, 2},
    {2, ITEM(MainMenu_ToolsLanguageSimplifiedChinese), GetLangToolsMenu, 3},
    {2, ITEM(MainMenu_ToolsLanguageTraditionalChinese), GetLangToolsMenu, 4},
    {1, ITEM(MainMenu_ToolsQTPCreater), GetLangToolsMenu, 5},
    {1, ITEM(MainMenu_ToolsLCDEditor), GetLangToolsMenu, 6, 0, "", "", Hidden},
    {1, ITEM(MainMenu_ToolsOptions), GetLangToolsMenu, 7, 0, "", "settings-configure"},
    {1},
    {1, ITEM(MainMenu_ToolsCorvo94ConvertToCorvo95), GetLangToolsMenu, 8, 0, "", "", Hidden},
    {1, ITEM(MainMenu_ToolsCorvo95ConvertToCorvo96), GetLangToolsMenu, 9},
    {1, ITEM(MainMenu_ToolsCorvo95ConvertToCorvo98), GetLangToolsMenu, 15},
    {1, ITEM(MainMenu_ToolsCorvo67ConvertToCorvo68), GetLangToolsMenu, 10},
    {1, ITEM(MainMenu_ToolsCorvo75ConvertToCorvo76), GetLangToolsMenu, 11},
    {1, ITEM(Corvo03ConverttoCorvo04), GetLangToolsMenu, 14},
    {1},
    {1, ITEM(MainMenu_ProgramRequestForm), GetLangToolsMenu, 12},
    {1, ITEM(MainMenu_ProgramRequestFormHex), GetLangToolsMenu, 13},
    {0, ITEM(MainMenu_Window), GetLangWindowMenu, 0, 0, "", "", Menu},
    {0, ITEM(MainMenu_Help), GetLangHelpMenu, 0},
    {1, ITEM(MainMenu_HelpHelp), GetLangHelpMenu, 1, 0, "F1", "help-contents"},
    {1, ITEM(MainMenu_Help_C_um), GetLangHelpMenu, 2, 0, "F2"},
    {1, ITEM(MainMenu_Help_ASM_um), GetLangHelpMenu, 3},
    {1, ITEM(MainMenu_HelpUpdateNewVersionCheck), GetLangHelpMenu, 5},
    {1},
    {1, ITEM(MainMenu_HelpAbout), GetLangHelpMenu, 4, 0, "", "help-about"},
};

// A popup menu. The Depth of its items is 1.
struct TPopupMenu {
    QMenu *C::*Popup;
    const char *Name;
    std::vector<TItemRow> Items;
};

static const TPopupMenu PopupMenus[] = {
    {ITEM(PopupMenu_Toolbar),
     {
         {1, ITEM(PopupMenu_ToolBar_File), GetLangViewMenu, 16, 0, "", "", Checked},
         {1, ITEM(PopupMenu_ToolBar_Edit), GetLangViewMenu, 17, 0, "", "", Checked},
         {1, ITEM(PopupMenu_ToolBar_Build), GetLangViewMenu, 18, 0, "", "", Checked},
         {1, ITEM(PopupMenu_ToolBar_Debug), GetLangViewMenu, 19, 0, "", "", Checked},
     }},
    {ITEM(PopupMenu_PageControl_Edit),
     {
         {1, ITEM(PopupMenu_PageControl_Edit_Close), GetLangPopupMenu, 0},
         {1, ITEM(PopupMenu_PageControl_Edit_CloseAll), GetLangPopupMenu, 1},
     }},
    {ITEM(PopupMenu_MainMenu_Edit),
     {
         {1, ITEM(PopupMenu_EditUndo), GetLangPopupMenu, 2, 0, "", "edit-undo"},
         {1, ITEM(PopupMenu_EditRedo), GetLangPopupMenu, 3, 0, "", "edit-redo"},
         {1},
         {1, ITEM(PopupMenu_EditCopy), GetLangPopupMenu, 4, 0, "", "edit-copy"},
         {1, ITEM(PopupMenu_EditCut), GetLangPopupMenu, 5, 0, "", "edit-cut"},
         {1, ITEM(PopupMenu_EditPaste), GetLangPopupMenu, 6, 0, "", "edit-paste"},
         {1, ITEM(PopupMenu_EditDelete), GetLangPopupMenu, 7, 0, "", "edit-delete"},
         {1, ITEM(PopupMenu_EditSelectAll), GetLangPopupMenu, 8},
         {1},
         {1, ITEM(PopupMenu_SetBookmarks), GetLangPopupMenu, 9, 0, "", "", Menu},
         {1, ITEM(PopupMenu_GotoBookmarks), GetLangPopupMenu, 11, 0, "", "", Menu},
         {1},
         {1, ITEM(PopupMenu_AddToWatch), nullptr, 0, 0, "", "", Plain, "Add To Watch"},
     }},
    {ITEM(PopupMenu_TreeView_Project),
     {
         {1, ITEM(PopupMenu_Project_AddExistFile), GetLangPopupMenu, 12},
         {1, ITEM(PopupMenu_Project_Remove), GetLangPopupMenu, 13},
         {1, ITEM(PopupMenu_SetMainFile), GetLangPopupMenu, 15, Project | Assembler},
         {1},
         {1, ITEM(PopupMenu_Project_ProjectSettings), GetLangPopupMenu, 14},
     }},
    {ITEM(PopupMenu_Registers),
     {
         {1, ITEM(PopupMenu_Register_Binary), GetLangPopupMenu, 16, 0, "", "", Check},
         {1, ITEM(PopupMenu_Register_Hexadecimal), GetLangPopupMenu, 17, 0, "", "", Check},
         {1, ITEM(PopupMenu_Register_Value), GetLangPopupMenu, 18, 0, "", "", Check},
     }},
    {ITEM(PopupMenu_EQUWatch),
     {
         {1, ITEM(PopupMenu_EQUWatch_Binary), GetLangPopupMenu, 16, 0, "", "", Check},
         {1, ITEM(PopupMenu_EQUWatch_Hexadecimal), GetLangPopupMenu, 17, 0, "", "", Check},
         {1, ITEM(PopupMenu_EQUWatch_Value), GetLangPopupMenu, 18, 0, "", "", Check},
     }},
    {ITEM(PopupMenu_WatchList),
     {
         {1, ITEM(EditWatch), nullptr, 0, 0, "", "", Plain, "Edit Watch"},
         {1, ITEM(AddWatch), nullptr, 0, 0, "", "", Plain, "Add Watch"},
         {1, ITEM(InsertWatch), nullptr, 0, 0, "", "", Plain, "Insert Watch"},
         {1, ITEM(DeleteWatch), nullptr, 0, 0, "", "", Plain, "Delete Watch"},
     }},
};

// A tool button, and the menu item whose action it uses. A row without a button is a separator.
struct TButtonRow {
    QToolButton *C::*Button = nullptr;
    const char *Name = "";
    QAction *C::*Item = nullptr;
    TLanguageCategory Hints = nullptr;
    int Index = 0;
};

static const struct {
    QToolBar *C::*Bar;
    const char *Name;
    std::vector<TButtonRow> Buttons;
} ToolBars[] = {
    {ITEM(ToolBar_File),
     {
         {ITEM(ToolButton_FileNewFile), &C::MainMenu_FileNewFile, GetLangFileToolbarHint, 2},
         {ITEM(ToolButton_FileNewProject), &C::MainMenu_FileNewProject, GetLangFileToolbarHint, 4},
         {ITEM(ToolButton_FileOpenFile), &C::MainMenu_FileOpenFile, GetLangFileToolbarHint, 6},
         {ITEM(ToolButton_FileOpenProject), &C::MainMenu_FileOpenProject, GetLangFileToolbarHint, 8},
         {ITEM(ToolButton_FileSave), &C::MainMenu_FileSave, GetLangFileToolbarHint, 9},
         {ITEM(ToolButton_FileSaveAll), &C::MainMenu_FileSaveAll, GetLangFileToolbarHint, 13},
     }},
    {ITEM(ToolBar_Edit),
     {
         {ITEM(ToolButton_EditUndo), &C::MainMenu_EditUndo, GetLangEditToolbarHint, 1},
         {ITEM(ToolButton_EditRedo), &C::MainMenu_EditRedo, GetLangEditToolbarHint, 2},
         {},
         {ITEM(ToolButton_EditCopy), &C::MainMenu_EditCopy, GetLangEditToolbarHint, 5},
         {ITEM(ToolButton_EditCut), &C::MainMenu_EditCut, GetLangEditToolbarHint, 6},
         {ITEM(ToolButton_EditPaste), &C::MainMenu_EditPaste, GetLangEditToolbarHint, 7},
         {ITEM(ToolButton_EditDelete), &C::MainMenu_EditDelete, GetLangEditToolbarHint, 8},
         {},
         {ITEM(ToolButton_EditFind), &C::MainMenu_EditFind, GetLangEditToolbarHint, 10},
         {ITEM(ToolButton_EditFindPrevious), &C::MainMenu_EditFindPrevious, GetLangEditToolbarHint, 11},
         {ITEM(ToolButton_EditFindNext), &C::MainMenu_EditFindNext, GetLangEditToolbarHint, 12},
         {ITEM(ToolButton_EditFindInProject), &C::MainMenu_EditFindInProject, GetLangEditToolbarHint, 13},
         {ITEM(ToolButton_EditFindAndReplace), &C::MainMenu_EditFindAndReplace, GetLangEditToolbarHint, 14},
     }},
    {ITEM(ToolBar_Build),
     {
         {ITEM(MainMenu_ProjectSettings), &C::MainMenu_ProjectProjectSettings, GetLangProjectToolbarHint, 5},
         {},
         {ITEM(ToolButton_BuildBuild), &C::MainMenu_BuildBuild, GetLangBuildToolbarHint, 1},
         {ITEM(ToolButton_BuildRebuild), &C::MainMenu_BuildRebuild, GetLangBuildToolbarHint, 2},
         {ITEM(ToolButton_BuildCompileFile), &C::MainMenu_BuildCompileFile, GetLangBuildToolbarHint, 4},
         {ITEM(ToolButton_BuildBuildAndDownloadToICE), &C::MainMenu_BuildBuildAndDownloadToICE,
          GetLangBuildToolbarHint, 3},
         {ITEM(ToolButton_BuildBuildAndDebugRun), &C::MainMenu_BuildBuildAndDebugRun, GetLangBuildToolbarHint,
          9},
     }},
    {ITEM(ToolBar_Debug),
     {
         {ITEM(ToolButton_DebugPause), &C::MainMenu_DebugPause, GetLangDebugToolbarHint, 5},
         {ITEM(ToolButton_DebugRunToCursor), &C::MainMenu_DebugRunToCursor, GetLangDebugToolbarHint, 9},
         {ITEM(ToolButton_DebugGo), &C::MainMenu_DebugGo, GetLangDebugToolbarHint, 1},
         {ITEM(ToolButton_DebugFreeRun), &C::MainMenu_DebugFreeRun, GetLangDebugToolbarHint, 2},
         {ITEM(ToolButton_DebugSingleStep), &C::MainMenu_DebugSingleStep, GetLangDebugToolbarHint, 3},
         {ITEM(ToolButton_DebugAutoSingleStep), &C::MainMenu_DebugAutoSingleStep, GetLangDebugToolbarHint, 4},
         {ITEM(ToolButton_DebugStepOver), &C::MainMenu_DebugStepOver, GetLangDebugToolbarHint, 6},
         {ITEM(ToolButton_DebugAutoStepOver), &C::MainMenu_DebugAutoStepOver, GetLangDebugToolbarHint, 7},
         {ITEM(ToolButton_DebugResetICE), &C::MainMenu_DebugResetICE, GetLangDebugToolbarHint, 10},
         {ITEM(ToolButton_DebugInitializeICEBoard), &C::MainMenu_DebugInitializeICEBoard,
          GetLangDebugToolbarHint, 11},
         {},
         {ITEM(ToolButton_DebugInsertRemoveBreakPoint), &C::MainMenu_DebugInsertRemoveBreakPoint,
          GetLangDebugToolbarHint, 12},
         {ITEM(ToolButton_DebugRemoveAllBreakPoint), &C::MainMenu_DebugRemoveAllBreakPoint,
          GetLangDebugToolbarHint, 13},
     }},
};

static void SetMenu(QMainWindow &window, QAction *item) {
    item->setMenu(new QMenu(&window));
    item->setEnabled(true);
}

static QAction *CreateItem(QMainWindow &window, const TItemRow &row, QMenu *menu, QActionGroup *&radioGroup) {
    auto *item = new QAction(&window);
    item->setObjectName(row.Name);
    item->setEnabled(false); // until a handler is bound to it
    item->setText(row.FixedText);
    item->setIcon(QIcon::fromTheme(row.Icon));
    item->setShortcut(QKeySequence(row.Shortcut));
    item->setProperty(C::DefaultShortcut, row.Shortcut);
    item->setCheckable(row.Kind == Check || row.Kind == Checked || row.Kind == Radio);
    item->setChecked(row.Kind == Checked);
    if (row.Kind == Menu) SetMenu(window, item);
    if (row.Kind == Radio) {
        if (!radioGroup) radioGroup = new QActionGroup(&window);
        radioGroup->addAction(item);
        if (radioGroup->actions().size() == 1) item->setChecked(true);
    } else {
        radioGroup = nullptr;
    }
    // A hidden item only has a shortcut. It cannot be an invisible item of the menu, because Qt ignores the
    // shortcuts of invisible items.
    if (row.Kind == Hidden)
        window.addAction(item);
    else if (menu)
        menu->addAction(item);
    return item;
}

void TMainWindowControls::CreateMenus(QMainWindow &window) {
    std::vector<QMenu *> open; // the current menu at each depth
    QActionGroup *radioGroup = nullptr;
    for (std::size_t i = 0; i < std::size(MainMenuItems); ++i) {
        const TItemRow &row = MainMenuItems[i];
        open.resize(row.Depth);
        if (!row.Item) {
            open.back()->addSeparator();
            continue;
        }
        QAction *item = CreateItem(window, row, open.empty() ? nullptr : open.back(), radioGroup);
        this->*row.Item = item;
        bool hasItems = i + 1 < std::size(MainMenuItems) && MainMenuItems[i + 1].Depth > row.Depth;
        if (hasItems) SetMenu(window, item);
        if (row.Depth == 0) window.menuBar()->addAction(item);
        open.push_back(item->menu());
    }
    for (const TPopupMenu &popup : PopupMenus) {
        QMenu *menu = this->*popup.Popup = new QMenu(&window);
        menu->setObjectName(popup.Name);
        for (const TItemRow &row : popup.Items)
            if (row.Item)
                this->*row.Item = CreateItem(window, row, menu, radioGroup);
            else
                menu->addSeparator();
    }
    CreateBookmarkItems();
}

void TMainWindowControls::EnableMenuItems(int fulfilled) {
    const auto enable = [&](const auto &rows) {
        for (const TItemRow &row : rows)
            if (row.Needs) SetItemEnabled(this->*row.Item, (fulfilled & row.Needs) == row.Needs);
    };
    enable(MainMenuItems);
    for (const TPopupMenu &popup : PopupMenus)
        enable(popup.Items);
}

void TMainWindowControls::CreateBookmarkItems() {
    for (int i = 0; i < 10; ++i)
        for (auto [menu, item, name] :
             {std::tuple(PopupMenu_SetBookmarks, &PopupMenu_SetBookmark[i], "PopupMenu_SetBookmark%1"),
              std::tuple(PopupMenu_GotoBookmarks, &PopupMenu_GotoBookmark[i], "PopupMenu_GotoBookmark%1")}) {
            *item = menu->menu()->addAction(QString("%1. --").arg(i + 1));
            (*item)->setObjectName(QString(name).arg(i));
            (*item)->setData(i);
        }
    PopupMenu_SetBookmarks->menu()->addSeparator();
    PopupMenu_ClearBookmarks = PopupMenu_SetBookmarks->menu()->addAction(QString());
    PopupMenu_ClearBookmarks->setObjectName("PopupMenu_ClearBookmarks");
}

void TMainWindowControls::CreateToolBars(QMainWindow &window) {
    for (const auto &row : ToolBars) {
        QToolBar *bar = this->*row.Bar = window.addToolBar(row.Name);
        bar->setObjectName(row.Name);
        bar->setIconSize({22, 22});
        for (const TButtonRow &button : row.Buttons) {
            if (!button.Button) {
                bar->addSeparator();
                continue;
            }
            bar->addAction(this->*button.Item);
            auto *control = qobject_cast<QToolButton *>(bar->widgetForAction(this->*button.Item));
            control->setObjectName(button.Name);
            this->*button.Button = control;
        }
    }
}

void TMainWindowControls::SetMenuTexts(unsigned language) {
    auto setItem = [&](const TItemRow &row) {
        if (row.Texts) (this->*row.Item)->setText(row.Texts(language, row.Index));
    };
    for (const TItemRow &row : MainMenuItems)
        setItem(row);
    for (const TPopupMenu &popup : PopupMenus)
        for (const TItemRow &row : popup.Items)
            setItem(row);
    PopupMenu_ClearBookmarks->setText(GetLangPopupMenu(language, 10));

    for (const auto &bar : ToolBars)
        for (const TButtonRow &button : bar.Buttons)
            if (button.Button) {
                const QString hint = button.Hints(language, button.Index);
                (this->*button.Item)->setToolTip(hint);
                (this->*button.Button)->setAccessibleName(hint); // uses "New File", not "File" as in the menu
            }
}

static const char CommandPresent[] = "CommandPresent";

void TMainWindowControls::MarkCommandPresent(QAction *item) {
    item->setProperty(CommandPresent, true);
    item->setEnabled(true);
}

void TMainWindowControls::BindColumn(QAction *item, TVirtualStringTree &tree, int column) {
    MarkCommandPresent(item);
    item->setChecked(true);
    // The signal is toggled(), not triggered(), because loading the settings also changes the check mark.
    QObject::connect(item, &QAction::toggled, &tree,
                     [&tree, column](bool on) { tree.setColumnHidden(column, !on); });
}

void TMainWindowControls::SetItemEnabled(QAction *item, bool enabled) {
    item->setEnabled(enabled && item->property(CommandPresent).toBool());
}
