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
        const qint64 age = TEditor::FileAge(editor->GetFileName());
        if (age == editor->GetDeclinedFileAge() || age == editor->GetFileAge()) continue;
        if (editor->HasFileChanged())
            editor->SetDeclinedFileAge(age); // unless it is read now
        else if (!editor->LacksTextOfOthers())
            continue;
        QPointer<TEditor> page = editor;
        if (!AskUpdateFile(editor->GetFileName()) || !page) return;
        if (!m_Window.Pages.ReadAgain(*editor)) ShowMessageWindow(txCannotOpenFile);
        return;
    }
}
