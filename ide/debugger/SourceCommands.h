#pragma once

class TEditor;
class TForm_MainWindow;

// Where the program stands and where it stops, shown in the source pages and in the program-memory view.
class TSourceCommands {
public:
    explicit TSourceCommands(TForm_MainWindow &) {}
    void BindCommands() {}

    // Binds pages, program-memory view and breakpoints to the tables of the last build. After each build,
    // whatever its result, and when a project has been opened.
    void UpdateBreakpoint() {}
    // Pages that come, get another file or go.
    void AttachEditor(TEditor &) {}

    // Marks the line of this address; with open, in its own page, which then comes to the front.
    void ShowExecutionLine(int /*address*/, bool /*open*/) {}
    void ClearExecutionLine() {}

    void MainMenu_DebugInsertRemoveBreakPointClick() {}
    void MainMenu_DebugRemoveAllBreakPointClick() {}
};
