#include "ide/debugger/DebuggerLines.h"

#include <algorithm>

TDebuggerLines::TMarks::iterator TDebuggerLines::Find(int line) {
    return std::lower_bound(m_Marks.begin(), m_Marks.end(), line,
                            [](const TMark &mark, int wanted) { return mark.Line < wanted; });
}

const TDebuggerLines::TMark *TDebuggerLines::At(int line) const {
    const auto mark = const_cast<TDebuggerLines *>(this)->Find(line);
    return mark != m_Marks.end() && mark->Line == line ? &*mark : nullptr;
}

TDebuggerLineInfos TDebuggerLines::GetLineInfos(int line) const {
    TDebuggerLineInfos infos;
    const TMark *mark = At(line);
    infos.setFlag(dlCurrentLine, line > 0 && line == m_CurrentLine);
    infos.setFlag(dlBreakpointLine, mark && mark->IsBreakpoint);
    infos.setFlag(dlExecutableLine, mark && mark->BuiltLine);
    return infos;
}

int TDebuggerLines::BuiltLine(int line) const { return At(line) ? At(line)->BuiltLine : 0; }

int TDebuggerLines::LineNow(int builtLine) const {
    for (const TMark &mark : m_Marks)
        if (builtLine > 0 && mark.BuiltLine == builtLine) return mark.Line;
    return 0;
}

void TDebuggerLines::DropEmptyMarks() {
    std::erase_if(m_Marks, [](const TMark &mark) { return !mark.IsBreakpoint && !mark.BuiltLine; });
}

void TDebuggerLines::SetExecutableLines(const std::vector<int> &lines) {
    for (TMark &mark : m_Marks)
        mark.BuiltLine = 0;
    DropEmptyMarks();
    TMarks marks = std::move(m_Marks);
    for (int line : lines)
        marks.push_back({line, line});
    std::stable_sort(marks.begin(), marks.end(),
                     [](const TMark &a, const TMark &b) { return a.Line < b.Line; });
    m_Marks.clear();
    for (const TMark &mark : marks)
        if (!m_Marks.empty() && m_Marks.back().Line == mark.Line)
            m_Marks.back().BuiltLine = mark.BuiltLine;
        else
            m_Marks.push_back(mark);
}

void TDebuggerLines::SetCurrentLine(int line) {
    m_CurrentLine = line;
    m_CurrentBuiltLine = BuiltLine(line);
}

void TDebuggerLines::ToggleBreakpoint(int line) {
    if (line < 1) return;
    auto mark = Find(line);
    if (mark == m_Marks.end() || mark->Line != line) mark = m_Marks.insert(mark, {line});
    mark->IsBreakpoint = !mark->IsBreakpoint;
    DropEmptyMarks();
}

void TDebuggerLines::ClearAllBreakpoints() {
    for (TMark &mark : m_Marks)
        mark.IsBreakpoint = false;
    DropEmptyMarks();
}

TDebuggerLines::TMarks TDebuggerLines::DeleteLines(int first, int count) {
    const auto begin = Find(first), end = Find(first + count);
    const TMarks deleted(begin, end);
    for (auto mark = m_Marks.erase(begin, end); mark != m_Marks.end(); ++mark)
        mark->Line -= count;
    if (m_CurrentLine >= first + count)
        m_CurrentLine -= count;
    else if (m_CurrentLine >= first)
        m_CurrentLine = 0;
    return deleted;
}

void TDebuggerLines::InsertLines(int first, int count, const TMarks &marks) {
    const auto place = Find(first);
    for (auto mark = place; mark != m_Marks.end(); ++mark)
        mark->Line += count;
    m_Marks.insert(place, marks.begin(), marks.end());
    if (m_CurrentLine >= first)
        m_CurrentLine += count;
    else if (!m_CurrentLine)
        m_CurrentLine = LineNow(m_CurrentBuiltLine);
}
