#include "ide/debugger/DebugState.h"
#include "ide/editor/Editor.h"
#include "ide/editor/FindWindow.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

using C = TMainWindowControls;

// What an item needs to be enabled; each further one must hold too.
enum TNeed { nePages = 1, neProject = 2, neProgram = 4, neBoard = 8, neAssembler = 16, neLcd = 32 };

static const struct {
    int Needs;
    std::vector<QAction * C::*> Items;
} ItemStates[] = {
    {nePages,
     {&C::MainMenu_FileSave, &C::MainMenu_FileSaveAs, &C::MainMenu_FileClose, &C::MainMenu_FilePrint,
      &C::MainMenu_EditDelete, &C::MainMenu_EditSelectAll, &C::MainMenu_EditFind,
      &C::MainMenu_EditFindPrevious, &C::MainMenu_EditFindNext, &C::MainMenu_EditFindAndReplace,
      &C::MainMenu_EditGoTo}},
    {neProject,
     {&C::MainMenu_FileSaveProject, &C::MainMenu_FileSaveProjectAs, &C::MainMenu_FileCloseAll,
      &C::MainMenu_FileSaveAll, &C::MainMenu_ProjectAddNew, &C::MainMenu_ProjectAddExistFiles,
      &C::MainMenu_ProjectRemove, &C::MainMenu_ProjectProjectSettings, &C::MainMenu_BuildBuild,
      &C::MainMenu_BuildRebuild, &C::MainMenu_BuildConfigurationDebug,
      &C::MainMenu_BuildConfigurationRelease}},
    {nePages | neProject, {&C::MainMenu_EditFindInProject, &C::MainMenu_BuildCompileFile}},
    {neProject | neLcd, {&C::MainMenu_ViewLCDEditor}},
    {neProject | neAssembler, {&C::PopupMenu_SetMainFile}},
    {neProject | neProgram,
     {&C::MainMenu_DebugGo, &C::MainMenu_DebugFreeRun, &C::MainMenu_DebugSingleStep,
      &C::MainMenu_DebugAutoSingleStep, &C::MainMenu_DebugPause, &C::MainMenu_DebugStepOver,
      &C::MainMenu_DebugAutoStepOver, &C::MainMenu_DebugStepOut, &C::MainMenu_DebugRunToCursor,
      &C::MainMenu_DebugResetICE, &C::MainMenu_DebugInsertRemoveBreakPoint,
      &C::MainMenu_DebugRemoveAllBreakPoint, &C::UseSoftwareEmulator}},
    {neProject | neProgram | neBoard,
     {&C::MainMenu_BuildBuildAndDownloadToICE, &C::MainMenu_DebugInitializeICEBoard}},
};

void TForm_MainWindow::UpdateMenuState() {
    const TProjectManager *project = Open.Project.get();
    if (!project) SoftwareEmulatorMode = false;

    int holds = 0;
    auto set = [&](TNeed need, bool is) { holds |= is ? need : 0; };
    set(nePages, PageControl_Edit->count() > 0);
    set(neProject, project);
    set(neProgram, !Open.IsLibrary);
    set(neBoard, !SoftwareEmulatorMode);
    set(neAssembler, project && project->m_Compiler == "ASM");
    set(neLcd, Open.HasLcd());
    for (const auto &[needs, items] : ItemStates)
        for (auto item : items)
            C::SetItemEnabled(this->*item, (holds & needs) == needs);

    if (Form_FindWindow) {
        QTabWidget &pages = *Form_FindWindow->PageControl_FindWindow;
        pages.setTabVisible(pages.indexOf(Form_FindWindow->TabSheet_FindInProject),
                            holds & nePages && holds & neProject);
    }
    SetStatusText(spRunTarget, !project ? "" : SoftwareEmulatorMode ? "Simulator" : "ICE");
    UpdateCommandItems();
}

void TForm_MainWindow::UpdateCommandItems() {
    const TEditor *editor = Pages.GetEditor();
    auto enable = [](bool on, std::initializer_list<QAction *> items) {
        for (QAction *item : items)
            C::SetItemEnabled(item, on);
    };
    enable(editor && editor->CanUndo(), {MainMenu_EditUndo, PopupMenu_EditUndo});
    enable(editor && editor->CanRedo(), {MainMenu_EditRedo, PopupMenu_EditRedo});
    enable(editor && editor->CanCopy(), {MainMenu_EditCopy, PopupMenu_EditCopy, MainMenu_EditCut,
                                         PopupMenu_EditCut, PopupMenu_AddToWatch});
    enable(editor && editor->CanPaste(), {MainMenu_EditPaste, PopupMenu_EditPaste});

    TBufferCoord caret = editor ? editor->CaretXY() : TBufferCoord();
    SetStatusText(spCaret, editor ? QString("%1 : %2").arg(caret.Line).arg(caret.Char) : QString());
    SetStatusText(spInsertMode, !editor ? "" : editor->InsertMode() ? "Insert" : "Overwrite");
}
