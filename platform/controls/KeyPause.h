#pragma once

#include <QTimer>

class QWidget;

// For a window that may open, or come to the front, while somebody types: no key counts there until none has
// come for a second. Clicks always count. Who presses a key too early reads the hint.
class TKeyPause : public QObject {
public:
    TKeyPause(QWidget &window, const QString &hint);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget &m_Window;
    const QString m_Hint;
    QTimer m_Pause;
};
