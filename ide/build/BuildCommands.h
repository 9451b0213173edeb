#pragma once

#include <QString>

class TForm_MainWindow;

// The Build menu.
class TBuildCommands {
public:
    explicit TBuildCommands(TForm_MainWindow &) {}
    void BindCommands() {}

    int m_nBuildErrorCount = 0, m_nBuildWarningCount = 0; // of the last build
    int m_nCodeSize = 0;                                  // in words
    int m_nRamAssignStart = 0; // where the linker began to place variables

    void MainMenu_BuildBuildClick() {}
    void MainMenu_BuildBuildAndDownloadToICEClick() {}
    void ShowMemoryOverlapList(const QString & /*outputLine*/) {}
};
