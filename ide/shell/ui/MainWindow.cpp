#include "ide/shell/ui/MainWindow.h"

#include "ide/board/ui/BoardCommands.h"
#include "ide/board/ui/CalibrationCommands.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/debugger/ui/RunCommands.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/debugger/ui/WindowDebugHost.h"
#include "ide/editor/ui/BookmarkCommands.h"
#include "ide/editor/ui/CodeCompletion.h"
#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/editor/ui/SearchCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/production/ui/ProductionCommands.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/project/ui/ProjectTreeCommands.h"
#include "ide/settings/ui/SettingsCommands.h"
#include "ide/shell/ui/DockLayout.h"
#include "ide/shell/ui/ShellCommands.h"
#include "ide/texts/ui/Messages.h"
#include "ide/updates/ui/UpdateCommands.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/VariableCommands.h"
#include "platform/Paths.h"
#include "platform/controls/CloseGuard.h"
#include "platform/controls/Color.h"

#include <QCloseEvent>
#include <QMimeData>

TForm_MainWindow::TForm_MainWindow()
    : TMainWindowControls(static_cast<QMainWindow &>(*this)), Pages(*PageControl_Edit, Current, Inputs),
      Target(new TDebugTarget(std::make_unique<TWindowDebugHost>(*this))), Shell(new TShellCommands(*this)),
      Production(new TProductionCommands(*this)), Updates(new TUpdateCommands(*this)),
      Projects(new TProjectCommands(*this)), SettingsCommands(new TSettingsCommands(*this)),
      Tree(new TProjectTreeCommands(*this)), Run(new TRunCommands(*this)), Build(new TBuildCommands(*this)),
      Debug(new TDebugCommands(*this)), Calibration(new TCalibrationCommands(*this)),
      BoardCommands(new TBoardCommands(*this)), Edit(new TEditCommands(*this)),
      Files(new TFileCommands(*this)), Functions(new TFunctionCommands(*this)),
      Search(new TSearchCommands(*this)), Bookmarks(new TBookmarkCommands(*this)),
      Completion(new TCodeCompletion(*this)), Views(new TTargetViews(*this)),
      Source(new TSourceCommands(*this)), Variables(new TVariableCommands(*this)),
      Symbols(new TSymbolCommands(*this)), Panels(new TPanelCommands(*this)), Lcd(new TLcdCommands(*this)),
      m_DockLayout(new TDockLayout(*this)), m_MemoryAccess(new TWindowMemoryAccess(*this)) {
    setObjectName("Form_MainWindow");
    resize(1183, 594);
    setAcceptDrops(true);
    SetHooks();
    Shell->BindCommands();
    Projects->BindCommands();
    Tree->BindCommands();
    SettingsCommands->BindCommands();
    Files->BindCommands();
    Functions->BindCommands();
    Search->BindCommands();
    Bookmarks->BindCommands();
    Completion->LoadCodeCompletionKeyWords();
    Edit->BindCommands();
    Build->BindCommands();
    Debug->BindCommands();
    BoardCommands->BindCommands();
    Run->BindCommands();
    Views->BindCommands();
    Source->BindCommands();
    Symbols->BindCommands();
    Panels->BindCommands();
    Variables->BindCommands();
    Lcd->BindCommands();
    Production->BindCommands();
    Updates->BindCommands();
    Shell->FormCreate();
}

// Sets the callbacks through which objects call the main window or a command group without depending on it.
void TForm_MainWindow::SetHooks() {
    Pages.OnOpened = [this](TEditor &editor) {
        connect(&editor, &TEditor::StatusChanged, this, [this, &editor] {
            if (&editor == Pages.GetEditor()) UpdateCommandItems();
        });
        connect(&editor, &TEditor::Changed, this, [this, shown = Pages.LineHistory.Revision()]() mutable {
            const int now = Pages.LineHistory.Revision();
            if (shown == now) return;
            shown = now;
            Bookmarks->ShowBookmarks();
        });
        editor.SetPopupMenu(PopupMenu_MainMenu_Edit);
    };
    Pages.OnRegistered = [this](TEditor &editor) {
        Edit->SetEditorHighlighter(&editor);
        Source->AttachEditor(editor);
        Completion->AttachCodeCompletion(editor);
        Bookmarks->RefreshBookmarkMarks();
    };
    Pages.OnFileLeft = [this](TEditor &editor, const TLineChanges &changes) {
        Source->DetachEditor(editor, changes);
        if (!changes.empty()) Bookmarks->ShowBookmarks();
    };
    Pages.OnReloaded = [this](const TEditor &editor) { Functions->RefreshFunctionsOf(editor); };
    Current.OnSave = [this](bool isForBuild) { return Projects->SaveProject(isForBuild); };
    Current.OnBuild = [this] { Projects->AskToReloadProject(); };
    Files->OnRebuildWanted = [this] { Build->RebuildProgram(); };
    Panels->m_pMemoryAccess = m_MemoryAccess.get();
    Target->OnPause = [this] {
        StopStepTimers();
        Views->ShowDebugStatusMessage(dsPause);
        if (!TargetState.IsInRun()) Views->GetDeviceStatus(true);
    };
    // If a message or question is shown during a run, the LCD view pauses until the user has answered.
    QuestionHooks = {[this] { Lcd->NotifyLcdEditorEndDebug(); },
                     [this] { Lcd->NotifyLcdEditorStartDebug(); }};
}

