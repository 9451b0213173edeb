#pragma once

#include "ide/debugger/DebuggerLines.h"
#include "platform/controls/SynEditPlugin.h"

#include <QObject>

#include <functional>
#include <memory>

struct TSynLineColors;

// Shows the breakpoints, the executable lines and the current line in an editor. Also updates the
// TDebuggerLines when the user inserts or deletes lines.
class TDebuggerObject : public QObject, public TSynEditPlugin {
public:
    TDebuggerObject(TSynEdit &editor, std::shared_ptr<TDebuggerLines> lines);
    ~TDebuggerObject() override;

    const std::shared_ptr<TDebuggerLines> &Lines() const { return m_pLines; }
    // Highlights a line until the user presses a key, clicks, or inserts or deletes lines. 0 removes
    // the highlight.
    void SetHighlightLine(int line);

    std::function<void()> OnLinesChanged; // called after lines have been inserted or deleted

    void AfterPaint(QPainter &canvas, const QRect &clip, int firstLine, int lastLine) override;

private:
    std::optional<TSynLineColors> EditorSpecialLineColors(int line) const;

    std::shared_ptr<TDebuggerLines> m_pLines;
    int m_HighlightLine = 0;
};
