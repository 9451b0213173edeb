#pragma once

#include "platform/LineChange.h"

#include <QString>

#include <memory>
#include <optional>
#include <vector>

class TDebuggerLines;
class TDebuggerObject;
class TEditor;
class TForm_MainWindow;
class TSynEdit;
class TTimer;
struct TBufferCoord;

// Where the program stands and where it stops, shown in the source pages and in the program-memory view.
class TSourceCommands {
public:
    explicit TSourceCommands(TForm_MainWindow &window);
    ~TSourceCommands();
    void BindCommands();

    // Binds pages, program-memory view and breakpoints to the tables of the last build. After each build,
    // whatever its result; and, without those tables, when a project has been opened or closed.
    void UpdateBreakpoint(bool isBuilt = true);
    // Pages that come or get another file, and pages that leave theirs, whose lines change so.
    void AttachEditor(TEditor &editor);
    void DetachEditor(TEditor &editor, const TLineChanges &changes);

    // Marks the line of this address; with open, in its own page, which then comes to the front.
    void ShowExecutionLine(int address, bool open);
    void ClearExecutionLine();
    // The line that a message of the build is about, until the next key or click there.
    void SetHighlightLine(const QString &file, int line);

    void RemoveBreakpoints(const QString &file); // which leaves the project

    void MainMenu_DebugInsertRemoveBreakPointClick();
    void MainMenu_DebugRemoveAllBreakPointClick();
    void Timer_SearchSourceCodeTimer();

    // ---- the value of the C variable under the mouse: VariableHint.cpp
    void EditorMouseMove();
    void HintTimerTimer();

private:
    TDebuggerObject *FindDebuggerObject(const TSynEdit &editor) const;
    TDebuggerObject &AddDebuggerObject(TSynEdit &editor, std::shared_ptr<TDebuggerLines> lines);
    void ShowProgramMemory();
    void Invalidate();

    void ToggleBreakpoint(const QString &file, int line);
    void ShowChangedBreakpoints();
    void ToggleProgramMemoryBreakpoint(int line);
    TEditor *ShowPageOf(const QString &file);

    void ShowVariableHint(const TEditor &editor);
    std::optional<int> AddressNear(const TEditor &editor, const TBufferCoord &place) const;

    TForm_MainWindow &m_Window;
    std::vector<std::unique_ptr<TDebuggerObject>> m_DebuggerObjects; // of the pages and the program memory
    TTimer *m_pHintTimer = nullptr;                                  // the window owns it
};
