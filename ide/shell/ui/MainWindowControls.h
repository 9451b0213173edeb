#pragma once

#include "platform/controls/PageControl.h"
#include "platform/controls/Timer.h"

#include <QAction>
#include <QDockWidget>
#include <QLabel>
#include <QListWidget>
#include <QMainWindow>
#include <QMenu>
#include <QStatusBar>
#include <QTabWidget>
#include <QToolBar>
#include <QToolButton>
#include <QTreeWidget>

#include <array>

class TStringGrid;
class TSynCompletionProposal;
class TSynCppSyn;
class TSynEdit;
class TSynGeneralSyn;
class TValueListEditor;
class TVirtualStringTree;

// The panels of the status bar, from left to right.
enum TStatusPanel { spCaret, spInsertMode, spDebugStatus, spConnection, spChip, spRunTarget, spCount };

// Conditions for menu items. A menu item is only enabled if all of its conditions are met.
namespace MenuNeeds {
enum {
    Page = 1,       // an editor page is open
    Project = 2,    // a project is open
    Program = 4,    // the project builds a program, not a library
    Board = 8,      // the emulator board is the target, not the simulator
    Assembler = 16, // the project is written in assembler
    Lcd = 32        // the project's chip can control an LCD
};
}

// Creates and contains all controls of the main window. The tables in MainWindowMenus.cpp define the menus
// and tool bars. A tool button uses the action of a menu item, so both are always in the same state.
//
// The names of the controls must not be changed, even if they are misspelt (MainMenu_ToolsQTPCreater),
// because "default.ini" contains the names of menu items, panels and tool bars. Misspelt texts in the menus
// must not be changed either, because the manuals quote them.
class TMainWindowControls {
public:
    explicit TMainWindowControls(QMainWindow &window);

    // Translates all menus, tool buttons and tabs into this language.
    void SetControlTexts(unsigned language);

    // Enables or disables the menu item. An item without a handler always stays disabled.
    static void SetItemEnabled(QAction *item, bool enabled);
    static void MarkCommandPresent(QAction *item); // call this when a handler is bound to the item
    // Enables the menu items whose conditions are met, and disables those whose conditions are not.
    // "fulfilled" is a combination of MenuNeeds. Items without conditions do not change.
    void EnableMenuItems(int fulfilled);
    static constexpr char DefaultShortcut[] = "DefaultKey"; // the property with an item's default shortcut
    // Shows the column while the menu item is checked.
    static void BindColumn(QAction *item, TVirtualStringTree &tree, int column);

    void SetStatusText(TStatusPanel panel, const QString &text) {
        StatusBar_Edit_Panels[panel]->setText(text);
    }

    void ShowOutputLine(const QString &line); // adds the line to the output list
    void StopStepTimers();                    // ends automatic steps and the search for the next source line

