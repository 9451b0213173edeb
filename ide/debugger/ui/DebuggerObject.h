#pragma once

#include "ide/debugger/DebuggerLines.h"
#include "platform/controls/SynEditPlugin.h"

#include <QObject>

#include <functional>
#include <memory>

struct TSynLineColors;

// Shows in one editor what the debugger knows of its lines, and keeps that with the text.
class TDebuggerObject : public QObject, public TSynEditPlugin {
public:
    TDebuggerObject(TSynEdit &editor, std::shared_ptr<TDebuggerLines> lines);
    ~TDebuggerObject() override;

    const std::shared_ptr<TDebuggerLines> &Lines() const { return m_pLines; }
    void SetHighlightLine(int line); // 0: none. It goes with the next key, click or change of lines.

    std::function<void()> OnLinesChanged; // lines, and breakpoints with them, have come or gone

    void AfterPaint(QPainter &canvas, const QRect &clip, int firstLine, int lastLine) override;

private:
    std::optional<TSynLineColors> EditorSpecialLineColors(int line) const;

    std::shared_ptr<TDebuggerLines> m_pLines;
    int m_HighlightLine = 0;
};
