#include "ide/editor/EditCommands.h"

#include "ide/editor/Editor.h"
#include "ide/editor/GotoWindow.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Numbers.h"

#include <QLineEdit>

void TEditCommands::BindCommands() {
    using W = TForm_MainWindow;
    W &w = m_Window;
    const std::tuple<QAction *, QAction *, void (TEditCommands::*)()> Items[] = {
        {w.MainMenu_EditUndo, w.PopupMenu_EditUndo, &W::MainMenu_EditUndoClick},
        {w.MainMenu_EditRedo, w.PopupMenu_EditRedo, &W::MainMenu_EditRedoClick},
        {w.MainMenu_EditCopy, w.PopupMenu_EditCopy, &W::MainMenu_EditCopyClick},
        {w.MainMenu_EditCut, w.PopupMenu_EditCut, &W::MainMenu_EditCutClick},
        {w.MainMenu_EditPaste, w.PopupMenu_EditPaste, &W::MainMenu_EditPasteClick},
        {w.MainMenu_EditDelete, w.PopupMenu_EditDelete, &W::MainMenu_EditDeleteClick},
        {w.MainMenu_EditSelectAll, w.PopupMenu_EditSelectAll, &W::MainMenu_EditSelectAllClick},
        {w.MainMenu_EditFind, nullptr, &W::MainMenu_EditFindClick},
        {w.MainMenu_EditFindPrevious, nullptr, &W::MainMenu_EditFindPreviousClick},
        {w.MainMenu_EditFindNext, nullptr, &W::MainMenu_EditFindNextClick},
        {w.MainMenu_EditFindInProject, nullptr, &W::MainMenu_EditFindInProjectClick},
        {w.MainMenu_EditFindAndReplace, nullptr, &W::MainMenu_EditFindAndReplaceClick},
        {w.MainMenu_EditGoTo, nullptr, &W::MainMenu_EditGoToClick},
        {w.PopupMenu_ClearBookmarks, nullptr, &W::PopupMenu_ClearBookmarksClick},
    };
    for (auto [item, popupItem, handler] : Items) {
        w.Bind(item, handler);
        if (popupItem) w.Bind(popupItem, handler);
    }
    for (int slot = 0; slot < TBookmarks::Count; ++slot) {
        w.Bind(w.PopupMenu_SetBookmark[slot], &W::PopupMenu_SetBookmarksClick, slot);
        w.Bind(w.PopupMenu_GotoBookmark[slot], &W::PopupMenu_GotoBookmarksClick, slot);
    }
    w.Bind(w.Timer_ReloadFile, &TTimer::timeout, &W::Timer_ReloadFileTimer);
    LoadCodeCompletionKeyWords();
}

void TEditCommands::MainMenu_EditUndoClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->Undo();
}
void TEditCommands::MainMenu_EditRedoClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->Redo();
}
void TEditCommands::MainMenu_EditCopyClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->CopyToClipboard();
}
void TEditCommands::MainMenu_EditCutClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->CutToClipboard();
}
void TEditCommands::MainMenu_EditPasteClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->PasteFromClipboard();
}
void TEditCommands::MainMenu_EditDeleteClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->ClearSelection();
}
void TEditCommands::MainMenu_EditSelectAllClick() {
    if (TEditor *editor = m_Window.GetEditor()) editor->SelectAll();
}

void TEditCommands::MainMenu_EditGoToClick() {
    TEditor *editor = m_Window.GetEditor();
    if (!editor || Form_GotoWindow->ShowModal() != mrOk) return;
    const QString text = Form_GotoWindow->Edit_Goto->text();
    bool fits = false;
    const int line = text.toInt(&fits);
    if (!fits || !IsDecimalString(text)) return m_Window.ShowMessageWindow(txKeyInNumber);
    editor->GotoLine(line);
    editor->setFocus();
}
