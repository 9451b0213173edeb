#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"

#include <QScopeGuard>

// Their disk may be slow, or away: each tick looks at some pages, in turn.
TEditor *TEditCommands::TakeNextFileChange() {
    QElapsedTimer look;
    look.start();
    const auto rest = qScopeGuard([&] { m_Window.Timer_ReloadFile->ThrottleAfter(look); });
    const QList<TEditor *> pages = m_Window.Pages.Editors();
    for (qsizetype i = 0; i < pages.size() && (i == 0 || look.elapsed() < LongestLookMs); ++i) {
        TEditor *editor = pages[m_nLookedAt++ % pages.size()];
        m_Window.Pages.ReloadBuildProduct(*editor);
        editor->ShowCaption();
        if (editor->TakeFileChange()) return editor;
    }
    return nullptr;
}

// Looks for pages whose files another program has changed. One question a tick: while it is open, pages may
// come and go.
void TEditCommands::Timer_ReloadFileTimer() {
    if (!m_Window.Pages.CanInterruptUser()) return;
    TEditor *first = TakeNextFileChange();
    if (!first) return;
    QList<QPointer<TEditor>> pages{first};
    // Version control changes many files at once: one answer serves all pages in which nobody has typed.
    if (!first->HasUnsavedEdits())
        for (TEditor *other : m_Window.Pages.Editors())
            if (other != first && !other->HasUnsavedEdits() && other->TakeFileChange()) pages << other;
    QStringList paths;
    for (TEditor *page : pages) {
        paths << page->GetFileName();
        page->KeepText(); // unless it is read now
    }
    if (!AskUpdateFiles(paths)) return;
    for (TEditor *page : pages)
        if (page && !page->IsFileDeleted() && !m_Window.Pages.Reload(*page))
            ShowMessageWindow(txCannotOpenFile);
    m_Window.Functions->RefreshFunctionList(); // sources without a page may have changed, too
}
