#pragma once

#include "pixmira/LcdPanel.h"

#include <QWidget>

#include <functional>

// Shows the panel's items, with frames around the selected ones.
class TLcdImage : public QWidget {
    Q_OBJECT
public:
    explicit TLcdImage(const TLcdPanel &panel);
    void Refresh(); // call this after each change to the panel

    // This function is set while the widget shows what the debugged program displays on the LCD. In this
    // case, only the items for which it returns true are drawn, without any frames.
    std::function<bool(int com, int seg)> IsLit;

signals:
    void Pressed(QPoint position, Qt::MouseButton button);
    void Dragged(QPoint position);
    void Released();
    void PatternDropped(QPoint position);

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    const TLcdPanel &m_Panel;
    bool m_IsHandlingEvent = false; // if so, Refresh() is called because of the mouse
};

// Returns the pattern in its colours on a transparent background.
QImage PictureOf(const Patmap &pattern);
// Lets the user drag the pattern from the source widget to the panel. Returns after the drop.
void DragPattern(QWidget &source, const Patmap &pattern);
