#include "ide/shell/ui/Banner.h"

#include <QApplication>
#include <QPainter>

// Draws a microcontroller from above, with pins on all four sides.
static void DrawChip(QPainter &painter, const QRectF &rect) {
    const qreal pin = rect.width() / 16;
    const QRectF body = rect.adjusted(2 * pin, 2 * pin, -2 * pin, -2 * pin);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(214, 222, 230));
    for (qreal at = body.left() + pin; at < body.right() - pin; at += 2 * pin) {
        const qreal down = at - body.left() + body.top();
        painter.drawRect(QRectF(at, rect.top(), pin, rect.height()));
        painter.drawRect(QRectF(rect.left(), down, rect.width(), pin));
    }
    painter.setBrush(QColor(24, 32, 44));
    painter.drawRoundedRect(body, pin / 2, pin / 2);
    painter.setBrush(QColor(72, 196, 176));
    painter.drawEllipse(body.topLeft() + QPointF(1.5 * pin, 1.5 * pin), pin / 2, pin / 2);
}

QPixmap ProductBanner(const QString &title, const QSize &size) {
    QPixmap banner(size * qApp->devicePixelRatio());
    banner.setDevicePixelRatio(qApp->devicePixelRatio());
    QPainter painter(&banner);
    painter.setRenderHint(QPainter::Antialiasing);

    const QRectF all(QPointF(), size);
    QLinearGradient background(all.topLeft(), all.bottomRight());
    background.setColorAt(0, QColor(18, 52, 86));
    background.setColorAt(1, QColor(22, 112, 122));
    painter.fillRect(all, background);

    // The title is next to the chip, or below it if the banner is too narrow.
    const bool wide = all.width() > 3 * all.height();
    const qreal margin = all.height() / 8, side = all.height() * (wide ? 0.75 : 0.5);
    DrawChip(painter, {wide ? all.right() - margin - side : all.center().x() - side / 2, margin, side, side});
    const QRectF room = wide ? all.adjusted(margin, 0, -2 * margin - side, 0)
                             : all.adjusted(margin, margin + side, -margin, 0);

    const QString text = QString(title).replace('_', ' ');
    QFont font = QApplication::font();
    font.setBold(true);
    font.setPixelSize(100);
    const qreal fitting = 100 * room.width() / QFontMetricsF(font).horizontalAdvance(text);
    font.setPixelSize(std::max(1, int(std::min(fitting, wide ? room.height() / 3 : room.height() / 2.5))));
    painter.setFont(font);
    painter.setPen(Qt::white);
    painter.drawText(room, Qt::AlignVCenter | (wide ? Qt::AlignLeft : Qt::AlignHCenter), text);
    return banner;
}
