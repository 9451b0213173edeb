#include "ide/editor/ui/BookmarkMarks.h"

#include "platform/controls/SynEdit.h"

#include <QPainter>
#include <QPainterPath>

void TBookmarkMarks::AfterPaint(QPainter &canvas, const QRect &, int firstLine, int lastLine) {
    canvas.setRenderHint(QPainter::Antialiasing);
    const int height = Editor()->LineHeight();
    const QRectF ribbon(2, 2, 9, height - 4);
    QPainterPath shape(ribbon.topLeft());
    shape.lineTo(ribbon.topRight());
    shape.lineTo(ribbon.bottomRight());
    shape.lineTo(ribbon.center().x(), ribbon.bottom() - 4);
    shape.lineTo(ribbon.bottomLeft());
    for (int line : m_Lines)
        if (line >= firstLine && line <= lastLine)
            canvas.fillPath(shape.translated(0, (line - Editor()->TopLine()) * height),
                            QColor(0x2d, 0x7d, 0xd2));
}
