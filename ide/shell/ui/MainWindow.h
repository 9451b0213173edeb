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

// The IDE's main window. It contains the controls, the state of the IDE, such as the open project, and the
// command groups. A command group handles the menu items, buttons and timers of one subject.
class TForm_MainWindow : public QMainWindow, public TMainWindowControls {
    Q_OBJECT
public:
    TForm_MainWindow();
    ~TForm_MainWindow() override;

    // The state of the IDE. These classes do not depend on the main window.
    TUiProcess Brand;
    TIdeSettings Settings;
    TOpenProject Current;                       // the open project and its chip
    TBuildInputTracker Inputs;                  // detects whether the last build is out of date
    TEditorPages Pages;                         // the open files
    TBuildResult LastBuild;                     // number of errors, code size, checksum
    std::unique_ptr<TDebuggerManager> Debugger; // source lines and breakpoints; null without a project
    const std::unique_ptr<TDebugTarget> Target; // the emulator board and the simulator

    // The command groups. Each group only calls groups that are declared after it, so that there are no
    // cycles. Calls in the other direction go through the callbacks that SetHooks() sets.
    const std::unique_ptr<TShellCommands> Shell; // start and end of the IDE, language, View and Help menus
    const std::unique_ptr<TProductionCommands> Production; // orders to the factory, HEX files for newer chips
    const std::unique_ptr<TUpdateCommands> Updates;        // newer versions of the IDE and its data
    const std::unique_ptr<TProjectCommands> Projects;      // open, save and close projects
    const std::unique_ptr<TSettingsCommands> SettingsCommands; // settings of the project and of the IDE
    const std::unique_ptr<TProjectTreeCommands> Tree;          // the files of the project
    const std::unique_ptr<TRunCommands> Run;                   // Go, Pause and the steps
    const std::unique_ptr<TBuildCommands> Build;
    const std::unique_ptr<TDebugCommands> Debug; // selects and resets the target, loads the program
    const std::unique_ptr<TCalibrationCommands> Calibration; // calibrates the chip's oscillator
    const std::unique_ptr<TBoardCommands> BoardCommands;     // connection to the emulator board
    const std::unique_ptr<TEditCommands> Edit;          // the Edit menu, and files that other programs change
    const std::unique_ptr<TFileCommands> Files;         // open, save, close and print files
    const std::unique_ptr<TFunctionCommands> Functions; // the list of functions
    const std::unique_ptr<TSearchCommands> Search;
    const std::unique_ptr<TBookmarkCommands> Bookmarks;
    const std::unique_ptr<TCodeCompletion> Completion;

    // The views, which never call a command group.
    const std::unique_ptr<TTargetViews> Views;          // updates all views that show the target's state
    const std::unique_ptr<TSourceCommands> Source;      // current line and breakpoints
    const std::unique_ptr<TVariableCommands> Variables; // C variables and watches
    const std::unique_ptr<TSymbolCommands> Symbols;     // symbols of assembler sources
    const std::unique_ptr<TPanelCommands> Panels;       // registers, memory, stack
    const std::unique_ptr<TLcdCommands> Lcd;

    // Runs the handler with these arguments when the user chooses the menu item. A menu item without a
    // handler stays disabled.
    template <class Group, class... Args>
    void Bind(QAction *item, Group *group, void (Group::*handler)(Args...),
              std::type_identity_t<Args>... args) {
        MarkCommandPresent(item);
        connect(item, &QAction::triggered, this, [=] {
            RunGuarded("TForm_MainWindow::" + item->objectName() + "Click",
                       [&] { (group->*handler)(args...); });
        });
    }
    // Runs the handler when the control emits the signal.
    template <class Control, class Signal, class Group>
    void Bind(Control *control, Signal signal, Group *group, void (Group::*handler)()) {
        connect(control, signal, this, [=] {
            RunGuarded("TForm_MainWindow::" + control->objectName(), [&] { (group->*handler)(); });
        });
    }
    // Runs the handler when the user double-clicks a row of the list, or presses Enter in the list.
    template <class List, class Signal, class Group>
    void BindOpening(List *list, Signal doubleClicked, Group *group, void (Group::*handler)()) {
        Bind(list, doubleClicked, group, handler);
        for (Qt::Key key : {Qt::Key_Return, Qt::Key_Enter}) {
            auto *enter = new QShortcut(key, list, nullptr, nullptr, Qt::WidgetShortcut);
            enter->setObjectName(list->objectName());
            Bind(enter, &QShortcut::activated, group, handler);
        }
    }

    // Shows a page of a dockable panel. The keyboard focus stays where it is, unless mayTakeFocus is true.
    void ShowPage(QDockWidget *panel, QTabWidget *pages, QWidget *page, bool mayTakeFocus = false);
    void ShowOutput(); // shows the output list, without giving it the keyboard focus

    // ---- MenuState.cpp: enables and disables menu items
    // Updates all menu items. Call this after a page or a project has been opened or closed, and after
    // switching between the emulator board and the simulator.
    void UpdateMenuState();
    // Updates Undo, Redo, Copy, Cut and Paste, and the position of the caret in the status bar.
    void UpdateCommandItems();

    // ---- SettingsFile.cpp: the IDE's settings. While the IDE is running, the controls contain some of them.
    void LoadIDESettingFile();
    // Call this after each change of a setting. If the file cannot be written, the function shows this in the
    // output list and returns false.
    bool SaveIDESettingFile();
    void ReportWriteError(const QString &path); // shows in the output list that this file cannot be written
    void PlaceWindow();                         // moves the window to its stored position
    void RestoreLayout(); // restores panels and column widths; call this when the window is first shown
    // Returns the items of the main menu that run a command. The user can change their shortcuts.
    QList<QAction *> CommandItems() const;

    QMenu *createPopupMenu() override;

protected:
    bool event(QEvent *event) override;
    void changeEvent(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void SetHooks();
    QHeaderView *ViewHeader(std::size_t view) const; // header of the table Settings.ColumnViews[view]

    const std::unique_ptr<TDockLayout> m_DockLayout;
    const std::unique_ptr<TWindowMemoryAccess> m_MemoryAccess;
};
