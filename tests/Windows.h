#pragma once

#include "platform/controls/WindowDialogs.h"

#include <QApplication>
#include <QDir>
#include <QTimer>
#include <QWidget>
#include <gtest/gtest.h>

// For eyes, not for the test: the window as a picture in the test's "pictures" folder.
inline void SavePicture(QWidget &window, const QString &name) {
    QCoreApplication::processEvents();
    QDir().mkpath("pictures");
    window.grab().save("pictures/" + name + ".png");
}

// Uses the real windows, and acts as the user once one is open.
class Windows : public testing::Test {
protected:
    Windows() { m_Before = TDialogs::Install(&m_Dialogs); }
    ~Windows() override { TDialogs::Install(m_Before); }
    static void WhenOpen(std::function<void(QWidget &)> act) {
        QTimer::singleShot(0, qApp, [act] { act(*QApplication::activeModalWidget()); });
    }

private:
    TWindowDialogs m_Dialogs;
    TDialogs *m_Before;
};
