// Part of TProjectCommands: closing a project, and leaving the IDE.

#include "ide/board/ui/BoardCommands.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/editor/ui/BookmarkCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/project/ui/ProjectTreeCommands.h"
#include "ide/settings/ui/SettingsCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

bool TProjectCommands::IsProjectOrPageModified() const {
    return (m_Window.Current.Project && m_Window.Current.IsModified) || m_Window.Pages.IsAnyPageModified();
}

bool TProjectCommands::SaveProjectBeforeClose() {
    QStringList files{m_Window.Current.Project->m_ProjectName};
    for (const TEditor *editor : m_Window.Pages.Editors())
        if (editor->IsModified()) files << FileNameOf(editor->GetFileName());
    const int answer = AskYesNo(GetLangMessage(g_iLanguage, txSaveBeforeClose) + "\n" + files.join(", "));
    const bool isOnBoard = !SoftwareEmulatorMode;
    if (!CloseAsAnswered(answer)) return false;
    if (isOnBoard) m_Window.BoardCommands->ResetWithoutProject();
    return true;
}

bool TProjectCommands::CloseAsAnswered(int answer) {
    if (answer == mrYes) return SaveAndClose();
    if (answer != mrNo) return false;
    CloseProjectWithoutSave();
    return true;
}

bool TProjectCommands::SaveAndClose() {
    if (!m_Window.Files->SaveAllPages()) return false;
    if (!SaveProject() && AskWithDefaultNo(GetLangMessage(g_iLanguage, txCloseUnsaved)) != mrYes)
        return false;
    CloseProjectWithoutSave();
    return true;
}

bool TProjectCommands::SaveAndCloseProject() {
    return m_Window.Current.RunExclusively([this] { return SaveAndClose(); });
}

void TProjectCommands::CloseProjectWithoutSave() {
    m_Window.Lcd->CloseLcdEditor();
    m_Window.Current.IsModified = false;
    m_Window.StopStepTimers();
    SoftwareEmulatorMode = false;
    m_Window.UseSoftwareEmulator->setChecked(false);

    (void)m_Window.Files->SaveAndCloseAllEditors(false);
    m_Window.Debug->CloseDebugger();
    if (m_Window.Current.Project) {
        m_Window.Current.Project.reset();
        m_Window.SettingsCommands->ShowProjectInSettings();
        m_Window.Current.IsLibrary = false;
        m_Window.Tree->ClearProjectTree();
        m_Window.Functions->RefreshFunctionList();
        m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Project);
        m_Window.Symbols->ClearEquWatchViews();
        m_Window.Bookmarks->PopupMenu_ClearBookmarksClick();
    }
    m_Window.SetStatusText(spChip, {});
    m_Window.PageControl_WIP->setCurrentWidget(m_Window.TabSheet_Watch);
    m_Window.UpdateMenuState();
}

bool TProjectCommands::ConfirmExit() {
    m_IsExitConfirmed = m_IsExitConfirmed || AskYesNo(txExitProgram) == mrYes;
    return m_IsExitConfirmed;
}

bool TProjectCommands::ExitOnRequest() {
    const bool isSaved = !IsProjectOrPageModified() && !m_Window.Lcd->IsPanelModified();
    m_IsExitConfirmed = true;
    m_IsExitRequested = !isSaved;
    // If there are no unsaved edits, keep the window open until Qt closes it, because another program may
    // cancel the logout.
    return isSaved || m_Window.close();
}

bool TProjectCommands::FormCloseQuery() {
    const bool isConfirmed = std::exchange(m_IsExitConfirmed, false);
    const bool isRequested = std::exchange(m_IsExitRequested, false);
    return m_Window.Current.RunExclusively([=, this] {
        if (!isConfirmed && AskYesNo(txExitProgram) != mrYes) return false;
        const QString project =
            m_Window.Current.Project ? m_Window.Current.Project->ProjectFile() : QString();
        int answer = mrYes;
        if (IsProjectOrPageModified()) {
            const QString question = "Are You Want To Save Before Close?";
            // If the user has pressed Ctrl+C in a terminal, he may already be typing the next command there.
            answer = isRequested ? AskInterrupting(question) : AskYesNo(question);
        }
        if (!CloseAsAnswered(answer)) return false;
        m_Window.Settings.m_asAutoOpenProjectName = project;
        QStringList unsavedFiles = m_Window.SettingsCommands->SaveUserColors();
        if (!m_Window.SaveIDESettingFile()) unsavedFiles << SettingsPath("default.ini");
        // Show a message box, because the output list disappears with the main window.
        if (!unsavedFiles.isEmpty()) ShowCannotWriteMessage(unsavedFiles.join("\n"));
        return true;
    });
}
