// Part of TProjectCommands: reloading a project file that another program has changed.

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/editor/Bookmarks.h"
#include "ide/editor/ui/Editor.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/LoadedProject.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"

void TProjectCommands::Timer_ReloadFileTimer() {
    if (m_Window.Pages.CanInterruptUser()) AskToReloadProject(false);
}

// The user cannot close the project while the question is open, because of RunExclusively(). But he can close
// it while the running program is being stopped, so the last step checks again whether there is a project.
void TProjectCommands::AskToReloadProject(bool isAskedAgain) {
    const bool isWanted = m_Window.Current.RunExclusively([=, this] {
        if (!m_Window.Current.Project) return false;
        QElapsedTimer duration;
        duration.start();
        const bool isNewVersion = m_ProjectFile.TakeChange();
        // A disconnected network disk can block the IDE for a long time, so do not check again too soon.
        m_Window.Timer_ReloadFile->ThrottleAfter(duration);
        const QString warning =
            m_Window.Current.IsModified ? GetLangMessage(g_iLanguage, txSettingsLost) : QString();
        return (isNewVersion || (isAskedAgain && m_ProjectFile.IsChanged())) &&
               AskUpdateFiles({m_Window.Current.Project->ProjectFile()}, warning);
    });
    if (!isWanted) return;
    m_Window.Target->StopThen([this] {
        m_Window.Current.RunExclusively([this] { return m_Window.Current.Project && ReloadProject(); });
    });
}

// Reloads the project's list of files and its settings. Keeps the open editor pages with their unsaved edits,
// the breakpoints and so on, because the changed file may come from another user, and contain his
// breakpoints.
bool TProjectCommands::ReloadProject() {
    StoreWorkState();
    const TProjectManager &old = *m_Window.Current.Project;
    TLoadedProject opened = LoadProject(old.ProjectFile(), m_Window.Brand, Form_NewProjectWindow->m_ChipList,
                                        m_Window.Current.PiccSearch);
    if (opened.Error) {
        ShowMessageWindow(opened.Error);
        return false;
    }
    TBookmarks bookmarks; // adds the unused bookmarks, which are missing from the file of a new project
    bookmarks.SetTexts(opened.Project->m_BookmarkList);
    opened.Project->m_BookmarkList = bookmarks.Texts();
    const QByteArray fileContent =
        opened.Project->FileContent(opened.Chip->FPlane3->Size, opened.Chip->FPlane4->Size);
    opened.Project->CopyWorkState(old);
    const QPointer<TEditor> page = m_Window.Pages.GetEditor();
    // Keep the LCD editor open, unless the project now needs the other LCD editor, has another chip or no
    // longer has a panel. If the editor contained unsaved changes and the user refused to close it,
    // ShowProject() would open a second editor in front of it. ShowProject() sends the panel again.
    const bool hasLostPanel = opened.Project->m_LcdFiles.isEmpty() && !old.m_LcdFiles.isEmpty();
    if (opened.Project->ChooseLcdEditor() == m_Window.Current.UsesSegmira &&
        opened.Project->m_ChipType == old.m_ChipType && !hasLostPanel)
        m_Window.Lcd->EndLcdDebugDisplay();
    else
        m_Window.Lcd->CloseLcdEditor();
    m_Window.StopStepTimers();
    m_Window.Debug->CloseDebugger();
    m_Window.Current.IsModified = false; // the settings are now those in the file
    ShowProject(std::move(opened));
    // The breakpoints, open pages and so on in the file may differ from those in this window. Remember the
    // content of the file, so that the next save notices the difference.
    if (!m_StoredProject.isEmpty()) m_StoredProject = fileContent;
    if (page) m_Window.PageControl_Edit->setCurrentWidget(page);
    m_Window.Pages.ReloadProjectFileEditor();
    return true;
}
