// Part of TFileCommands: saving pages.

#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <QDir>

static const QString AssemblerFilter =
    "assembly files (*.asm);;include files for assembly (*.inc);;text files (*.txt)";
static const QString SourceFilter = "source files (*.c);;header files(*.h);;" + AssemblerFilter;
static const QString TextFilter = "text files (*.txt);;all files (*.*)";

// Asks for the file name of a new page. Returns "" if the user cancels.
QString TFileCommands::AskFileName(TEditor *editor) {
    m_Window.PageControl_Edit->setCurrentWidget(editor); // shows the user which page the name is for
    const TProjectManager *project = m_Window.Current.Project.get();
    TFileQuestion question{.Caption = GetLangFileMenu(g_iLanguage, 10), .Kind = TFileQuestion::SaveFile};
    if (!project) {
        question.Filters = TextFilter;
    } else {
        const bool isAssembler = project->m_Compiler == "ASM",
                   isListed = m_Window.Current.IsListedInProject(editor->GetFileName());
        question.Folder = project->m_ProjectFolder;
        question.Filters = isAssembler && isListed ? AssemblerFilter : SourceFilter;
        question.Filter = isAssembler && !isListed ? 2 : 0;
    }
    QString path = AskForFile(question);
    return !path.isEmpty() && AskOverwriteFile(path) == mrYes ? path : QString();
}

// Saves the page to a file. If another page shows the same file, closes that page. Refuses to save if the
// other page is modified.
bool TFileCommands::WritePage(TEditor *editor, const QString &chosen) {
    const QString path = m_Window.Pages.BuildPathOf(chosen);
    TEditor *other = m_Window.Pages.FindEditor(path);
    // FindEditor() ignores case, so it may have found a different file, such as "Main.c" instead of "main.c".
    // If only one of the two paths exists, they cannot be the same file, and the other page stays open.
    if (other && QFileInfo::exists(path) != QFileInfo::exists(other->GetFileName())) other = nullptr;
    if (other == editor) other = nullptr;
    if (other && other->IsModified()) {
        ShowMessageWindow(
            GetLangMessage(g_iLanguage, txUnsavedInOtherPage).arg(QDir::toNativeSeparators(path)));
        return false;
    }
    if (!editor->FitsEncoding() &&
        AskWithDefaultNo(
            GetLangMessage(g_iLanguage, txSaveAsUtf8).arg(FileNameOf(path), editor->Encoding())) != mrYes)
        return false;
    if (!editor->SaveToFile(path)) {
        ShowCannotWriteMessage(path);
        return false;
    }
    m_Window.Pages.CloseEditor(other); // so that the file does not have two pages
    return true;
}

// Saves the page to its own file. If another program has changed the file, asks before overwriting it, even
// if the user has already refused to reload it.
bool TFileCommands::WriteOwnFile(TEditor *editor) {
    const QString path = editor->GetFileName();
    if (!editor->DetectSaveConflict() || AskOverwriteChanged(path) == mrYes) return WritePage(editor, path);
    editor->ReportFileChangeAgain();
    return false;
}

// Asks for a file name and saves a page that has never been saved before. If the project lists the page under
// its provisional name, replaces that name in the project.
bool TFileCommands::SaveUnderNewName(TEditor *editor) {
    QString path = AskFileName(editor);
    if (path.isEmpty()) return false;
    TProjectManager *project =
        m_Window.Current.IsListedInProject(editor->GetFileName()) ? m_Window.Current.Project.get() : nullptr;
    const QString refusal = project ? m_Window.Current.FileRejectionReason(path) : QString();
    if (!refusal.isEmpty()) {
        ShowMessageWindow(refusal);
        return false;
    }
    QString oldEntry = project ? project->EntryOf(editor->GetFileName()) : QString();
    if (!WritePage(editor, path)) return false;
    if (project) {
        project->RemoveFile(oldEntry);
        project->RemoveOtherFile(oldEntry);
        project->AddFile(project->EntryOf(path));
        m_Window.Functions->RefreshFunctionList();
        (void)m_Window.Current.SaveProject(); // shows a message if it fails
    }
    return true;
}

bool TFileCommands::SaveFileA(TEditor *editor) {
    const QString name = editor->GetFileName();
    const bool isSaved = editor->IsNeverSaved() ? SaveUnderNewName(editor) : WriteOwnFile(editor);
    if (!isSaved) return false;
    m_Window.Functions->RefreshFunctionsOf(*editor);
    if (editor->GetFileName() != name) m_Window.Pages.RegisterEditor(editor);
    RememberRecentFile(editor->GetFileName());
    return true;
}

// Calls "save" and returns its result. If "save" will change sources of the program, "changesProgram" must be
// true. A running program is then paused first, and the user is asked afterwards whether to rebuild it.
bool TFileCommands::SavePaused(bool changesProgram, const std::function<bool()> &save) {
    bool mustPause = changesProgram && TargetState.IsRunning();
    if (mustPause) {
        ShowInterruptingMessage("Code had been changed, must pause the debug process.");
        m_Window.Target->Pause();
        // Without this call, the interrupted run would move the caret to the line where the program stops.
        m_Window.Target->StopThen([] {});
    }
    if (!save()) return false;
    if (mustPause && AskWithDefaultNo(txMustRebuild) == mrYes) OnRebuildWanted();
    return true;
}

bool TFileCommands::SaveEditorPage(TEditor *editor) {
    return SavePaused(editor->IsModified() && m_Window.Pages.IsSource(*editor),
                      [&] { return SaveFileA(editor); });
}

bool TFileCommands::SaveEditorBeforeBuild(TEditor *editor) {
    return !editor->HasUnsavedEdits() || SaveFileA(editor);
}

bool TFileCommands::SaveAllPages() {
    bool saved = true;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (!editor->IsModified()) continue;
        // Ask before creating a deleted file again. It may be missing on purpose, for example because another
        // branch does not contain it.
        if (editor->IsFileDeleted() && !editor->HasUnsavedEdits() &&
            AskRecreateFile(editor->GetFileName()) != mrYes)
            continue;
        if (!SaveEditorPage(editor)) saved = false;
    }
    return saved;
}

bool TFileCommands::SaveAndCloseAllEditors(bool save) {
    if (save && !SaveAllPages()) return false;
    m_Window.Pages.ChangeWithHiddenTabs([this] {
        for (TEditor *editor : m_Window.Pages.Editors()) {
            if (!editor->IsNeverSaved()) RememberRecentFile(editor->GetFileName());
            m_Window.Pages.CloseEditor(editor);
        }
    });
    m_Window.SaveIDESettingFile();
    return true;
}

int TFileCommands::AskSaveBeforeClose() { return AskYesNo(txSaveBeforeClose); }
