#include "pixmira/Thumbnails.h"

#include <algorithm>

TThumbnails TThumbnails::ForRoom(QSize room, int count) {
    if (count <= 0) return {};
    const int columns = std::max((room.width() - Margin) / Cell, 1);
    const int rows = std::max((room.height() - Margin) / Cell, 0);
    if (columns * rows >= count) return {columns, rows, 0};
    const int narrower = std::max(columns - 1, 1); // leaves room for the scroll bar
    return {narrower, count / narrower + 1, count / narrower * Cell + Margin + Cell};
}

QPoint TThumbnails::CornerOf(int index) const {
    return {index % Columns * Cell + Margin, index / Columns * Cell + Margin};
}

int TThumbnails::IndexAt(QPoint position) const {
    const QPoint inside = position - QPoint(Margin, Margin);
    if (inside.x() < 0 || inside.y() < 0 || inside.x() / Cell >= Columns) return -1;
    return inside.x() / Cell + inside.y() / Cell * Columns;
}

QRect TThumbnails::Fit(int width, int height) {
    if (width > Box || height > Box) {
        const double ratio = double(height) / width;
        const QSize size =
            int(Box * ratio) <= Box ? QSize(Box, int(Box * ratio)) : QSize(int(Box / ratio), Box);
        width = std::max(size.width(), 1);
        height = std::max(size.height(), 1);
    }
    return {(Box - width) / 2, (Box - height) / 2, width, height};
}
