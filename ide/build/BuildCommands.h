#pragma once

#include <QString>

class TForm_MainWindow;

// The Build menu.
class TBuildCommands {
public:
    explicit TBuildCommands(TForm_MainWindow &) {}

    void MainMenu_BuildBuildClick() {}
    void MainMenu_BuildBuildAndDownloadToICEClick() {}
    void ShowMemoryOverlapList(const QString & /*outputLine*/) {}
};
