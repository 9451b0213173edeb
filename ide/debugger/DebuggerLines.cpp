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

void TDebuggerLines::ChangeAll(const std::function<void(TMark &mark)> &change) {
    const auto changeMarks = [&](TMarks &marks) {
        std::ranges::for_each(marks, change);
        std::erase_if(marks, [](const TMark &mark) { return !mark.IsBreakpoint && !mark.BuiltLine; });
    };
    changeMarks(m_Marks);
    for (auto &[number, marks] : m_DeletedMarks)
        changeMarks(marks);
}

void TDebuggerLines::SetExecutableLines(const std::vector<int> &lines) {
    ChangeAll([](TMark &mark) { mark.BuiltLine = 0; });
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

void TDebuggerLines::SetCurrentLine(int line, int builtLine) {
    m_CurrentLine = line;
    m_CurrentBuiltLine = builtLine;
}

void TDebuggerLines::ToggleBreakpoint(int line) {
    if (line < 1) return;
    auto mark = Find(line);
    if (mark == m_Marks.end() || mark->Line != line) mark = m_Marks.insert(mark, {line});
    mark->IsBreakpoint = !mark->IsBreakpoint;
    if (!mark->IsBreakpoint && !mark->BuiltLine) m_Marks.erase(mark);
}

void TDebuggerLines::ClearAllBreakpoints() {
    ChangeAll([](TMark &mark) { mark.IsBreakpoint = false; });
}

void TDebuggerLines::MoveLines(const TLineChange &change) {
    const auto &[first, count, number] = change;
    auto place = Find(first);
    if (count < 0) {
        const auto rest = Find(first - count);
        m_DeletedMarks[number].assign(place, rest);
        place = m_Marks.erase(place, rest);
    }
    for (auto mark = place; mark != m_Marks.end(); ++mark)
        mark->Line += count;
    if (count > 0)
        if (const auto back = m_DeletedMarks.extract(number))
            m_Marks.insert(place, back.mapped().begin(), back.mapped().end());
    m_CurrentLine = LineNow(m_CurrentBuiltLine);
}
