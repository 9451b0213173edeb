#include "ide/debugger/DebuggerLines.h"

#include <algorithm>

TDebuggerLines::TTrackedLines::iterator TDebuggerLines::Find(int line) {
    return std::lower_bound(m_TrackedLines.begin(), m_TrackedLines.end(), line,
                            [](const TTrackedLine &tracked, int wanted) { return tracked.Line < wanted; });
}

const TDebuggerLines::TTrackedLine *TDebuggerLines::At(int line) const {
    const auto tracked = const_cast<TDebuggerLines *>(this)->Find(line);
    return tracked != m_TrackedLines.end() && tracked->Line == line ? &*tracked : nullptr;
}

TDebuggerLineInfos TDebuggerLines::GetLineInfos(int line) const {
    TDebuggerLineInfos infos;
    const TTrackedLine *tracked = At(line);
    infos.setFlag(dlCurrentLine, line > 0 && line == m_CurrentLine);
    infos.setFlag(dlBreakpointLine, tracked && tracked->IsBreakpoint);
    infos.setFlag(dlExecutableLine, tracked && tracked->BuiltLine);
    return infos;
}

int TDebuggerLines::BuiltLine(int line) const { return At(line) ? At(line)->BuiltLine : 0; }

int TDebuggerLines::LineNow(int builtLine) const {
    for (const TTrackedLine &tracked : m_TrackedLines)
        if (builtLine > 0 && tracked.BuiltLine == builtLine) return tracked.Line;
    return 0;
}

void TDebuggerLines::ChangeAll(const std::function<void(TTrackedLine &tracked)> &change) {
    const auto changeLines = [&](TTrackedLines &trackedLines) {
        std::ranges::for_each(trackedLines, change);
        std::erase_if(trackedLines, [](const TTrackedLine &tracked) {
            return !tracked.IsBreakpoint && !tracked.BuiltLine;
        });
    };
    changeLines(m_TrackedLines);
    for (auto &[number, trackedLines] : m_DeletedLines)
        changeLines(trackedLines);
}

void TDebuggerLines::SetExecutableLines(const std::vector<int> &lines) {
    ChangeAll([](TTrackedLine &tracked) { tracked.BuiltLine = 0; });
    TTrackedLines trackedLines = std::move(m_TrackedLines);
    for (int line : lines)
        trackedLines.push_back({line, line});
    std::stable_sort(trackedLines.begin(), trackedLines.end(),
                     [](const TTrackedLine &a, const TTrackedLine &b) { return a.Line < b.Line; });
    m_TrackedLines.clear();
    for (const TTrackedLine &tracked : trackedLines)
        if (!m_TrackedLines.empty() && m_TrackedLines.back().Line == tracked.Line)
            m_TrackedLines.back().BuiltLine = tracked.BuiltLine;
        else
            m_TrackedLines.push_back(tracked);
}

void TDebuggerLines::SetCurrentLine(int line, int builtLine) {
    m_CurrentLine = line;
    m_CurrentBuiltLine = builtLine;
}

void TDebuggerLines::ToggleBreakpoint(int line) {
    if (line < 1) return;
    auto tracked = Find(line);
    if (tracked == m_TrackedLines.end() || tracked->Line != line)
        tracked = m_TrackedLines.insert(tracked, {line});
    tracked->IsBreakpoint = !tracked->IsBreakpoint;
    if (!tracked->IsBreakpoint && !tracked->BuiltLine) m_TrackedLines.erase(tracked);
}

void TDebuggerLines::ClearAllBreakpoints() {
    ChangeAll([](TTrackedLine &tracked) { tracked.IsBreakpoint = false; });
}

void TDebuggerLines::MoveLines(const TLineChange &change) {
    const auto &[first, count, number] = change;
    auto position = Find(first);
    if (count < 0) {
        const auto rest = Find(first - count);
        m_DeletedLines[number].assign(position, rest);
        position = m_TrackedLines.erase(position, rest);
    }
    for (auto tracked = position; tracked != m_TrackedLines.end(); ++tracked)
        tracked->Line += count;
    if (count > 0)
        if (const auto back = m_DeletedLines.extract(number))
            m_TrackedLines.insert(position, back.mapped().begin(), back.mapped().end());
    m_CurrentLine = LineNow(m_CurrentBuiltLine);
}
