#pragma once

#include "platform/LineChange.h"

#include <QFlags>

#include <functional>
#include <map>

enum TDebuggerLineInfo { dlCurrentLine = 1, dlBreakpointLine = 2, dlExecutableLine = 4 };
Q_DECLARE_FLAGS(TDebuggerLineInfos, TDebuggerLineInfo)
Q_DECLARE_OPERATORS_FOR_FLAGS(TDebuggerLineInfos)

// What the debugger knows of the lines of one text. While the text is edited, all of it moves with the lines,
// because the program of the last build may run on; what stood on deleted lines comes back with them. Lines
// count from 1.
class TDebuggerLines {
public:
    struct TTrackedLine {
        int Line;
        int BuiltLine = 0; // the number that a line with code had in the last build; 0: no code
        bool IsBreakpoint = false;
    };
    using TTrackedLines = std::vector<TTrackedLine>; // ascending

    TDebuggerLineInfos GetLineInfos(int line) const;
    bool IsBreakpointLine(int line) const { return GetLineInfos(line) & dlBreakpointLine; }
    const TTrackedLines &TrackedLines() const { return m_TrackedLines; }

    // Between the text as it is and as it was built; 0 when there is no such line.
    int BuiltLine(int line) const;
    int LineNow(int builtLine) const;

    void SetExecutableLines(const std::vector<int> &lines); // of a new build; breakpoints stay
    void SetCurrentLine(int line, int builtLine = 0);       // 0: none, or deleted
    void ToggleBreakpoint(int line);
    void ClearAllBreakpoints();

    void MoveLines(const TLineChange &change);

private:
    void ChangeAll(const std::function<void(TTrackedLine &mark)> &change); // also those of deleted lines
    TTrackedLines::iterator Find(int line); // or the place where the line belongs
    const TTrackedLine *At(int line) const;

    TTrackedLines m_TrackedLines;
    std::map<int, TTrackedLines> m_DeletedLines;   // by the number of the change that took them
    int m_CurrentLine = 0, m_CurrentBuiltLine = 0; // a deleted one comes back by the second
};
