#include "ide/debugger/DebuggerLines.h"

#include <algorithm>

TDebuggerLines::TTrackedLines::iterator TDebuggerLines::Find(int line) {
    return std::lower_bound(m_TrackedLines.begin(), m_TrackedLines.end(), line,
                            [](const TTrackedLine &mark, int wanted) { return mark.Line < wanted; });
}

const TDebuggerLines::TTrackedLine *TDebuggerLines::At(int line) const {
    const auto mark = const_cast<TDebuggerLines *>(this)->Find(line);
    return mark != m_TrackedLines.end() && mark->Line == line ? &*mark : nullptr;
}

TDebuggerLineInfos TDebuggerLines::GetLineInfos(int line) const {
    TDebuggerLineInfos infos;
    const TTrackedLine *mark = At(line);
    infos.setFlag(dlCurrentLine, line > 0 && line == m_CurrentLine);
    infos.setFlag(dlBreakpointLine, mark && mark->IsBreakpoint);
    infos.setFlag(dlExecutableLine, mark && mark->BuiltLine);
    return infos;
}

int TDebuggerLines::BuiltLine(int line) const { return At(line) ? At(line)->BuiltLine : 0; }

int TDebuggerLines::LineNow(int builtLine) const {
    for (const TTrackedLine &mark : m_TrackedLines)
        if (builtLine > 0 && mark.BuiltLine == builtLine) return mark.Line;
    return 0;
}

void TDebuggerLines::ChangeAll(const std::function<void(TTrackedLine &mark)> &change) {
    const auto changeMarks = [&](TTrackedLines &marks) {
        std::ranges::for_each(marks, change);
        std::erase_if(marks, [](const TTrackedLine &mark) { return !mark.IsBreakpoint && !mark.BuiltLine; });
    };
    changeMarks(m_TrackedLines);
    for (auto &[number, marks] : m_DeletedLines)
        changeMarks(marks);
}

void TDebuggerLines::SetExecutableLines(const std::vector<int> &lines) {
    ChangeAll([](TTrackedLine &mark) { mark.BuiltLine = 0; });
    TTrackedLines marks = std::move(m_TrackedLines);
    for (int line : lines)
        marks.push_back({line, line});
    std::stable_sort(marks.begin(), marks.end(),
                     [](const TTrackedLine &a, const TTrackedLine &b) { return a.Line < b.Line; });
    m_TrackedLines.clear();
    for (const TTrackedLine &mark : marks)
        if (!m_TrackedLines.empty() && m_TrackedLines.back().Line == mark.Line)
            m_TrackedLines.back().BuiltLine = mark.BuiltLine;
        else
            m_TrackedLines.push_back(mark);
}

void TDebuggerLines::SetCurrentLine(int line, int builtLine) {
    m_CurrentLine = line;
    m_CurrentBuiltLine = builtLine;
}

void TDebuggerLines::ToggleBreakpoint(int line) {
    if (line < 1) return;
    auto mark = Find(line);
    if (mark == m_TrackedLines.end() || mark->Line != line) mark = m_TrackedLines.insert(mark, {line});
    mark->IsBreakpoint = !mark->IsBreakpoint;
    if (!mark->IsBreakpoint && !mark->BuiltLine) m_TrackedLines.erase(mark);
}

void TDebuggerLines::ClearAllBreakpoints() {
    ChangeAll([](TTrackedLine &mark) { mark.IsBreakpoint = false; });
}

void TDebuggerLines::MoveLines(const TLineChange &change) {
    const auto &[first, count, number] = change;
    auto place = Find(first);
    if (count < 0) {
        const auto rest = Find(first - count);
        m_DeletedLines[number].assign(place, rest);
        place = m_TrackedLines.erase(place, rest);
    }
    for (auto mark = place; mark != m_TrackedLines.end(); ++mark)
        mark->Line += count;
    if (count > 0)
        if (const auto back = m_DeletedLines.extract(number))
            m_TrackedLines.insert(place, back.mapped().begin(), back.mapped().end());
    m_CurrentLine = LineNow(m_CurrentBuiltLine);
}
