#include "ide/debugger/ui/DebuggerObject.h"

#include "platform/controls/SynEdit.h"

#include <QPainter>

TDebuggerObject::TDebuggerObject(TSynEdit &editor, std::shared_ptr<TDebuggerLines> lines)
    : TSynEditPlugin(&editor), m_pLines(std::move(lines)) {
    editor.OnSpecialLineColors = [this](int line) { return EditorSpecialLineColors(line); };
    connect(&editor, &TSynEdit::KeyPressed, this, [this] { SetHighlightLine(0); });
    connect(&editor, &TSynEdit::MousePressed, this, [this] { SetHighlightLine(0); });
    connect(&editor, &TSynEdit::LinesMoved, this, [this](const TLineChange &change) {
        SetHighlightLine(0);
        m_pLines->MoveLines(change);
        OnLinesChanged();
    });
    editor.Invalidate();
}

TDebuggerObject::~TDebuggerObject() {
    if (!Editor()) return;
    Editor()->OnSpecialLineColors = {};
    Editor()->Invalidate();
}

void TDebuggerObject::SetHighlightLine(int line) {
    if (m_HighlightLine == line || !Editor()) return;
    m_HighlightLine = line;
    Editor()->Invalidate();
}

std::optional<TSynLineColors> TDebuggerObject::EditorSpecialLineColors(int line) const {
    const TDebuggerLineInfos infos = m_pLines->GetLineInfos(line);
    if (line == m_HighlightLine) return TSynLineColors{Qt::white, Qt::darkRed};
    if (infos & dlCurrentLine) return TSynLineColors{Qt::white, Qt::blue};
    if (!(infos & dlBreakpointLine)) return {};
    return TSynLineColors{Qt::white, infos & dlExecutableLine ? Qt::red : Qt::darkGray};
}

// ---- The symbols in the gutter

static void PaintBreakpoint(QPainter &canvas, const QRectF &rect, bool isExecutable) {
    const QColor red(0xd8, 0x2c, 0x2c), gray(0x88, 0x88, 0x88);
    const double width = rect.width() / 8;
    canvas.setPen(QPen(isExecutable ? red.darker(130) : gray, isExecutable ? width / 2 : width));
    canvas.setBrush(isExecutable ? QBrush(red) : Qt::NoBrush);
    canvas.drawEllipse(rect.adjusted(width, width, -width, -width));
}

static void PaintArrow(QPainter &canvas, const QRectF &rect) {
    const double x = rect.x(), y = rect.center().y(), size = rect.width();
    const QPointF arrow[] = {
        {x, y - size / 6}, {x + size / 2, y - size / 6},    {x + size / 2, y - size * 0.42},
        {x + size, y},     {x + size / 2, y + size * 0.42}, {x + size / 2, y + size / 6},
        {x, y + size / 6}};
    canvas.setPen(QPen(QColor(0x8a, 0x62, 0x00), size / 14));
    canvas.setBrush(QColor(0xff, 0xcf, 0x33));
    canvas.drawPolygon(arrow, std::size(arrow));
}

static void PaintCodeDot(QPainter &canvas, const QRectF &rect) {
    canvas.setPen(Qt::NoPen);
    canvas.setBrush(QColor(0x4a, 0x8f, 0xd0));
    canvas.drawEllipse(rect.center(), rect.width() / 6, rect.width() / 6);
}

// The symbols are drawn, not loaded from pictures, so that they are sharp on all screens and in all font
// sizes.
void TDebuggerObject::AfterPaint(QPainter &canvas, const QRect &, int firstLine, int lastLine) {
    constexpr int left = 12, room = 15; // next to the bookmarks
    const int height = Editor()->LineHeight(), size = std::min(height - 2, room);
    canvas.setRenderHint(QPainter::Antialiasing);
    for (int line = firstLine; line <= lastLine; ++line) {
        const TDebuggerLineInfos infos = m_pLines->GetLineInfos(line);
        if (!infos) continue;
        const int top = Editor()->RowColumnToPixels({1, line}).y();
        const QRectF rect(left + (room - size) / 2.0, top + (height - size) / 2.0, size, size);
        const bool isBreakpoint = infos & dlBreakpointLine;
        if (isBreakpoint) PaintBreakpoint(canvas, rect, infos & dlExecutableLine);
        const double inset = isBreakpoint ? size / 5.0 : 0; // the arrow is drawn inside the breakpoint symbol
        if (infos & dlCurrentLine)
            PaintArrow(canvas, rect.adjusted(inset, inset, -inset, -inset));
        else if (!isBreakpoint)
            PaintCodeDot(canvas, rect);
    }
}
