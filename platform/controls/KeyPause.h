#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

// The hint of programs that speak English only.
inline constexpr char PauseHint[] = "Pause for a second before you answer by key.";

// For a window that may open, or come to the front, while somebody types: no key counts there until none has
// come for a second. A letter that has not answered shows that somebody types on after a break, and the pause
// begins anew. Clicks always count. Who presses a key too early reads the hint.
class TKeyPause : public QObject {
public:
    TKeyPause(QWidget &window, const QString &hint);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget &m_Window;
    const QString m_Hint;
    QPointer<QWidget> m_FirstFocus;
    QTimer m_Pause;
};
