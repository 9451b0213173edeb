#pragma once

#include <QObject>

// Emits a signal before the computer goes to sleep, and after it has woken up.
class TPowerEvents : public QObject {
    Q_OBJECT
public:
    explicit TPowerEvents(QObject *parent = nullptr);

signals:
    void Suspending();
    void Resumed();

private slots:
    void PrepareForSleep(bool begins);
};
