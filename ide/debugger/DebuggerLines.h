#pragma once

#include <QFlags>

#include <vector>

enum TDebuggerLineInfo { dlCurrentLine = 1, dlBreakpointLine = 2, dlExecutableLine = 4 };
Q_DECLARE_FLAGS(TDebuggerLineInfos, TDebuggerLineInfo)
Q_DECLARE_OPERATORS_FOR_FLAGS(TDebuggerLineInfos)

// What the debugger knows of the lines of one text. While the text is edited, all of it moves with the lines,
// because the program of the last build may run on. Lines count from 1.
class TDebuggerLines {
public:
    struct TMark {
        int Line;
        int BuiltLine = 0; // the number that a line with code had in the last build; 0: no code
        bool IsBreakpoint = false;
    };
    using TMarks = std::vector<TMark>; // ascending

    TDebuggerLineInfos GetLineInfos(int line) const;
    bool IsBreakpointLine(int line) const { return GetLineInfos(line) & dlBreakpointLine; }
    const TMarks &Marks() const { return m_Marks; }

    // Between the text as it is and as it was built; 0 when there is no such line.
    int BuiltLine(int line) const;
    int LineNow(int builtLine) const;

    void SetExecutableLines(const std::vector<int> &lines); // of a new build; breakpoints stay
    void SetCurrentLine(int line);                          // 0: none
    void ToggleBreakpoint(int line);
    void ClearAllBreakpoints();

    // The deleted lines' marks; given back, they return with the lines.
    TMarks DeleteLines(int first, int count);
    void InsertLines(int first, int count, const TMarks &marks = {});

private:
    TMarks::iterator Find(int line); // or the place where the line belongs
    const TMark *At(int line) const;
    void DropEmptyMarks();

    TMarks m_Marks;
    int m_CurrentLine = 0, m_CurrentBuiltLine = 0; // while its line is deleted, only the second one is left
};