    // Menu items
    QAction *MainMenu_File, *MainMenu_FileNew, *MainMenu_FileNewFile, *MainMenu_FileNewLibrary,
        *MainMenu_FileNewProject, *MainMenu_FileOpen, *MainMenu_FileOpenFile, *MainMenu_FileOpenLibrary,
        *MainMenu_FileOpenProject, *MainMenu_FileSave, *MainMenu_FileSaveAs, *MainMenu_FileSaveProject,
        *MainMenu_FileSaveProjectAs, *MainMenu_FileSaveAll, *MainMenu_FileClose, *MainMenu_FileCloseAll,
        *MainMenu_FilePageSetup, *MainMenu_FilePrint, *MainMenu_FileRecentFile, *MainMenu_FileRecentProject,
        *MainMenu_FileExit, *MainMenu_Edit, *MainMenu_EditUndo, *MainMenu_EditRedo, *MainMenu_EditCopy,
        *MainMenu_EditCut, *MainMenu_EditPaste, *MainMenu_EditDelete, *MainMenu_EditSelectAll,
        *MainMenu_EditFind, *MainMenu_EditFindPrevious, *MainMenu_EditFindNext, *MainMenu_EditFindInProject,
        *MainMenu_EditFindAndReplace, *MainMenu_EditGoTo, *MainMenu_View, *MainMenu_ViewProjectManager,
        *MainMenu_ViewFunctionViewer, *MainMenu_ViewMemoryWindow, *MainMenu_ViewRegistersViewer,
        *MainMenu_ViewWatch, *MainMenu_ViewICEStatusStack, *MainMenu_ViewProgramMemory,
        *MainMenu_ViewCVariables, *MainMenu_ViewASMFPlane1, *MainMenu_ViewASMFPlane2, *MainMenu_ViewASMRPlane,
        *MainMenu_ViewOutput, *MainMenu_ViewFindandSearchResult, *MainMenu_ViewLCDEditor,
        *MainMenu_ViewToolBar, *MainMenu_ViewToolBarFile, *MainMenu_ViewToolBarEdit,
        *MainMenu_ViewToolBarBuild, *MainMenu_ViewToolBarDebug, *MainMenu_Project, *MainMenu_ProjectAdd,
        *MainMenu_ProjectAddNew, *MainMenu_ProjectAddExistFiles, *MainMenu_ProjectRemove,
        *MainMenu_ProjectProjectSettings, *UseSoftwareEmulator, *MainMenu_Build, *MainMenu_BuildBuild,
        *MainMenu_BuildRebuild, *MainMenu_BuildBuildAndDownloadToICE, *MainMenu_BuildBuildAndDebugRun,
        *MainMenu_BuildCompileFile, *MainMenu_BuildConfiguration, *MainMenu_BuildConfigurationDebug,
        *MainMenu_BuildConfigurationRelease, *MainMenu_MakeLibrary, *MainMenu_Debug, *MainMenu_DebugPause,
        *MainMenu_DebugRunToCursor, *MainMenu_DebugGo, *MainMenu_DebugFreeRun, *MainMenu_DebugSingleStep,
        *MainMenu_DebugAutoSingleStep, *MainMenu_DebugStepOver, *MainMenu_DebugAutoStepOver,
        *MainMenu_DebugStepOut, *MainMenu_DebugAutoStepOut, *MainMenu_DebugResetICE,
        *MainMenu_DebugInitializeICEBoard, *MainMenu_DebugInsertRemoveBreakPoint,
        *MainMenu_DebugRemoveAllBreakPoint, *MainMenu_DebugASMCodeDebugIntoMarco,
        *MainMenu_DebugDebugWithListFile, *MainMenu_DebugDebugWithSourceFile, *MainMenu_Tools,
        *MainMenu_ToolsLanguage, *MainMenu_ToolsLanguageEnglish, *MainMenu_ToolsLanguageSimplifiedChinese,
        *MainMenu_ToolsLanguageTraditionalChinese, *MainMenu_ToolsQTPCreater, *MainMenu_ToolsLCDEditor,
        *MainMenu_ToolsOptions, *MainMenu_ToolsCorvo94ConvertToCorvo95,
        *MainMenu_ToolsCorvo95ConvertToCorvo96, *MainMenu_ToolsCorvo95ConvertToCorvo98,
        *MainMenu_ToolsCorvo67ConvertToCorvo68, *MainMenu_ToolsCorvo75ConvertToCorvo76,
        *Corvo03ConverttoCorvo04, *MainMenu_ProgramRequestForm, *MainMenu_ProgramRequestFormHex,
        *MainMenu_Window, *MainMenu_Help, *MainMenu_HelpHelp, *MainMenu_Help_C_um, *MainMenu_Help_ASM_um,
        *MainMenu_HelpUpdateNewVersionCheck, *MainMenu_HelpAbout;

    // Popup menus
    QMenu *PopupMenu_Toolbar, *PopupMenu_PageControl_Edit, *PopupMenu_MainMenu_Edit,
        *PopupMenu_TreeView_Project, *PopupMenu_Registers, *PopupMenu_EQUWatch, *PopupMenu_WatchList;
    QAction *PopupMenu_ToolBar_File, *PopupMenu_ToolBar_Edit, *PopupMenu_ToolBar_Build,
        *PopupMenu_ToolBar_Debug, *PopupMenu_PageControl_Edit_Close, *PopupMenu_PageControl_Edit_CloseAll,
        *PopupMenu_EditUndo, *PopupMenu_EditRedo, *PopupMenu_EditCopy, *PopupMenu_EditCut,
        *PopupMenu_EditPaste, *PopupMenu_EditDelete, *PopupMenu_EditSelectAll, *PopupMenu_SetBookmarks,
        *PopupMenu_GotoBookmarks, *PopupMenu_AddToWatch, *PopupMenu_Project_AddExistFile,
        *PopupMenu_Project_Remove, *PopupMenu_SetMainFile, *PopupMenu_Project_ProjectSettings,
        *PopupMenu_Register_Binary, *PopupMenu_Register_Hexadecimal, *PopupMenu_Register_Value,
        *PopupMenu_EQUWatch_Binary, *PopupMenu_EQUWatch_Hexadecimal, *PopupMenu_EQUWatch_Value, *EditWatch,
        *AddWatch, *InsertWatch, *DeleteWatch;
    std::array<QAction *, 10> PopupMenu_SetBookmark, PopupMenu_GotoBookmark;
    QAction *PopupMenu_ClearBookmarks;

