#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Messages.h"
#include "ide/texts/Multilanguage.h"

// Looks for pages whose files another program has changed. One question a tick: while it is open, pages may
// come and go. Of many pages each tick looks at some: their disk may be in the network.
void TEditCommands::Timer_ReloadFileTimer() {
    constexpr qsizetype most = 10;
    if (!m_Window.Pages.MayAskUnbidden()) return;
    m_Window.Pages.ReadBuildProducts();
    const QList<TEditor *> pages = m_Window.Pages.Editors();
    for (qsizetype i = 0; i < std::min(most, pages.size()); ++i) {
        TEditor *editor = pages[m_nLookedAt++ % pages.size()];
        editor->ShowCaption();
        if (!editor->IsFileNews()) continue;
        editor->KeepText(); // unless it is read now
        QPointer<TEditor> page = editor;
        if (!AskUpdateFile(editor->GetFileName()) || !page) return;
        if (!m_Window.Pages.ReadAgain(*editor)) ShowMessageWindow(txCannotOpenFile);
        return;
    }
}
