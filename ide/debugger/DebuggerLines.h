#pragma once

#include "platform/LineChange.h"

#include <QFlags>

#include <functional>
#include <map>

enum TDebuggerLineInfo { dlCurrentLine = 1, dlBreakpointLine = 2, dlExecutableLine = 4 };
Q_DECLARE_FLAGS(TDebuggerLineInfos, TDebuggerLineInfo)
Q_DECLARE_OPERATORS_FOR_FLAGS(TDebuggerLineInfos)

// The breakpoints, the executable lines and the current line of one document. They move with the text while
// the user edits it, because the program of the last build can still be debugged. If the user deletes lines
// and then undoes the deletion, their breakpoints are restored. Line numbers start at 1.
class TDebuggerLines {
public:
    // A line with a breakpoint, an executable line, or both.
    struct TTrackedLine {
        int Line;
        int BuiltLine = 0; // the line's number in the last build; 0: the line is not executable
        bool IsBreakpoint = false;
    };
    using TTrackedLines = std::vector<TTrackedLine>; // sorted by Line

    TDebuggerLineInfos GetLineInfos(int line) const;
    bool IsBreakpointLine(int line) const { return GetLineInfos(line) & dlBreakpointLine; }
    const TTrackedLines &TrackedLines() const { return m_TrackedLines; }

    // These functions convert between the current number of an executable line and its number in the last
    // build. They return 0 if the line does not exist or is not executable.
    int BuiltLine(int line) const;
    int LineNow(int builtLine) const;

    void SetExecutableLines(const std::vector<int> &lines); // call this after each build; keeps breakpoints
    // Sets the line at which the program is stopped; 0: none. builtLine is its number in the last build. If
    // builtLine is 0, the current line disappears as soon as an edit inserts or deletes lines.
    void SetCurrentLine(int line, int builtLine = 0);
    void ToggleBreakpoint(int line);
    void ClearAllBreakpoints();

    void MoveLines(const TLineChange &change); // call this after each edit that inserts or deletes lines

private:
    // Calls "change" for all tracked lines, including deleted ones. Then stops tracking lines that have
    // neither a breakpoint nor machine code.
    void ChangeAll(const std::function<void(TTrackedLine &tracked)> &change);
    TTrackedLines::iterator Find(int line); // returns the first tracked line that is not before "line"
    const TTrackedLine *At(int line) const; // null if the line is not tracked

    TTrackedLines m_TrackedLines;
    std::map<int, TTrackedLines> m_DeletedLines; // the key is the TLineChange::Number of the deletion
    // The current line. If it is deleted, m_CurrentLine becomes 0, and m_CurrentBuiltLine is used to find the
    // line again after an undo.
    int m_CurrentLine = 0, m_CurrentBuiltLine = 0;
};
