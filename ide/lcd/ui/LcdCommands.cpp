#include "ide/lcd/ui/LcdCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/lcd/ui/PanelLibrary.h"
#include "ide/lcd/ui/PixmiraLink.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Paths.h"
#include "platform/controls/FocusKeeper.h"
#include "segmira/Segmira.h"

#include <QApplication>
#include <QEvent>
#include <QTimer>
#include <QWindow>

#include <functional>

namespace {

// Keeps the IDE's modal dialogs in front of the LCD editors, which can stay on top of all other windows. If a
// dialog were hidden behind an editor, the IDE would seem to hang.
class TDialogRaiser : public QObject {
public:
    explicit TDialogRaiser(std::function<bool()> isNeeded) : m_IsNeeded(std::move(isNeeded)) {
        qApp->installEventFilter(this);
    }
    bool eventFilter(QObject *watched, QEvent *event) override {
        const bool opens = event->type() == QEvent::Show && !event->spontaneous();
        if ((!opens && event->type() != QEvent::WindowActivate) || !watched->isWidgetType()) return false;
        auto *window = static_cast<QWidget *>(watched);
        if (!opens && window->isWindow() && !window->isModal()) m_IsStarting = false;
        if (!window->isModal() || !window->windowHandle()) return false;
        if (opens) {
            PutInFront(*window->windowHandle());
            // raise() has no effect before the dialog is visible.
            QTimer::singleShot(0, window, &QWidget::raise);
        } else {
            QTimer::singleShot(250, window, [=] { RaiseAgain(*window); });
        }
        return false;
    }

private:
    // Raises a dialog that the user has returned to, because he may have clicked on an LCD editor. Call this
    // a little later: when he presses Alt+Tab, XFCE activates the dialog for a moment, and raise() would keep
    // it active.
    static void RaiseAgain(QWidget &dialog) {
        if (FocusedWindow() != dialog.windowHandle()) return;
        dialog.raise();
        dialog.update(); // Qt does not send the request before it draws something
    }

    void PutInFront(QWindow &dialog) const {
        const bool isNeeded = m_IsNeeded();
        dialog.setFlag(Qt::WindowStaysOnTopHint, isNeeded);
        if (!isNeeded) return;
        const bool isAway = !FocusedWindow() && !m_IsStarting;
        if (QWindow *owner = dialog.transientParent()) ReturnFocusAfter(dialog, *owner, isAway);
        // On some desktops, a dialog that has an owner is only raised above this owner.
        dialog.setTransientParent(nullptr);
    }

    std::function<bool()> m_IsNeeded;
    bool m_IsStarting = true; // until a window that is not a dialog has been active
};

} // namespace

TLcdCommands::TLcdCommands(TForm_MainWindow &window)
    : m_Window(window), m_PanelLibrary(std::make_unique<TPanelLibrary>(window)),
      m_PixmiraLink(std::make_unique<TPixmiraLink>()), m_DialogRaiser(std::make_unique<TDialogRaiser>([this] {
          return m_PanelLibrary->IsOpen() || TPixmiraLink::IsRunning();
      })) {}
TLcdCommands::~TLcdCommands() = default;

void TLcdCommands::BindCommands() {
    m_Window.Bind(m_Window.MainMenu_ViewLCDEditor, this, &TLcdCommands::MainMenu_ViewLCDEditorClick);
    m_Window.Bind(m_Window.MainMenu_ToolsLCDEditor, this, &TLcdCommands::MainMenu_ToolsLCDEditorClick);
}

TLcdView &TLcdCommands::View() const {
    return m_Window.Current.UsesSegmira ? *m_PanelLibrary : *m_PixmiraLink;
}

// ---- The project's panel

static QString PanelOf(const TProjectManager &project) {
    for (const QString &entry : project.m_LcdFiles)
        if (ExtensionOf(entry).toUpper() == ".LCD") return project.AbsolutePath(entry);
    return {};
}

void TLcdCommands::InitLcdEditorForProject() {
    const TProjectManager *project = m_Window.Current.Project.get();
    if (!project || !m_Window.Current.Chip) return;
    if (!m_Window.Current.HasLcd()) return View().Hide();
    const bool isWanted = m_Window.MainMenu_ViewLCDEditor->isChecked();
    if (!View().IsOpen()) {
        if (PanelOf(*project).isEmpty()) return; // an empty editor would only cover the source files
        View().Open(isWanted);
    }
    SendProject();
    if (isWanted)
        View().Show();
    else
        View().Hide();
}

void TLcdCommands::SendProject() {
    const TProjectManager &project = *m_Window.Current.Project;
    View().SetProject(*m_Window.Current.Chip->Config, project.m_ProjectFolder);
    if (const QString panel = PanelOf(project); !panel.isEmpty())
        View().OpenFile(AsOnDisk(panel)); // shows a message if the file is missing
}

void TLcdCommands::OpenInLcdEditor(const QString &path) {
    if (!m_Window.Current.HasLcd())
        return ShowMessageWindow(
            GetLangMessage(g_iLanguage, txNoLcd).arg(FileNameOf(path), m_Window.Current.Project->m_ChipType));
    m_Window.MainMenu_ViewLCDEditor->setChecked(true);
    ShowLcdEditor(true);
    View().OpenFile(path);
    ShowLastStop();
}

void TLcdCommands::CloseLcdEditor() { View().Close(); }

bool TLcdCommands::IsPanelModified() const { return Orl8LCDeditor_IsModified(); }

// ---- Shown or hidden

static bool IsRunUnderWay() { return TargetState.HasProgram() && IsRunCommand(TargetState.LastCommand); }

void TLcdCommands::ShowLcdEditor(bool show) {
    if (!m_Window.Current.HasLcd()) return;
    if (!View().IsOpen()) {
        View().Open(show);
        SendProject();
    }
    if (show) {
        View().Show();
        ShowLastStop();
    } else {
        if (IsRunUnderWay()) View().EndDebug();
        View().Hide();
    }
}

void TLcdCommands::MainMenu_ViewLCDEditorClick() {
    QAction &item = *m_Window.MainMenu_ViewLCDEditor;
    if (!View().IsOpen()) item.setChecked(true); // the user has closed the editor and wants it back
    ShowLcdEditor(item.isChecked());
}

void TLcdCommands::MainMenu_ToolsLCDEditorClick() { ShowLcdEditor(true); }

// ---- Runs

bool TLcdCommands::IsViewInUse() const {
    return m_Window.Current.HasLcd() && m_Window.MainMenu_ViewLCDEditor->isChecked();
}

void TLcdCommands::NotifyLcdEditorStartDebug() {
    if (IsViewInUse() && IsRunUnderWay()) View().StartDebug();
}
void TLcdCommands::NotifyLcdEditorEndDebug() {
    if (IsViewInUse() && IsRunUnderWay()) View().Pause();
}
void TLcdCommands::EndLcdDebugDisplay() {
    if (IsViewInUse()) View().EndDebug();
}
void TLcdCommands::ShowLcdMemory() {
    if (!m_Window.Current.HasLcd()) return;
    View().ShowMemory(m_Window.Target->Images);
    if (IsViewInUse() && TargetState.LastCommand == dsPause) View().Pause();
}
// Shows the segments that were lit when the program last stopped. Call this if the editor may have been
// closed or hidden at that time, or if it has opened another panel since then.
void TLcdCommands::ShowLastStop() {
    if (!IsViewInUse() || TargetState.LastCommand == dsStopped) return;
    View().StartDebug();
    ShowLcdMemory();
}
