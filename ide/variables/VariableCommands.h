#pragma once

#include <QStringList>

class TForm_MainWindow;

// The C variables and the watch list. Values come from TDebugCommands::m_RamImages.
class TVariableCommands {
public:
    explicit TVariableCommands(TForm_MainWindow &) {}
    void BindCommands() {}

    void InitWatchList() {}    // a project was opened: the watches that it has stored
    void InitialVariables() {} // the target has got the program of the last build
    void ClearVariables() {}   // the project closes
    // After each stop, once the images are read. The address decides which locals exist.
    void UpdateVariables(int /*address*/) {}
    QStringList RamUsageReport() { return {}; } // which byte belongs to whom; after the first UpdateVariables
    // The value of the word or C expression under the mouse; "" when there is none.
    QString ValueHint(const QString & /*expression*/, int /*address*/) { return {}; }
};
