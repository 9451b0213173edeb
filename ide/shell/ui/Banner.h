#pragma once

#include <QPixmap>

// The product's banner: its title beside a microcontroller.
QPixmap ProductBanner(const QString &title, const QSize &size);
