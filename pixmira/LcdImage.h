#pragma once

#include "pixmira/LcdPanel.h"

#include <QWidget>

#include <functional>

// The panel as the LCD shows it, with frames around what is marked.
class TLcdImage : public QWidget {
    Q_OBJECT
public:
    explicit TLcdImage(const TLcdPanel &panel);
    void Refresh(); // after each change of the panel

    // During a debug run: only these segments are dark, and nothing is framed.
    std::function<bool(int com, int seg)> IsLit;

signals:
    void Pressed(QPoint place, Qt::MouseButton button);
    void Dragged(QPoint place);
    void Released();
    void PatternDropped(QPoint place);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    const TLcdPanel &m_Panel;
};

// The pattern in its colours on a transparent ground.
QImage PictureOf(const Patmap &pattern);
// The user takes hold of the pattern and drops it on the panel.
void DragPattern(QWidget &source, const Patmap &pattern);
