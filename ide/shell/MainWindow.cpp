#include "ide/shell/MainWindow.h"

#include <QCloseEvent>

TForm_MainWindow *Form_MainWindow = nullptr;

TForm_MainWindow::TForm_MainWindow()
    : TMainWindowControls(static_cast<QMainWindow &>(*this)), TShellCommands(*this), TProjectCommands(*this),
      TProjectTreeCommands(*this), TFileCommands(*this), TEditCommands(*this), TBuildCommands(*this),
      TDebugCommands(*this), TPanelCommands(*this) {
    setObjectName("Form_MainWindow");
    resize(1183, 594);
    TShellCommands::BindCommands();
    TProjectCommands::BindCommands();
    TProjectTreeCommands::BindCommands();
    TFileCommands::BindCommands();
    TEditCommands::BindCommands();
    TPanelCommands::BindCommands();
    FormCreate();
}

TForm_MainWindow::~TForm_MainWindow() = default;

void TForm_MainWindow::showEvent(QShowEvent *event) {
    QMainWindow::showEvent(event);
    Guarded("TForm_MainWindow::FormShow", [this] { FormShow(); });
}
void TForm_MainWindow::closeEvent(QCloseEvent *event) { QMainWindow::closeEvent(event); }
