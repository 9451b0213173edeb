#pragma once

#include "ide/board/BoardCommands.h"
#include "ide/build/BuildCommands.h"
#include "ide/debugger/DebugCommands.h"
#include "ide/debugger/PanelCommands.h"
#include "ide/debugger/RunCommands.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/EditCommands.h"
#include "ide/editor/FileCommands.h"
#include "ide/production/ProductionCommands.h"
#include "ide/project/ProjectCommands.h"
#include "ide/project/ProjectTreeCommands.h"
#include "ide/settings/SettingsCommands.h"
#include "platform/Guard.h"
#include "ide/shell/MainWindowControls.h"
#include "ide/shell/ShellCommands.h"
#include "ide/tools/LcdCommands.h"
#include "ide/updates/UpdateCommands.h"
#include "ide/variables/VariableCommands.h"

#include <QMainWindow>
#include <QShortcut>

// The IDE's main window: its controls, and one group of commands from each folder. Handlers keep their own
// names, TForm_MainWindow::MainMenu_FileSaveClick; state lives in the group that writes it.
class TForm_MainWindow : public QMainWindow,
                         public TMainWindowControls,
                         public TShellCommands,
                         public TProjectCommands,
                         public TProjectTreeCommands,
                         public TSettingsCommands,
                         public TFileCommands,
                         public TEditCommands,
                         public TBuildCommands,
                         public TDebugCommands,
                         public TBoardCommands,
                         public TRunCommands,
                         public TSourceCommands,
                         public TPanelCommands,
                         public TVariableCommands,
                         public TLcdCommands,
                         public TProductionCommands,
                         public TUpdateCommands {
    Q_OBJECT
public:
    TForm_MainWindow();
    ~TForm_MainWindow() override;

    // The user's choice of a menu item runs the handler. An item that nobody binds stays disabled.
    // What items of one handler differ in comes as its argument.
    template <class Group, class... Args>
    void Bind(QAction *item, void (Group::*handler)(Args...), std::type_identity_t<Args>... args) {
        MarkCommandPresent(item);
        connect(item, &QAction::triggered, this,
                [=, this] { Run(item->objectName() + "Click", handler, args...); });
    }
    // Any other signal of a control.
    template <class Control, class Signal, class Group>
    void Bind(Control *control, Signal signal, void (Group::*handler)()) {
        connect(control, signal, this, [=, this] { Run(control->objectName(), handler); });
    }
    // What a double-click on a row does. Enter does it too.
    template <class List, class Signal, class Group>
    void BindOpening(List *list, Signal doubleClicked, void (Group::*handler)()) {
        Bind(list, doubleClicked, handler);
        for (Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
            auto *enter = new QShortcut(key, list, nullptr, nullptr, Qt::WidgetShortcut);
            enter->setObjectName(list->objectName());
            Bind(enter, &QShortcut::activated, handler);
        }
    }

    QMenu *createPopupMenu() override;

protected:
    void showEvent(QShowEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    template <class Group, class... Args>
    void Run(const QString &name, void (Group::*handler)(Args...), const Args &...args) {
        Guarded("TForm_MainWindow::" + name, [&] { (static_cast<Group *>(this)->*handler)(args...); });
    }
};

extern TForm_MainWindow *Form_MainWindow;
