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
#include "segmira/Segmira.h"

#include <QApplication>
#include <QEvent>
#include <QThread>
#include <QTimer>
#include <QWindow>

#include <algorithm>
#include <cstdlib>
#include <functional>

#include <xcb/xcb.h>

namespace {

// Gives the keyboard focus back to the previous window when a dialog disappears. Otherwise, XFCE and MATE
// would give it to the LCD editor if the dialog has no owner. QWindow::requestActivate() would not be
// suitable, because it also raises the window, which could then cover the LCD editor. Does nothing on
// Wayland.
class TFocusKeeper : public QObject {
public:
    // Call this before the dialog appears. isStarting: the user has not yet worked in a window of the IDE.
    TFocusKeeper(QWindow &dialog, bool isStarting) : QObject(&dialog), m_Dialog(dialog) {
        const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
        m_Server = x11 ? x11->connection() : nullptr;
        if (!m_Server) {
            deleteLater();
            return;
        }
        m_Previous = FocusedWindow();
        // After the first message, the desktop gives the focus to the main window, and not to the terminal in
        // which the user has started the IDE.
        if (isStarting && !IsOurs(m_Previous)) m_Previous = XCB_NONE;
        connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow *window) {
            // If the user goes to another program, its window may cover the previous one.
            if (!window && !IsOurs(FocusedWindow())) m_Previous = XCB_NONE;
        });
        connect(&dialog, &QWindow::visibleChanged, this, [this](bool isVisible) {
            if (isVisible) return;
            if (m_Previous != XCB_NONE && FocusedWindow() == m_Dialog.winId()) ReturnFocus();
            m_Previous = XCB_NONE; // the same dialog may open again before this object is deleted
            deleteLater();
        });
    }

private:
    xcb_window_t FocusedWindow() const {
        auto *reply = xcb_get_input_focus_reply(m_Server, xcb_get_input_focus(m_Server), nullptr);
        const xcb_window_t window = reply ? reply->focus : xcb_window_t(XCB_NONE);
        std::free(reply);
        return window;
    }

    static bool IsOurs(xcb_window_t id) {
        return std::ranges::any_of(QGuiApplication::topLevelWindows(), [=](const QWindow *window) {
            return window->handle() && window->winId() == id;
        });
    }

    // Waits until the server has handled a request, and ignores errors: the previous window may be closed.
    void Finish(xcb_void_cookie_t request) const { std::free(xcb_request_check(m_Server, request)); }

    void FocusPrevious() const {
        Finish(xcb_set_input_focus_checked(m_Server, XCB_INPUT_FOCUS_PARENT, m_Previous, XCB_CURRENT_TIME));
        // XFCE moves the focus with the time of the last event that it has received. The X server ignores
        // this if the time is before our own request. Appending nothing to a property sends XFCE a newer
        // event.
        Finish(xcb_change_property_checked(m_Server, XCB_PROP_MODE_APPEND, m_Previous, XCB_ATOM_WM_CLASS,
                                           XCB_ATOM_STRING, 8, 0, nullptr));
    }

    void ReturnFocus() const {
        FocusPrevious();
        // MATE moves the focus when the dialog disappears, even if the dialog no longer has it.
        Finish(xcb_unmap_window_checked(m_Server, m_Dialog.winId()));
        QThread::msleep(20);
        FocusPrevious();
    }

    const QWindow &m_Dialog;
    xcb_connection_t *m_Server;
    xcb_window_t m_Previous = XCB_NONE; // the window that had the focus when the dialog opened
};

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
        auto *question = static_cast<QWidget *>(watched);
        if (!opens && question->isWindow() && !question->isModal()) m_IsStarting = false;
        if (!question->isModal() || !question->windowHandle()) return false;
        if (opens) PutInFront(*question->windowHandle());
        // raise() has no effect before the dialog is visible, so call it a little later.
        QTimer::singleShot(0, question, &QWidget::raise);
        return false;
    }

private:
    void PutInFront(QWindow &question) const {
        const bool isNeeded = m_IsNeeded();
        question.setFlag(Qt::WindowStaysOnTopHint, isNeeded);
        if (!isNeeded) return;
        // On some desktops, a dialog that has an owner is only raised above this owner.
        question.setTransientParent(nullptr);
        new TFocusKeeper(question, m_IsStarting); // deletes itself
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
