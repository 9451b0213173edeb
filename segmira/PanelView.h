#pragma once

#include "segmira/PanelEditor.h"

#include <QImage>
#include <QWidget>

#include <map>

enum class TEditMode { AddComponent, QueryAttribute, SelectPattern };

// Shows the panel, and turns mouse and keys into the editor's steps.
class TPanelView : public QWidget {
    Q_OBJECT
public:
    explicit TPanelView(TPanelEditor &editor);

    void SetMode(TEditMode mode);
    TEditMode Mode() const { return m_Mode; }
    void ShowGrid(bool show);
    void SetDebugDisplay(bool on); // shows the lit components alone; mouse and keys do nothing
    bool IsDebugDisplay() const { return m_bDebugDisplay; }
    void UpdateComponent(const PanelComponent &component);

signals:
    void Status(const QString &text);
    void Edited();   // after each key and each move of the mouse
    void Selected(); // another component
    void PlaceWanted(QPoint point);
    void AttributesWanted(); // of the selected component; by a double-click
    void MenuWanted(QPoint screenPoint);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    const QImage &ImageOf(const PanelComponent &component);
    void DrawGrid(QPainter &painter) const;
    void DrawSelected(QPainter &painter);
    void DrawFrame(QPainter &painter, const QRect &rect) const;
    void UpdateCursor(QPoint point);

    TPanelEditor &m_Editor;
    TEditMode m_Mode = TEditMode::AddComponent;
    bool m_bShowGrid = false, m_bDebugDisplay = false;
    bool m_bDragging = false; // the selected component
    QPoint m_LastPoint;

    // By the number of the picture, or for a pattern by -1 minus its number.
    struct TDrawn {
        QByteArray Source; // holds on to what it was drawn from, so that a change is seen
        QImage Image;
    };
    std::map<int, TDrawn> m_Drawn;
};

// Its dots in one colour, the rest transparent.
QImage PatternImage(const TPattern &pattern, QRgb color);
