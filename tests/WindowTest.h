#pragma once

#include <QCoreApplication>
#include <QDir>
#include <QWidget>

// For eyes, not for the test: the window as a picture in the test's "pictures" folder.
inline void SavePicture(QWidget &window, const QString &name) {
    QCoreApplication::processEvents();
    QDir().mkpath("pictures");
    window.grab().save("pictures/" + name + ".png");
}
