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
#include "ide/texts/ui/Messages.h"

void TProjectCommands::Timer_ReloadFileTimer() {
    if (m_Window.Pages.CanInterruptUser()) OfferChangedProject(false);
}

// While the question is open, and until a run has ended, the project may be closed.
void TProjectCommands::OfferChangedProject(bool isAskedAgain) {
    const bool isWanted = m_Window.Current.RunExclusively([=, this] {
        if (!m_Window.Current.Project) return false;
        QElapsedTimer look;
        look.start();
        const bool isNews = m_ProjectFile.TakeChange();
        m_Window.Timer_ReloadFile->ThrottleAfter(look); // the disk may be away
        return (isNews || (isAskedAgain && m_ProjectFile.IsChanged())) &&
               AskUpdateFiles({m_Window.Current.Project->ProjectFile()});
    });
    if (!isWanted) return;
    m_Window.Target->StopThen([this] {
        m_Window.Current.RunExclusively([this] { return m_Window.Current.Project && ReloadProject(); });
    });
}

// The pages stay, with all that was typed, and so does the state of the work: a file that comes from
// elsewhere has that of somebody else.
bool TProjectCommands::ReloadProject() {
    StoreWorkState();
    const TProjectManager &old = *m_Window.Current.Project;
    TLoadedProject opened = LoadProject(old.ProjectFile(), m_Window.Brand, Form_NewProjectWindow->m_ChipList,
                                        m_Window.Current.PiccSearch);
    if (opened.Error) {
        ShowMessageWindow(opened.Error);
        return false;
    }
    TBookmarks bookmarks; // a new project's file lacks the free ones
    bookmarks.SetTexts(opened.Project->m_BookmarkList);
    opened.Project->m_BookmarkList = bookmarks.Texts();
    const QByteArray theirs =
        opened.Project->FileContent(opened.Chip->FPlane3->Size, opened.Chip->FPlane4->Size);
    opened.Project->CopyWorkState(old);
    const QPointer<TEditor> page = m_Window.Pages.GetEditor();
    m_Window.Lcd->CloseLcdEditor();
    m_Window.StopStepTimers();
    m_Window.Debug->CloseDebugger();
    ShowProject(std::move(opened));
    if (!m_StoredProject.isEmpty()) m_StoredProject = theirs; // which may lack the state of the work
    if (page) m_Window.PageControl_Edit->setCurrentWidget(page);
    m_Window.Pages.ReloadProjectFileEditor();
    return true;
}
