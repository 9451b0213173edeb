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
    m_Window.Build->RecordInputs(); // which tells what pages are sources
    if (!ReloadPages()) return false;
    m_Window.Build->RecordInputs();
    m_Window.Functions->RefreshFunctionList(); // other programs may have changed sources without a page
    return true;
}

// What the tools read is what the user sees, also when another program has changed a file.
bool TWindowBuildHost::ReloadPages() {
    QStringList kept; // and nobody typed there
    for (TEditor *editor : m_Window.Pages.Editors())
        if (m_Window.Pages.IsSource(*editor) && !editor->HasUnsavedEdits() && editor->IsModified() &&
            editor->DetectFileChange())
            kept << editor->GetFileName();
    const bool areKeptWanted = kept.isEmpty() || AskUpdateFiles(kept);
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (!m_Window.Pages.IsSource(*editor) || !editor->DetectFileChange()) continue;
        // Who kept his text before may want it, or may have been typing when he was asked.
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
