#pragma once

#include "ide/chip/CompilerOptions.h"

#include <QStringList>

class TForm_MainWindow;

// Commands for the settings of the open project and for the options of the IDE.
class TSettingsCommands {
public:
    explicit TSettingsCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    TCompilerOptions m_CompilerOptions;

    void ShowProjectInSettings(); // call this after a project has been opened or closed
    void InitOptions();           // call this once, after all windows have been created
    // Call this when the program ends. Returns the paths of any colour files that could not be written.
    QStringList SaveUserColors();

    void MainMenu_ProjectProjectSettingsClick();
    void MainMenu_ToolsOptionsClick();

private:
    void StoreCompilerOptions();
    void SetUserStyle(bool on);
    void ApplyOptions();
    void UpgradeConfigToMainFile();
    QString FindMainCFile() const;
    QString FindMainFile() const;

    TForm_MainWindow &m_Window;
    bool m_HasCalibratedAt5V = false; // since the project settings window was opened
};
