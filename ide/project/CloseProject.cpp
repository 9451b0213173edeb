#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

bool TProjectCommands::IsProjectOrPageModified() const {
    return (m_pProjectManager && m_bProjectModified) || m_Window.IsAnyPageModified();
}

bool TProjectCommands::SaveAllPages() {
    bool saved = true; // one page that cannot be written keeps no other from being saved
    for (TEditor *editor : m_Window.Editors())
        if (editor->IsModified() && !m_Window.SaveEditorPage(editor)) saved = false;
    return saved;
}

bool TProjectCommands::SaveProjectBeforeClose() {
    QStringList files{m_pProjectManager->m_ProjectName};
    for (const TEditor *editor : m_Window.Editors())
        if (editor->IsModified()) files << FileNameOf(editor->GetFileName());
    const int answer =
        m_Window.AskYesNo(GetLangMessage(g_iLanguage, txSaveBeforeClose) + "\n" + files.join(", "));
    if (answer == mrYes ? !SaveAllPages() || !SaveProject() : answer != mrNo) return false;
    CloseProjectWithoutSave();
    return true;
}

bool TProjectCommands::SaveAndClose() {
    if (!SaveAllPages()) return false;
    if (!SaveProject() &&
        m_Window.AskYesNo("The project could not be saved. Close it without saving?") != mrYes)
        return false;
    CloseProjectWithoutSave();
    return true;
}

bool TProjectCommands::SaveAndCloseProject() {
    return RunAlone([this] { return SaveAndClose(); });
}

void TProjectCommands::CloseProjectWithoutSave() {
    m_Window.CloseLcdEditor();
    m_bProjectModified = false;
    m_Window.StopStepTimers();
    SoftwareEmulatorMode = false;
    m_Window.UseSoftwareEmulator->setChecked(false);

    (void)m_Window.SaveAndCloseAllEditors(false);
    m_Window.CloseDebugger();
    if (m_pProjectManager) {
        m_pProjectManager.reset();
        m_Window.ShowProjectInSettings();
        LibraryMode = false;
        m_Window.ClearProjectTree();
        m_Window.RefreshFunctionList();
        m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Project);
        m_Window.ClearEquWatchViews();
        m_Window.PopupMenu_ClearBookmarksClick();
    }
    m_Window.SetStatusText(spChip, {});
    m_Window.PageControl_WIP->setCurrentWidget(m_Window.TabSheet_Watch);
    m_Window.ShowDebugStatusMessage(dsStopped);
    m_Window.UpdateMenuState();
}

bool TProjectCommands::FormCloseQuery() {
    return RunAlone([this] {
        if (m_Window.AskYesNo(txExitProgram) != mrYes) return false;
        const QString project = m_pProjectManager ? m_pProjectManager->ProjectFile() : QString();
        const int answer =
            IsProjectOrPageModified() ? m_Window.AskYesNo("Are You Want To Save Before Close?") : int(mrYes);
        if (answer == mrYes ? !SaveAndClose() : answer != mrNo) return false;
        if (answer == mrNo) CloseProjectWithoutSave();
        m_Window.m_Settings.m_asAutoOpenProjectName = project;
        QStringList lost = m_Window.SaveUserColors();
        if (!m_Window.SaveIDESettingFile()) lost << ProgramFolder() + "default.ini";
        // The output list, where such is told, goes with the window.
        if (!lost.isEmpty()) m_Window.ShowCannotWriteMessage(lost.join("\n"));
        return true;
    });
}
