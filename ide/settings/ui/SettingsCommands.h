#pragma once

#include "ide/chip/CompilerOptions.h"

#include <QStringList>

class TForm_MainWindow;

// The settings of the open project and the options of the IDE.
class TSettingsCommands {
public:
    explicit TSettingsCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    TCompilerOptions m_CompilerOptions;

    void ShowProjectInSettings(); // after a project has been opened or closed
    void InitOptions();           // once, when the other forms are there
    QStringList SaveUserColors(); // at the program's end; the files that could not be written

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
};
