#include "ide/build/ui/WindowBuildHost.h"

#include "ide/build/ui/BuildCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/picc/PiccSearch.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/controls/QuietWait.h"

#include <QDir>

void TWindowBuildHost::ClearOutput() { m_Window.ListBox_Output->clear(); }

void TWindowBuildHost::AddOutput(const QStringList &lines) {
    m_Window.ListBox_Output->addItems(lines);
    m_Window.ListBox_Output->scrollToBottom();
    PaintWindows();
}

void TWindowBuildHost::ShowMessage(const QString &message) { ShowInterruptingMessage(message); }
void TWindowBuildHost::WhileToolRuns() { PaintWindows(); }

bool TWindowBuildHost::ConfirmCompiler(const QString &program) {
    QStringList &chosen = m_Window.Settings.m_ExternalCompilers;
    if (KnownCompilers(chosen).contains(program)) return true;
    if (AskWithDefaultNo(GetLangMessage(g_iLanguage, txRunCompiler) + "\n" +
                         QDir::toNativeSeparators(program)) != mrYes)
        return false;
    chosen << program;
    m_Window.SaveIDESettingFile();
    return true;
}

bool TWindowBuildHost::SaveWork() {
    for (TEditor *editor : m_Window.Pages.Editors())
        if (!m_Window.Files->SaveEditorBeforeBuild(editor)) return false;
    m_Window.SaveIDESettingFile();
    if (!m_Window.Current.SaveBeforeBuild()) return false;
    m_Window.Build->RecordInputs(); // ReloadPages() needs this to know which pages are sources
    if (!ReloadPages()) return false;
    m_Window.Build->RecordInputs();
    m_Window.Functions->RefreshFunctionList(); // another program may have changed sources that are not open
    return true;
}

// Ensures that the files contain what the user sees. If another program has changed a source file, its page
// is reloaded or, if the user prefers the old text, saved. Returns false if the build must not start.
bool TWindowBuildHost::ReloadPages() {
    QStringList kept; // pages whose old text the user has chosen to keep and has not edited since
    for (TEditor *editor : m_Window.Pages.Editors())
        if (m_Window.Pages.IsSource(*editor) && !editor->HasUnsavedEdits() && editor->IsModified() &&
            editor->DetectFileChange())
            kept << editor->GetFileName();
    const bool areKeptWanted = kept.isEmpty() || AskUpdateFiles(kept);
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (!m_Window.Pages.IsSource(*editor) || !editor->DetectFileChange()) continue;
        // Asks the user again if he has kept the old text. He may have chosen this by mistake, because he was
        // typing when the first question appeared.
        bool isReloadWanted = true;
        if (editor->HasUnsavedEdits())
            isReloadWanted = AskUpdateFiles({editor->GetFileName()});
        else if (editor->IsModified())
            isReloadWanted = areKeptWanted;
        const bool isDone =
            isReloadWanted ? m_Window.Pages.Reload(*editor) : m_Window.Files->SaveFileA(editor);
        if (!isDone) return false;
    }
    return true;
}
