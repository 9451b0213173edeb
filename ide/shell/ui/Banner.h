#pragma once

#include <QPixmap>

// Returns the product's banner: its title and a picture of a microcontroller.
QPixmap ProductBanner(const QString &title, const QSize &size);
