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

// Shows the breakpoints and the current line in the editor pages and in the program-memory view.
class TSourceCommands {
public:
    explicit TSourceCommands(TForm_MainWindow &window);
    ~TSourceCommands();
    void BindCommands();

    // Updates the breakpoints and executable lines in all pages and in the program-memory view. Call this
    // after each build, even if it has failed. isBuilt: false after a project has been opened or closed; in
    // this case, no debug tables are loaded.
    void UpdateBreakpoint(bool isBuilt = true);
    // Call this for a new page, and when the file name of a page changes.
    void AttachEditor(TEditor &editor);
    // Call this before a page is closed or shows another file. If the page has unsaved edits, "changes"
    // contains the insertions and deletions that turn its lines into the lines of the file.
    void DetachEditor(TEditor &editor, const TLineChanges &changes);

    // Marks the line that belongs to the address as the current line. open: true also opens its page and
    // moves the caret to the line.
    void ShowExecutionLine(int address, bool open);
    void ClearExecutionLine();
    // Highlights the line of a build message until the next key press or click in its page.
    void SetHighlightLine(const QString &file, int line);

    void RemoveBreakpoints(const QString &file); // call this when the file is removed from the project

    void MainMenu_DebugInsertRemoveBreakPointClick();
    void MainMenu_DebugRemoveAllBreakPointClick();
    void Timer_SearchSourceCodeTimer();

    // ---- VariableHint.cpp: shows the value of the C variable under the mouse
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
    std::optional<int> AddressNear(const TEditor &editor, const TBufferCoord &position) const;

    TForm_MainWindow &m_Window;
    // One for each editor page, and one for the program-memory view.
    std::vector<std::unique_ptr<TDebuggerObject>> m_DebuggerObjects;
    TTimer *m_pHintTimer = nullptr; // owned by the main window
};