TForm_MainWindow::~TForm_MainWindow() {
    RunGuarded("TForm_MainWindow::FormDestroy", [this] { Shell->FormDestroy(); });
    QuestionHooks = {};
}

bool TForm_MainWindow::event(QEvent *event) {
    // A simulated program does not run while a dialog is open. So after the dialog, the program gets the full
    // time again before the user is warned that it does not reach the next source line.
    if (event->type() == QEvent::WindowUnblocked && Timer_SearchSourceCode->Enabled())
        Timer_SearchSourceCode->start();
    return QMainWindow::event(event);
}

void TForm_MainWindow::changeEvent(QEvent *event) {
    QMainWindow::changeEvent(event);
    if (event->type() != QEvent::PaletteChange) return;
    UseDesktopColors();
    if (Current.Project) Tree->PaintProjectTree();
}
void TForm_MainWindow::showEvent(QShowEvent *event) {
    QMainWindow::showEvent(event);
    RunGuarded("TForm_MainWindow::FormShow", [this] { Shell->FormShow(); });
}
void TForm_MainWindow::closeEvent(QCloseEvent *event) {
    const TCloseGuard guard(*this);
    event->ignore();
    RunGuarded("TForm_MainWindow::FormCloseQuery", [&] {
        const TTarget &target = Target->Active();
        if (target.IsStopped()) return event->setAccepted(Projects->FormCloseQuery());
        // If another command is already waiting for the program to stop, that command may run the program
        // again. So do not ask yet. FormCloseQuery() asks when that command has finished.
        if (!target.IsWorkWaiting() && !Projects->ConfirmExit()) return;
        Target->StopThen([this] {
            if (isVisible()) close();
        });
    });
}

void TForm_MainWindow::ShowPage(QDockWidget *panel, QTabWidget *pages, QWidget *page, bool mayTakeFocus) {
    m_DockLayout->ShowDockedPanel(panel, mayTakeFocus);
    pages->setCurrentWidget(page);
}

void TForm_MainWindow::ShowOutput() { ShowPage(Panel_OS, PageControl_OS, TabSheet_Output); }

// Returns the context menu of the tool bars. Qt deletes it after use.
QMenu *TForm_MainWindow::createPopupMenu() {
    auto *menu = new QMenu(this);
    menu->addActions(PopupMenu_Toolbar->actions());
    return menu;
}

// Reports that the dropped files are copied. If the answer were "moved", some programs would delete them.
static void AcceptAsCopy(QDropEvent *event) {
    event->setDropAction(Qt::CopyAction);
    event->accept();
}

void TForm_MainWindow::dragEnterEvent(QDragEnterEvent *event) {
    if (event->mimeData()->hasUrls()) AcceptAsCopy(event);
}
void TForm_MainWindow::dropEvent(QDropEvent *event) {
    QStringList projects;
    for (const QUrl &url : event->mimeData()->urls())
        if (ExtensionOf(url.toLocalFile()).toLower() == ".prj") projects << url.toLocalFile();
    AcceptAsCopy(event);
    if (projects.isEmpty()) return; // do not stop a running program
    // The call is queued, because the program from which the user has dragged the files waits until this
    // event has been handled.
    QMetaObject::invokeMethod(
        this, [=, this] { Target->StopThen([=, this] { Projects->OpenDroppedProject(projects); }); },
        Qt::QueuedConnection);
}