    // Tool bars
    QToolBar *ToolBar_File, *ToolBar_Edit, *ToolBar_Build, *ToolBar_Debug;
    QToolButton *ToolButton_FileNewFile, *ToolButton_FileNewProject, *ToolButton_FileOpenFile,
        *ToolButton_FileOpenProject, *ToolButton_FileSave, *ToolButton_FileSaveAll, *ToolButton_EditUndo,
        *ToolButton_EditRedo, *ToolButton_EditCopy, *ToolButton_EditCut, *ToolButton_EditPaste,
        *ToolButton_EditDelete, *ToolButton_EditFind, *ToolButton_EditFindPrevious, *ToolButton_EditFindNext,
        *ToolButton_EditFindInProject, *ToolButton_EditFindAndReplace, *MainMenu_ProjectSettings,
        *ToolButton_BuildBuild, *ToolButton_BuildRebuild, *ToolButton_BuildCompileFile,
        *ToolButton_BuildBuildAndDownloadToICE, *ToolButton_BuildBuildAndDebugRun, *ToolButton_DebugPause,
        *ToolButton_DebugRunToCursor, *ToolButton_DebugGo, *ToolButton_DebugFreeRun,
        *ToolButton_DebugSingleStep, *ToolButton_DebugAutoSingleStep, *ToolButton_DebugStepOver,
        *ToolButton_DebugAutoStepOver, *ToolButton_DebugResetICE, *ToolButton_DebugInitializeICEBoard,
        *ToolButton_DebugInsertRemoveBreakPoint, *ToolButton_DebugRemoveAllBreakPoint;

    // Dockable panels and their pages
    QDockWidget *Panel_PFM, *Panel_Registers, *Panel_OS, *Panel_CVAV, *Panel_WIP;
    QTabWidget *PageControl_PFM, *PageControl_Registers, *PageControl_OS, *PageControl_CVAV, *PageControl_WIP;
    QWidget *TabSheet_Project, *TabSheet_Functions, *TabSheet_Memory, *TabSheet_Memory1, *TabSheet_Memory2;
    QWidget *TabSheet_Registers_F1, *TabSheet_Registers_F2, *TabSheet_Registers_F3, *TabSheet_Registers_F4,
        *TabSheet_Registers_R;
    QWidget *TabSheet_Output, *TabSheet_SearchResult;
    QWidget *TabSheet_CVariables, *TabSheet_ASM_F_Plane1, *TabSheet_ASM_F_Plane2, *TabSheet_ASM_R_Plane,
        *TabSheet_ASM_F_Plane3, *TabSheet_ASM_F_Plane4;
    QWidget *TabSheet_Watch, *TabSheet_ICEStatusStack, *TabSheet_ProgramMemory;

    // The contents of the pages
    QTreeWidget *TreeView_Project;
    QListWidget *ListBox_FunctionList, *ListBox_Output, *ListBox_SearchResult, *Watch_list;
    TStringGrid *StringGrid_F_Plane1, *StringGrid_F_Plane2, *StringGrid_F_Plane3, *StringGrid_F_Plane4,
        *StringGrid_R_Plane, *StringGrid_EEPROM;
    TVirtualStringTree *VirtualStringTree_Registers_F0, *VirtualStringTree_Registers_F1,
        *VirtualStringTree_Registers_F2, *VirtualStringTree_Registers_F3, *VirtualStringTree_Registers_R;
    TVirtualStringTree *VirtualStringTree_C_Variables, *VirtualStringTree_ASM_F_Plane1,
        *VirtualStringTree_ASM_F_Plane2, *VirtualStringTree_ASM_F_Plane3, *VirtualStringTree_ASM_F_Plane4,
        *VirtualStringTree_ASM_R_Plane;
    TValueListEditor *ValueListEditor_ICE, *ValueListEditor_Stack;
    TSynEdit *SynEdit_ProgramMemory;

    // The editor in the middle
    QWidget *Panel_Editor;
    TPageControl *PageControl_Edit;
    QStatusBar *StatusBar_Edit;
    std::array<QLabel *, spCount> StatusBar_Edit_Panels;
    TSynGeneralSyn *SynGeneralSyn_mainWindow;
    TSynCppSyn *SynCppSyn_mainWindow;
    TSynCompletionProposal *SynCompletionProposal_ASM, *SynCompletionProposal_C;

    TTimer *Timer_AutoSingleStep, *Timer_AutoStepOver, *Timer_DebugStatusDisplay, *Timer_USBConnectionStatus,
        *Timer_SearchSourceCode, *Timer_ReloadFile, *Timer_KillHint, *Timer_WebCheck;

private:
    void CreateMenus(QMainWindow &window);
    void CreateBookmarkItems();
    void CreateToolBars(QMainWindow &window);
    void SetMenuTexts(unsigned language);
    void CreatePanels(QMainWindow &window);
    void FillPanels();
    void CreateEditor(QMainWindow &window);
    void CreateTimers(QMainWindow &window);
};
