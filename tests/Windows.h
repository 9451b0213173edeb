#pragma once

#include "platform/controls/WindowDialogs.h"

#include <QApplication>
#include <QDir>
#include <QTimer>
#include <QWidget>
#include <gtest/gtest.h>

// Saves a picture of the window in the subfolder "pictures", for developers who want to see it.
inline void SavePicture(QWidget &window, const QString &name) {
    QCoreApplication::processEvents();
    QDir().mkpath("pictures");
    window.grab().save("pictures/" + name + ".png");
}

// For tests that use the real dialogs. WhenOpen() calls "act" with the next modal dialog when it is open.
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
