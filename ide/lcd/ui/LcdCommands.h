#pragma once

#include "ide/lcd/ui/LcdView.h"

#include <QObject>

#include <memory>

class TForm_MainWindow;

// Controls the LCD editor of the open project.
class TLcdCommands {
public:
    explicit TLcdCommands(TForm_MainWindow &window);
    ~TLcdCommands();
    void BindCommands();

    // Call this after a project has been opened. Opens the editor if the project has a panel, and sends the
    // chip and the panel to the editor.
    void InitLcdEditorForProject();
    void ShowLcdEditor(bool show);
    // Opens a panel of the open project. If its chip cannot drive an LCD, shows a message instead.
    void OpenInLcdEditor(const QString &path);
    void CloseLcdEditor();
    bool IsPanelModified() const; // always false for Pixmira, which asks the user itself

    void MainMenu_ViewLCDEditorClick();
    void MainMenu_ToolsLCDEditorClick();

    // Call this before the IDE asks a question, so that the LCD editor pauses its debug display. Does nothing
    // unless a program is being debugged.
    void NotifyLcdEditorEndDebug();
    // Starts the debug display for a run, or continues it after a question.
    void NotifyLcdEditorStartDebug();
    void EndLcdDebugDisplay(); // lets the user edit the panel again
    void ShowLcdMemory();      // call this after each stop

private:
    TLcdView &View() const; // the editor that the project uses
    bool IsViewInUse() const;
    void ShowLastStop();
    void SendProject();

    TForm_MainWindow &m_Window;
    std::unique_ptr<TLcdView> m_PanelLibrary, m_PixmiraLink;
    std::unique_ptr<QObject> m_DialogRaiser;
};
