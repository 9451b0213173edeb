#include "pixmira/LcdImage.h"

#include <QDrag>
#include <QDragEnterEvent>
#include <QMimeData>
#include <QPainter>
#include <QScopedValueRollback>

TLcdImage::TLcdImage(const TLcdPanel &panel) : m_Panel(panel) {
    setAcceptDrops(true);
    setFocusPolicy(Qt::ClickFocus);
}

void TLcdImage::Refresh() {
    QRect all(0, 0, 718, 286);
    // When the user drags the lowest item up, keep the visible part. Otherwise, this widget would shrink and
    // scroll under the mouse, and the item would move further than the mouse.
    if (m_IsHandlingEvent) all |= visibleRegion().boundingRect() & QRect(QPoint(), minimumSize());
    for (const _LCD &item : m_Panel.Store().Items())
        all |= RectOf(item);
    setMinimumSize(std::min(all.right() + 1, 4096), std::min(all.bottom() + 1, 4096));
    update();
}

static void Draw(const _LCD &item, QImage &picture) {
    const int left = std::max(-item.X, 0), right = std::min(item.Width, picture.width() - item.X);
    for (int row = std::max(-item.Y, 0); row < std::min(item.Height, picture.height() - item.Y); ++row) {
        auto *line = reinterpret_cast<QRgb *>(picture.scanLine(item.Y + row));
        for (int column = left; column < right; ++column)
            if (item.IsDark(column, row)) line[item.X + column] = qRgb(0, 0, 0);
    }
}

void TLcdImage::paintEvent(QPaintEvent *) {
    QImage picture(size(), QImage::Format_RGB32);
    picture.fill(Qt::white);
    const std::vector<_LCD> &items = m_Panel.Store().Items();
    for (const _LCD &item : items)
        if (!IsLit || IsLit(item.Com, item.Seg)) Draw(item, picture);
    QPainter painter(this);
    painter.drawImage(0, 0, picture);
    if (IsLit) return;

    const auto frame = [&](const QRect &rect) { // draws a frame directly around the rectangle
        if (!rect.isEmpty()) painter.drawRect(rect.adjusted(-1, -1, 0, 0));
    };
    painter.setPen(QPen(Qt::blue, 1, Qt::DotLine));
    frame(m_Panel.SelectionRect());
    painter.setPen(Qt::red); // red is also visible between the black bars of a digit
    for (const _LCD &item : items)
        if (item.DrawRect) frame(RectOf(item));
    if (!m_Panel.IsSelectMode()) frame(RectOf(m_Panel.Store().GetLcdData(m_Panel.CurrentItem())));
    painter.setPen(QPen(Qt::blue, 1, Qt::DotLine));
    frame(m_Panel.Band());
}

// ---- The mouse

bool TLcdImage::event(QEvent *event) {
    const QScopedValueRollback handling(m_IsHandlingEvent, true);
    return QWidget::event(event);
}

void TLcdImage::mousePressEvent(QMouseEvent *event) { emit Pressed(event->pos(), event->button()); }
void TLcdImage::mouseMoveEvent(QMouseEvent *event) { emit Dragged(event->pos()); }
void TLcdImage::mouseReleaseEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) emit Released();
}

void TLcdImage::dragEnterEvent(QDragEnterEvent *event) {
    if (event->source()) event->acceptProposedAction(); // source() is null for a drag from another program
}
void TLcdImage::dropEvent(QDropEvent *event) {
    event->acceptProposedAction();
    emit PatternDropped(event->position().toPoint());
}

// ---- Patterns

QImage PictureOf(const Patmap &pattern) {
    if (pattern.Bits.isEmpty()) return {};
    QImage picture(pattern.Width, pattern.Height, QImage::Format_ARGB32);
    for (int y = 0; y < pattern.Height; ++y)
        for (int x = 0; x < pattern.Width; ++x) {
            const char pixel = pattern.Bits[y * pattern.Width + x];
            picture.setPixel(x, y, pixel ? 0xFF000000 | Patmap::ColorOf(pixel) : 0);
        }
    return picture;
}

void DragPattern(QWidget &source, const Patmap &pattern) {
    auto *drag = new QDrag(&source); // Qt deletes it after the drop
    auto *data = new QMimeData;
    data->setData("application/x-lcd-pattern", {}); // empty, because the drop places the current pattern
    drag->setMimeData(data);
    drag->setPixmap(QPixmap::fromImage(PictureOf(pattern)));
    drag->setHotSpot({0, 0});
    drag->exec(Qt::CopyAction);
}
