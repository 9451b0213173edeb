// Part of TEditCommands: reloading open files that another program has changed.

#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/picc/PiccOptions.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"

#include <QListWidget>
#include <QScopeGuard>
#include <QScrollBar>

// Returns the next page whose file another program has changed, or null. Reloads changed build products
// without asking. Each call only checks pages for a limited time, because a network disk may be slow or
// disconnected. The next call continues with the remaining pages.
TEditor *TEditCommands::TakeNextFileChange() {
    QElapsedTimer duration;
    duration.start();
    const auto throttle = qScopeGuard([&] { m_Window.Timer_ReloadFile->ThrottleAfter(duration); });
    const QList<TEditor *> pages = m_Window.Pages.Editors();
    for (qsizetype i = 0; i < pages.size() && (i == 0 || duration.elapsed() < CheckLimitMs); ++i) {
        TEditor *editor = pages[m_nCheckedPages % pages.size()];
        ++m_nCheckedPages;
        m_Window.Pages.ReloadBuildProduct(*editor);
        editor->ShowCaption();
        if (editor->TakeFileChange()) return editor;
    }
    return nullptr;
}

// Adds a line to the output list that says that the program has not been built again. If the user pressed F10
// when the question about changed files opened, the question has swallowed the key, and the messages of the
// last build would look like the result.
static void ShowReloadNotice(QListWidget &output) {
    const QString notice = "Changed files have been reloaded, but not built.";
    if (output.count() == 0 || output.item(output.count() - 1)->text() == notice) return;
    const QScrollBar &bar = *output.verticalScrollBar();
    const bool isAtEnd = bar.value() == bar.maximum(); // otherwise, the user is reading earlier lines
    output.addItem(notice);
    if (isAtEnd) output.scrollToBottom();
}

// Asks only one question in each call, because pages may be opened and closed while the question is open.
void TEditCommands::Timer_ReloadFileTimer() {
    if (!m_Window.Pages.CanInterruptUser()) return;
    TEditor *first = TakeNextFileChange();
    if (!first) return;
    QList<QPointer<TEditor>> pages{first};
    // A version control system may have changed many files at once. Ask a single question about all changed
    // files without unsaved edits.
    if (!first->HasUnsavedEdits())
        for (TEditor *other : m_Window.Pages.Editors())
            if (other != first && !other->HasUnsavedEdits() && other->TakeFileChange()) pages << other;
    QStringList paths;
    for (TEditor *page : pages) {
        paths << page->GetFileName();
        page->KeepText(); // in case the user does not want to reload it
    }
    m_nQuestionsInARow = m_AnsweredRecently.hasExpired() ? 1 : m_nQuestionsInARow + 1;
    const bool isReloadWanted = AskUpdateFiles(paths);
    // Another program may keep writing to a file, for example to a log. After three questions in a row, the
    // user gets time to save his work or to close the page.
    const int pause = m_nQuestionsInARow < 3 ? 0 : 5000;
    m_Window.Timer_ReloadFile->PauseFor(pause);
    m_AnsweredRecently.setRemainingTime(pause + 3000);
    if (!isReloadWanted) return;
    for (TEditor *page : pages)
        if (page && !page->IsFileDeleted() && !m_Window.Pages.Reload(*page))
            ShowMessageWindow(txCannotOpenFile);
    m_Window.Functions->RefreshFunctionList(); // sources that are not open in a page may have changed, too
    const TOpenProject &open = m_Window.Current;
    if (open.Project && open.Chip &&
        m_Window.Inputs.HaveChanged(InputsOf(*open.Project, *open.Chip, m_Window.Brand)))
        ShowReloadNotice(*m_Window.ListBox_Output);
}
