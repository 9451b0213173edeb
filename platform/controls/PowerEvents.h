#pragma once

#include <QObject>

// Tells when the system goes to sleep and when it has woken up.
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
