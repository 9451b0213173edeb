#include "ide/shell/MainWindow.h"

#include "ide/board/BoardCommands.h"
#include "ide/board/CalibrationCommands.h"
#include "ide/build/BuildCommands.h"
#include "ide/debugger/DebugCommands.h"
#include "ide/debugger/DebugTarget.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/PanelCommands.h"
#include "ide/debugger/RunCommands.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/debugger/TargetViews.h"
#include "ide/debugger/WindowDebugHost.h"
#include "ide/editor/BookmarkCommands.h"
#include "ide/editor/CodeCompletion.h"
#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/editor/FileCommands.h"
#include "ide/editor/FunctionCommands.h"
#include "ide/editor/SearchCommands.h"
#include "ide/lcd/LcdCommands.h"
#include "ide/production/ProductionCommands.h"
#include "ide/project/ProjectCommands.h"
#include "ide/project/ProjectTreeCommands.h"
#include "ide/settings/SettingsCommands.h"
#include "ide/shell/DockLayout.h"
#include "ide/shell/ShellCommands.h"
#include "ide/texts/Messages.h"
#include "ide/updates/UpdateCommands.h"
#include "ide/variables/SymbolCommands.h"
#include "ide/variables/VariableCommands.h"
#include "platform/controls/Color.h"

#include <QCloseEvent>
#include <QMimeData>

TForm_MainWindow::TForm_MainWindow()
    : TMainWindowControls(static_cast<QMainWindow &>(*this)), Pages(*PageControl_Edit, Open, Inputs),
      Target(new TDebugTarget(std::make_unique<TWindowDebugHost>(*this))), Shell(new TShellCommands(*this)),
      Production(new TProductionCommands(*this)), Updates(new TUpdateCommands(*this)),
      Projects(new TProjectCommands(*this)), Options(new TSettingsCommands(*this)),
      Tree(new TProjectTreeCommands(*this)), Run(new TRunCommands(*this)), Build(new TBuildCommands(*this)),
      Debug(new TDebugCommands(*this)), Calibration(new TCalibrationCommands(*this)),
      Board(new TBoardCommands(*this)), Files(new TFileCommands(*this)),
      Functions(new TFunctionCommands(*this)), Search(new TSearchCommands(*this)),
      Bookmarks(new TBookmarkCommands(*this)), Completion(new TCodeCompletion(*this)),
      Edit(new TEditCommands(*this)), Views(new TTargetViews(*this)), Source(new TSourceCommands(*this)),
      Variables(new TVariableCommands(*this)), Symbols(new TSymbolCommands(*this)),
      Panels(new TPanelCommands(*this)), Lcd(new TLcdCommands(*this)), m_DockLayout(new TDockLayout(*this)),
      m_MemoryAccess(new TWindowMemoryAccess(*this)) {
    setObjectName("Form_MainWindow");
    resize(1183, 594);
    setAcceptDrops(true);
    SetHooks();
    Shell->BindCommands();
    Projects->BindCommands();
    Tree->BindCommands();
    Options->BindCommands();
    Files->BindCommands();
    Functions->BindCommands();
    Search->BindCommands();
    Bookmarks->BindCommands();
    Completion->LoadCodeCompletionKeyWords();
    Edit->BindCommands();
    Build->BindCommands();
    Debug->BindCommands();
    Board->BindCommands();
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

// Where something must follow a change in what it knows, and which does not know it.
void TForm_MainWindow::SetHooks() {
    Pages.OnOpened = [this](TEditor &editor) {
        connect(&editor, &TEditor::StatusChanged, this, [this, &editor] {
            if (&editor == Pages.GetEditor()) UpdateCommandItems();
        });
        connect(&editor, &TEditor::Changed, this, [this, shown = Pages.Moved.Moment()]() mutable {
            const int now = Pages.Moved.Moment();
            if (std::exchange(shown, now) != now) Bookmarks->ShowBookmarks();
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
    Pages.OnReadAgain = [this](const TEditor &editor) { Functions->RefreshFunctionsOf(editor); };
    Open.OnSave = [this](bool isForBuild) { return Projects->SaveProject(isForBuild); };
    Open.OnBuild = [this] { Projects->OfferChangedProject(); };
    Files->OnRebuildWanted = [this] { Build->RebuildProgram(); };
    Panels->m_pMemoryAccess = m_MemoryAccess.get();
    Target->OnPause = [this] {
        StopStepTimers();
        Views->ShowDebugStatusMessage(dsPause);
        if (!TargetState.IsInRun()) Views->GetDeviceStatus(true);
    };
    // The LCD view leaves its debug display while a question is open.
    QuestionHooks = {[this] { Lcd->NotifyLcdEditorEndDebug(); },
                     [this] { Lcd->NotifyLcdEditorStartDebug(); }};
}

TForm_MainWindow::~TForm_MainWindow() {
    Guarded("TForm_MainWindow::FormDestroy", [this] { Shell->FormDestroy(); });
    QuestionHooks = {};
}

void TForm_MainWindow::changeEvent(QEvent *event) {
    QMainWindow::changeEvent(event);
    if (event->type() != QEvent::PaletteChange) return;
    UseDesktopColors();
    if (Open.Project) Tree->PaintProjectTree();
}
void TForm_MainWindow::showEvent(QShowEvent *event) {
    QMainWindow::showEvent(event);
    Guarded("TForm_MainWindow::FormShow", [this] { Shell->FormShow(); });
}
void TForm_MainWindow::closeEvent(QCloseEvent *event) {
    bool mayClose = false;
    if (Target->InUse().IsStopped())
        Guarded("TForm_MainWindow::FormCloseQuery", [&] { mayClose = Projects->FormCloseQuery(); });
    else
        Target->EndRun([this] {
            if (isVisible()) close();
        });
    event->setAccepted(mayClose);
}

// Of the tool bars; Qt deletes it after use.
QMenu *TForm_MainWindow::createPopupMenu() {
    auto *menu = new QMenu(this);
    menu->addActions(PopupMenu_Toolbar->actions());
    return menu;
}

void TForm_MainWindow::dragEnterEvent(QDragEnterEvent *event) {
    if (event->mimeData()->hasUrls()) event->acceptProposedAction();
}
void TForm_MainWindow::dropEvent(QDropEvent *event) {
    QStringList files;
    for (const QUrl &url : event->mimeData()->urls())
        files << url.toLocalFile();
    event->acceptProposedAction();
    // The program that the files come from waits until this event is done.
    QMetaObject::invokeMethod(
        this, [=, this] { Target->EndRun([=, this] { Projects->OpenDroppedProject(files); }); },
        Qt::QueuedConnection);
}
