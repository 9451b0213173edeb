#include "ide/shell/MainWindow.h"

#include <QCloseEvent>
#include <QMimeData>

TForm_MainWindow *Form_MainWindow = nullptr;

TForm_MainWindow::TForm_MainWindow()
    : TMainWindowControls(static_cast<QMainWindow &>(*this)), TShellCommands(*this), TProjectCommands(*this),
      TProjectTreeCommands(*this), TSettingsCommands(*this), TFileCommands(*this), TEditCommands(*this),
      TBuildCommands(*this), TDebugCommands(*this), TBoardCommands(*this), TRunCommands(*this),
      TSourceCommands(*this), TPanelCommands(*this), TVariableCommands(*this), TLcdCommands(*this),
      TProductionCommands(*this), TUpdateCommands(*this) {
    setObjectName("Form_MainWindow");
    resize(1183, 594);
    TShellCommands::BindCommands();
    TProjectTreeCommands::BindCommands();
    TSettingsCommands::BindCommands();
    TFileCommands::BindCommands();
    TEditCommands::BindCommands();
    TBuildCommands::BindCommands();
    TDebugCommands::BindCommands();
    TBoardCommands::BindCommands();
    TRunCommands::BindCommands();
    TSourceCommands::BindCommands();
    TPanelCommands::BindCommands();
    TVariableCommands::BindCommands();
    TLcdCommands::BindCommands();
    TProductionCommands::BindCommands();
    TUpdateCommands::BindCommands();
    setAcceptDrops(true);
    FormCreate();
}

TForm_MainWindow::~TForm_MainWindow() {
    Guarded("TForm_MainWindow::FormDestroy", [this] { FormDestroy(); });
}

void TForm_MainWindow::showEvent(QShowEvent *event) {
    QMainWindow::showEvent(event);
    Guarded("TForm_MainWindow::FormShow", [this] { FormShow(); });
}
void TForm_MainWindow::closeEvent(QCloseEvent *event) {
    bool mayClose = false;
    if (GetTarget().IsStopped())
        Guarded("TForm_MainWindow::FormCloseQuery", [&] { mayClose = FormCloseQuery(); });
    else
        EndRun([this] {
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
        this, [=, this] { EndRun([=, this] { OpenDroppedProject(files); }); }, Qt::QueuedConnection);
}
