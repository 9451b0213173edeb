#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

// The hint for programs that are only available in English.
inline constexpr char PauseHint[] = "Please wait one second before you press a key. Letters have no effect.";

// Protects a question that may open, or come to the front, while the user is typing: the window ignores all
// keys until no key has been pressed for one second. A key that comes too early shows the hint. If the user
// types text after the pause, or presses Up or Down, he is probably still writing, and the pause starts
// again. So a letter never answers the question, except as an access key together with Alt. Mouse clicks
// work immediately, but the second click of a double-click never presses a button.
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
