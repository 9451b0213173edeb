#pragma once

#include "segmira/PanelEditor.h"

#include <QImage>
#include <QWidget>

#include <map>

// The effect of a click on the panel: adds a component, selects a component, or starts to select a block.
enum class TEditMode { AddComponent, QueryAttribute, SelectPattern };

// Shows the panel, and calls the functions of TPanelEditor when the user uses the mouse or the keyboard.
class TPanelView : public QWidget {
    Q_OBJECT
public:
    explicit TPanelView(TPanelEditor &editor);

    void SetMode(TEditMode mode);
    TEditMode Mode() const { return m_Mode; }
    void ShowGrid(bool show);
    void SetDebugDisplay(bool on); // true: shows only lit components, and ignores the mouse and the keyboard
    bool IsDebugDisplay() const { return m_bDebugDisplay; }
    void UpdateComponent(const PanelComponent &component); // repaints the component

signals:
    void Status(const QString &text); // a text for the status bar
    void Edited();   // sent after each use of the mouse or the keyboard, even if nothing has changed
    void Selected(); // the user has selected another component
    void PlaceRequested(QPoint point); // the user wants to add a component at this point
    void AttributesRequested();        // the user wants to edit the lines of the selected component
    void MenuRequested(QPoint screenPoint);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;

private:
    const QImage &ImageOf(const PanelComponent &component);
    void DrawGrid(QPainter &painter) const;
    void DrawSelected(QPainter &painter);
    void DrawFrame(QPainter &painter, const QRect &rect) const;
    void UpdateCursor(QPoint point);

    TPanelEditor &m_Editor;
    TEditMode m_Mode = TEditMode::AddComponent;
    bool m_bShowGrid = false, m_bDebugDisplay = false;
    bool m_bDragging = false; // the user is dragging the selected component
    bool m_bChosen = false;   // the last click has selected or added a component
    QPoint m_LastPoint;
    quint64 m_ReleaseTime = 0; // when a key was released last, in milliseconds

    // The images that have already been drawn. The key is the number of a picture (from 1), or -1 - N for the
    // pattern with the index N.
    struct TCachedImage {
        // The data from which the image was drawn. ImageOf() compares the address of this data to find out
        // whether the image is still valid. While the data is kept here, no other data can get its address.
        QByteArray Source;
        QImage Image;
    };
    std::map<int, TCachedImage> m_ImageCache;
};

// Returns an image of the pattern, with dots in this colour on a transparent background.
QImage PatternImage(const TPattern &pattern, QRgb color);
