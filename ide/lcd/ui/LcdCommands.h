#pragma once

#include "ide/lcd/ui/LcdView.h"

#include <QObject>

#include <memory>

class TForm_MainWindow;

// What the LCD view of the open project is told, and when.
class TLcdCommands {
public:
    explicit TLcdCommands(TForm_MainWindow &window);
    ~TLcdCommands();
    void BindCommands();

    void InitLcdEditorForProject(); // after each opening: the view gets the chip and the project's panel
    void ShowLcdEditor(bool show);
    void OpenInLcdEditor(const QString &path);
    void CloseLcdEditor();

    void MainMenu_ViewLCDEditorClick();
    void MainMenu_ToolsLCDEditorClick();

    // The view leaves its debug display while a question is open, and takes it up again if a run goes on.
    void NotifyLcdEditorEndDebug();
    void NotifyLcdEditorStartDebug();
    void EndLcdDebugDisplay(); // whatever the debug state
    void ShowLcdMemory();      // after each stop

private:
    TLcdView &View() const; // the one that the project uses
    bool IsViewInUse() const;
    void ShowLastStop();
    void HandOverProject();

    TForm_MainWindow &m_Window;
    std::unique_ptr<TLcdView> m_PanelLibrary, m_PixmiraLink;
    std::unique_ptr<QObject> m_DialogRaiser;
};
