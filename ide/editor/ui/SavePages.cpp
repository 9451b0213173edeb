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

QString TFileCommands::AskFileName(TEditor *editor) {
    m_Window.PageControl_Edit->setCurrentWidget(editor); // the user sees what is to be named
    const TProjectManager *project = m_Window.Current.Project.get();
    TFileQuestion question{.Caption = GetLangFileMenu(g_iLanguage, 10), .Kind = TFileQuestion::SaveFile};
    if (!project) {
        question.Filters = TextFilter;
    } else {
        const bool assembler = project->m_Compiler == "ASM",
                   isListed = m_Window.Current.IsListedInProject(editor->GetFileName());
        question.Folder = project->m_ProjectFolder;
        question.Filters = assembler && isListed ? AssemblerFilter : SourceFilter;
        question.Filter = assembler && !isListed ? 2 : 0;
    }
    QString path = AskForFile(question);
    return !path.isEmpty() && AskOverwriteFile(path) == mrYes ? path : QString();
}

bool TFileCommands::WritePage(TEditor *editor, const QString &chosen) {
    const QString path = m_Window.Pages.PathOf(chosen);
    TEditor *other = m_Window.Pages.FindEditor(path);
    // It may show a file whose name has other letters. That one stays.
    if (other && QFileInfo::exists(path) != QFileInfo::exists(other->GetFileName())) other = nullptr;
    if (other == editor) other = nullptr;
    if (other && other->IsModified()) {
        ShowMessageWindow(QDir::toNativeSeparators(path) + " is open in another page and has been changed.");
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
    m_Window.Pages.CloseEditor(other); // one page for one file
    return true;
}

// Who kept his text when another program wrote the file, or took it back by undo, has not said yet that it
// may replace the other one.
bool TFileCommands::WriteOwnFile(TEditor *editor) {
    const QString path = editor->GetFileName();
    if (!editor->DetectSaveConflict() || AskOverwriteChanged(path) == mrYes) return WritePage(editor, path);
    editor->ReportFileChangeAgain();
    return false;
}

// A page that was never saved gets its first name. In the project it takes the place of its old entry.
bool TFileCommands::SaveUnderNewName(TEditor *editor) {
    QString path = AskFileName(editor);
    if (path.isEmpty()) return false;
    TProjectManager *project =
        m_Window.Current.IsListedInProject(editor->GetFileName()) ? m_Window.Current.Project.get() : nullptr;
    if (const QString refusal = project ? m_Window.Current.FileRejectionReason(path) : QString();
        !refusal.isEmpty()) {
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
        (void)m_Window.Current.SaveProject(); // its file still names the old entry; a failure was told
    }
    return true;
}

bool TFileCommands::SaveFileA(TEditor *editor) {
    const QString name = editor->GetFileName();
    if (!(editor->IsNeverSaved() ? SaveUnderNewName(editor) : WriteOwnFile(editor))) return false;
    m_Window.Functions->RefreshFunctionsOf(*editor);
    if (editor->GetFileName() != name) m_Window.Pages.RegisterEditor(editor);
    RememberRecentFile(editor->GetFileName());
    return true;
}

// A program that runs must not lose its sources: it is paused first, and can be built anew afterwards.
bool TFileCommands::SavePaused(bool changesProgram, const std::function<bool()> &save) {
    bool pause = changesProgram && TargetState.IsRunning();
    if (pause) {
        ShowInterruptingMessage("Code had been changed, must pause the debug process.");
        m_Window.Target->Pause();
        m_Window.Target->StopThen([] {}); // for the text, in which the caret stays
    }
    if (!save()) return false;
    if (pause && AskWithDefaultNo(txMustRebuild) == mrYes) OnRebuildWanted();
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
    bool saved = true; // one page that cannot be written keeps no other from being saved
    for (TEditor *editor : m_Window.Pages.Editors()) {
        if (!editor->IsModified()) continue;
        // Another branch may lack it for good.
        if (editor->IsFileDeleted() && !editor->HasUnsavedEdits() &&
            AskRecreateFile(editor->GetFileName()) != mrYes)
            continue;
        if (!SaveEditorPage(editor)) saved = false;
    }
    return saved;
}

bool TFileCommands::SaveAndCloseAllEditors(bool save) {
    if (save && !SaveAllPages()) return false;
    m_Window.Pages.ChangeMany([this] {
        for (TEditor *editor : m_Window.Pages.Editors()) {
            if (!editor->IsNeverSaved()) RememberRecentFile(editor->GetFileName());
            m_Window.Pages.CloseEditor(editor);
        }
    });
    m_Window.SaveIDESettingFile();
    return true;
}

int TFileCommands::AskSaveBeforeClose() { return AskYesNo(txSaveBeforeClose); }
