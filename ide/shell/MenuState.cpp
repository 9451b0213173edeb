#include "ide/editor/Editor.h"
#include "ide/editor/FindWindow.h"
#include "ide/shell/MainWindow.h"

using C = TMainWindowControls;

// What an item needs to be enabled; each further one must hold too.
enum TNeed { Pages = 1, Project = 2, Program = 4, Board = 8, Assembler = 16, Lcd = 32 };

static const struct {
    int Needs;
    std::vector<QAction * C::*> Items;
} ItemStates[] = {
    {Pages,
     {&C::MainMenu_FileSave, &C::MainMenu_FileSaveAs, &C::MainMenu_FileClose, &C::MainMenu_FilePrint,
      &C::MainMenu_EditDelete, &C::MainMenu_EditSelectAll, &C::MainMenu_EditFind,
      &C::MainMenu_EditFindPrevious, &C::MainMenu_EditFindNext, &C::MainMenu_EditFindAndReplace,
      &C::MainMenu_EditGoTo}},
    {Project,
     {&C::MainMenu_FileSaveProject, &C::MainMenu_FileSaveProjectAs, &C::MainMenu_FileCloseAll,
      &C::MainMenu_FileSaveAll, &C::MainMenu_ProjectAddNew, &C::MainMenu_ProjectAddExistFiles,
      &C::MainMenu_ProjectRemove, &C::MainMenu_ProjectProjectSettings, &C::MainMenu_BuildBuild,
      &C::MainMenu_BuildRebuild, &C::MainMenu_BuildConfigurationDebug,
      &C::MainMenu_BuildConfigurationRelease}},
    {Pages | Project, {&C::MainMenu_EditFindInProject, &C::MainMenu_BuildCompileFile}},
    {Project | Lcd, {&C::MainMenu_ViewLCDEditor}},
    {Project | Assembler, {&C::PopupMenu_SetMainFile}},
    {Project | Program,
     {&C::MainMenu_DebugGo, &C::MainMenu_DebugFreeRun, &C::MainMenu_DebugSingleStep,
      &C::MainMenu_DebugAutoSingleStep, &C::MainMenu_DebugPause, &C::MainMenu_DebugStepOver,
      &C::MainMenu_DebugAutoStepOver, &C::MainMenu_DebugStepOut, &C::MainMenu_DebugRunToCursor,
      &C::MainMenu_DebugResetICE, &C::MainMenu_DebugInsertRemoveBreakPoint,
      &C::MainMenu_DebugRemoveAllBreakPoint, &C::UseSoftwareEmulator}},
    {Project | Program | Board,
     {&C::MainMenu_BuildBuildAndDownloadToICE, &C::MainMenu_DebugInitializeICEBoard}},
};

void TShellCommands::UpdateMenuState() {
    TForm_MainWindow &w = m_Window;
    const TProjectManager *project = w.m_pProjectManager.get();
    if (!project) SoftwareEmulatorMode = false;

    int holds = 0;
    auto set = [&](TNeed need, bool is) { holds |= is ? need : 0; };
    set(Pages, w.PageControl_Edit->count() > 0);
    set(Project, project);
    set(Program, !w.LibraryMode);
    set(Board, !SoftwareEmulatorMode);
    set(Assembler, project && project->m_Compiler == "ASM");
    set(Lcd, w.HasLcd());
    for (const auto &[needs, items] : ItemStates)
        for (auto item : items)
            C::SetItemEnabled(w.*item, (holds & needs) == needs);

    if (Form_FindWindow) {
        QTabWidget &pages = *Form_FindWindow->PageControl_FindWindow;
        pages.setTabVisible(pages.indexOf(Form_FindWindow->TabSheet_FindInProject),
                            holds & Pages && holds & Project);
    }
    w.SetStatusText(spRunTarget, !project ? "" : SoftwareEmulatorMode ? "Simulator" : "ICE");
    UpdateCommandItems();
}

void TShellCommands::UpdateCommandItems() {
    TForm_MainWindow &w = m_Window;
    const TEditor *editor = w.GetEditor();
    auto enable = [](bool on, std::initializer_list<QAction *> items) {
        for (QAction *item : items)
            C::SetItemEnabled(item, on);
    };
    enable(editor && editor->CanUndo(), {w.MainMenu_EditUndo, w.PopupMenu_EditUndo});
    enable(editor && editor->CanRedo(), {w.MainMenu_EditRedo, w.PopupMenu_EditRedo});
    enable(editor && editor->CanCopy(), {w.MainMenu_EditCopy, w.PopupMenu_EditCopy, w.MainMenu_EditCut,
                                         w.PopupMenu_EditCut, w.PopupMenu_AddToWatch});
    enable(editor && editor->CanPaste(), {w.MainMenu_EditPaste, w.PopupMenu_EditPaste});

    TBufferCoord caret = editor ? editor->CaretXY() : TBufferCoord();
    w.SetStatusText(spCaret, editor ? QString("%1 : %2").arg(caret.Line).arg(caret.Char) : QString());
    w.SetStatusText(spInsertMode, !editor ? "" : editor->InsertMode() ? "Insert" : "Overwrite");
}
