#include "platform/controls/PowerEvents.h"

#include <QDBusConnection>

// If there is no system D-Bus, the signals are never emitted.
TPowerEvents::TPowerEvents(QObject *parent) : QObject(parent) {
    QDBusConnection::systemBus().connect("org.freedesktop.login1", "/org/freedesktop/login1",
                                         "org.freedesktop.login1.Manager", "PrepareForSleep", this,
                                         SLOT(PrepareForSleep(bool)));
}

void TPowerEvents::PrepareForSleep(bool begins) {
    if (begins)
        emit Suspending();
    else
        emit Resumed();
}
