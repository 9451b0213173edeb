// Part of TForm_MainWindow: the state of the menu items and the status bar.
#include "ide/debugger/DebugState.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FindWindow.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"

void TForm_MainWindow::UpdateMenuState() {
    const TProjectManager *project = Current.Project.get();
    if (!project) SoftwareEmulatorMode = false;

    const bool hasPage = PageControl_Edit->count() > 0;
    const auto when = [](bool is, int need) { return is ? need : 0; };
    EnableMenuItems(when(hasPage, MenuNeeds::Page) | when(project, MenuNeeds::Project) |
                    when(!Current.IsLibrary, MenuNeeds::Program) |
                    when(!SoftwareEmulatorMode, MenuNeeds::Board) |
                    when(project && project->m_Compiler == "ASM", MenuNeeds::Assembler) |
                    when(Current.HasLcd(), MenuNeeds::Lcd));

    if (Form_FindWindow)
        SetPageVisible(*Form_FindWindow->PageControl_FindWindow, Form_FindWindow->TabSheet_FindInProject,
                       hasPage && project);
    const QString target = SoftwareEmulatorMode ? "Simulator" : "ICE";
    SetStatusText(spRunTarget, project ? target : QString());
    UpdateCommandItems();
}

void TForm_MainWindow::UpdateCommandItems() {
    const TEditor *editor = Pages.GetEditor();
    auto enable = [](bool on, std::initializer_list<QAction *> items) {
        for (QAction *item : items)
            SetItemEnabled(item, on);
    };
    enable(editor && editor->CanUndo(), {MainMenu_EditUndo, PopupMenu_EditUndo});
    enable(editor && editor->CanRedo(), {MainMenu_EditRedo, PopupMenu_EditRedo});
    enable(editor && editor->CanCopy(), {MainMenu_EditCopy, PopupMenu_EditCopy, MainMenu_EditCut,
                                         PopupMenu_EditCut, PopupMenu_AddToWatch});
    enable(editor && editor->CanPaste(), {MainMenu_EditPaste, PopupMenu_EditPaste});

    QString caretText, insertMode;
    if (editor) {
        const TBufferCoord caret = editor->CaretXY();
        caretText = QString("%1 : %2").arg(caret.Line).arg(caret.Char);
        insertMode = editor->InsertMode() ? "Insert" : "Overwrite";
    }
    SetStatusText(spCaret, caretText);
    SetStatusText(spInsertMode, insertMode);
}
