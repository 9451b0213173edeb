#pragma once

#include "ide/build/BuildInputTracker.h"
#include "ide/build/BuildResult.h"
#include "ide/chip/UiProcess.h"
#include "ide/editor/ui/EditorPages.h"
#include "ide/project/OpenProject.h"
#include "ide/shell/IdeSettings.h"
#include "ide/shell/ui/MainWindowControls.h"
#include "platform/Guard.h"

#include <QMainWindow>
#include <QShortcut>

class TBoardCommands;
class TBookmarkCommands;
class TBuildCommands;
class TCalibrationCommands;
class TCodeCompletion;
class TDebugCommands;
class TDebuggerManager;
class TDebugTarget;
class TDockLayout;
class TEditCommands;
class TFileCommands;
class TFunctionCommands;
class TLcdCommands;
class TPanelCommands;
class TProductionCommands;
class TProjectCommands;
class TProjectTreeCommands;
class TRunCommands;
class TSearchCommands;
class TSettingsCommands;
class TShellCommands;
class TSourceCommands;
class TSymbolCommands;
class TTargetViews;
class TWindowMemoryAccess;
class TUpdateCommands;
class TVariableCommands;

// The IDE's main window: its controls, what is open, and its commands, in one group for each subject.
class TForm_MainWindow : public QMainWindow, public TMainWindowControls {
    Q_OBJECT
public:
    TForm_MainWindow();
    ~TForm_MainWindow() override;

    // What is open. None of these knows the window or a command.
    TUiProcess Brand;
    TIdeSettings Settings;
    TOpenProject Current;                       // the project, with its chip
    TBuildInputTracker Inputs;                  // what the last build took
    TEditorPages Pages;                         // its sources, and any other text
    TBuildResult LastBuild;                     // errors, code size, checksum
    std::unique_ptr<TDebuggerManager> Debugger; // lines and breakpoints of the open project
    const std::unique_ptr<TDebugTarget> Target; // the board or the simulator

    // The commands. Who calls a group includes its header; each calls only those behind it.
    const std::unique_ptr<TShellCommands> Shell;           // start and end, language, View and Help menus
    const std::unique_ptr<TProductionCommands> Production; // requests, orders, HEX files for newer chips
    const std::unique_ptr<TUpdateCommands> Updates;
    const std::unique_ptr<TProjectCommands> Projects;          // open, store and close
    const std::unique_ptr<TSettingsCommands> SettingsCommands; // of the project and of the IDE
    const std::unique_ptr<TProjectTreeCommands> Tree;          // which files the project has
    const std::unique_ptr<TRunCommands> Run;                   // Go, Pause and the steps
    const std::unique_ptr<TBuildCommands> Build;
    const std::unique_ptr<TDebugCommands> Debug; // which target, its reset, its program
    const std::unique_ptr<TCalibrationCommands> Calibration;
    const std::unique_ptr<TBoardCommands> BoardCommands; // what only a board needs
    const std::unique_ptr<TEditCommands> Edit;           // the Edit menu, and files that others change
    const std::unique_ptr<TFileCommands> Files;          // save, close and print pages
    const std::unique_ptr<TFunctionCommands> Functions;
    const std::unique_ptr<TSearchCommands> Search;
    const std::unique_ptr<TBookmarkCommands> Bookmarks;
    const std::unique_ptr<TCodeCompletion> Completion;

    // The views, which call no command.
    const std::unique_ptr<TTargetViews> Views;          // all that show the target's state, together
    const std::unique_ptr<TSourceCommands> Source;      // where the program stands and stops
    const std::unique_ptr<TVariableCommands> Variables; // of C, and watches
    const std::unique_ptr<TSymbolCommands> Symbols;     // of assembler sources
    const std::unique_ptr<TPanelCommands> Panels;       // registers, memory, stack
    const std::unique_ptr<TLcdCommands> Lcd;

    // The user's choice of a menu item runs the handler. An item that nobody binds stays disabled.
    // What items of one handler differ in comes as its argument.
    template <class Group, class... Args>
    void Bind(QAction *item, Group *group, void (Group::*handler)(Args...),
              std::type_identity_t<Args>... args) {
        MarkCommandPresent(item);
        connect(item, &QAction::triggered, this, [=] {
            Guarded("TForm_MainWindow::" + item->objectName() + "Click", [&] { (group->*handler)(args...); });
        });
    }
    // Any other signal of a control.
    template <class Control, class Signal, class Group>
    void Bind(Control *control, Signal signal, Group *group, void (Group::*handler)()) {
        connect(control, signal, this,
                [=] { Guarded("TForm_MainWindow::" + control->objectName(), [&] { (group->*handler)(); }); });
    }
    // What a double-click on a row does. Enter does it too.
    template <class List, class Signal, class Group>
    void BindOpening(List *list, Signal doubleClicked, Group *group, void (Group::*handler)()) {
        Bind(list, doubleClicked, group, handler);
        for (Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
            auto *enter = new QShortcut(key, list, nullptr, nullptr, Qt::WidgetShortcut);
            enter->setObjectName(list->objectName());
            Bind(enter, &QShortcut::activated, group, handler);
        }
    }

    void ShowPage(QDockWidget *panel, QTabWidget *pages, QWidget *page, bool mayTakeFocus = false);
    void ShowOutput(); // where something stands that must be seen; the keyboard stays where it is

    // ---- what is open decides what can be chosen: MenuState.cpp
    void UpdateMenuState();    // all of it; after each change of pages, project, library or simulator mode
    void UpdateCommandItems(); // caret place and Undo, Redo, Copy, Cut, Paste of the active page

    // ---- its settings, which the controls hold while it is open: SettingsFile.cpp
    void LoadIDESettingFile();
    // The operations that change a setting call it. A failure is told in the output list.
    bool SaveIDESettingFile();
    void ReportUnwritten(const QString &path); // a file of settings: a line in the output list, no question
    void PlaceWindow();                        // where it was left
    void RestoreLayout();                      // when it is shown first
    // The items of the main menu that are commands: those whose shortcuts can be chosen.
    QList<QAction *> CommandItems() const;

    QMenu *createPopupMenu() override;

protected:
    void changeEvent(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void SetHooks();
    QHeaderView *ViewHeader(std::size_t view) const; // of the settings' column views

    const std::unique_ptr<TDockLayout> m_DockLayout;
    const std::unique_ptr<TWindowMemoryAccess> m_MemoryAccess;
};
