#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"

#include <QScopeGuard>

// Their disk may be slow, or away: each tick looks at some pages, in turn.
TEditor *TEditCommands::FindFileNews() {
    QElapsedTimer look;
    look.start();
    const auto rest = qScopeGuard([&] { m_Window.Timer_ReloadFile->RestAfter(look); });
    const QList<TEditor *> pages = m_Window.Pages.Editors();
    for (qsizetype i = 0; i < pages.size() && (i == 0 || look.elapsed() < LongestLookMs); ++i) {
        TEditor *editor = pages[m_nLookedAt++ % pages.size()];
        m_Window.Pages.ReadBuildProduct(*editor);
        editor->ShowCaption();
        if (editor->IsFileNews()) return editor;
    }
    return nullptr;
}

// Looks for pages whose files another program has changed. One question a tick: while it is open, pages may
// come and go.
void TEditCommands::Timer_ReloadFileTimer() {
    if (!m_Window.Pages.MayAskUnbidden()) return;
    TEditor *first = FindFileNews();
    if (!first) return;
    QList<QPointer<TEditor>> pages{first};
    // Version control changes many files at once: one answer serves all pages in which nobody has typed.
    if (!first->HasTypedText())
        for (TEditor *other : m_Window.Pages.Editors())
            if (other != first && !other->HasTypedText() && other->IsFileNews()) pages << other;
    QStringList paths;
    for (TEditor *page : pages) {
        paths << page->GetFileName();
        page->KeepText(); // unless it is read now
    }
    if (!AskUpdateFiles(paths)) return;
    for (TEditor *page : pages)
        if (page && !page->IsFileGone() && !m_Window.Pages.ReadAgain(*page))
            ShowMessageWindow(txCannotOpenFile);
    m_Window.Functions->RefreshFunctionList(); // sources without a page may have changed, too
}
