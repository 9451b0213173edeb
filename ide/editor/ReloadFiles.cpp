#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Messages.h"
#include "ide/texts/Multilanguage.h"

// Looks for pages whose files another program has changed. One question a tick: while it is open, pages may
// come and go.
void TEditCommands::Timer_ReloadFileTimer() {
    if (!m_Window.Pages.MayAskUnbidden()) return;
    m_Window.Pages.ReadBuildProducts();
    for (TEditor *editor : m_Window.Pages.Editors()) {
        editor->ShowCaption();
        if (!editor->IsFileNews()) continue;
        editor->KeepText(); // unless it is read now
        QPointer<TEditor> page = editor;
        if (!AskUpdateFile(editor->GetFileName()) || !page) return;
        if (!m_Window.Pages.ReadAgain(*editor)) ShowMessageWindow(txCannotOpenFile);
        return;
    }
}
