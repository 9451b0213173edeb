#include "segmira/PanelView.h"

#include <QKeyEvent>
#include <QPainter>

constexpr QRgb Background = qRgb(168, 168, 168), SegmentColor = qRgb(0, 0, 0), Highlight = qRgb(255, 0, 0);

template <class Dots> static QImage DotImage(QSize size, QRgb color, Dots isDot) {
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            if (isDot(x, y)) image.setPixel(x, y, color);
    return image;
}

QImage PatternImage(const TPattern &pattern, QRgb color) {
    return DotImage(pattern.Size, color,
                    [&](int x, int y) { return pattern.Cells[y * pattern.Size.width() + x] != '0'; });
}

static QImage PictureImage(const TPicture &picture) {
    if (picture.Kind == TPicture::FromFile) return QImage::fromData(picture.Bitmap, "BMP");
    return DotImage(picture.Size, SegmentColor, [&](int x, int y) { return picture.IsDot({x, y}); });
}

TPanelView::TPanelView(TPanelEditor &editor) : m_Editor(editor) {
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_OpaquePaintEvent);
    SetMode(TEditMode::AddComponent);
}

void TPanelView::SetMode(TEditMode mode) {
    m_Mode = mode;
    UpdateCursor(mapFromGlobal(QCursor::pos()));
    update();
}

void TPanelView::ShowGrid(bool show) {
    m_bShowGrid = show;
    update();
}

void TPanelView::SetDebugDisplay(bool on) {
    m_bDebugDisplay = on;
    m_bDragging = false;
    UpdateCursor(mapFromGlobal(QCursor::pos()));
    update();
}

void TPanelView::UpdateComponent(const PanelComponent &component) { update(m_Editor.RectOf(component)); }

void TPanelView::resizeEvent(QResizeEvent *) { m_Editor.Area = size(); }

// ---- Drawing

const QImage &TPanelView::ImageOf(const PanelComponent &component) {
    static const QImage none;
    const TPicture *picture = m_Editor.Panel.Pictures.Find(component.Bitmap);
    if (!picture && m_Editor.SizeOf(component).isEmpty()) return none;
    const TPattern *pattern = picture ? nullptr : &m_Editor.Patterns[component.Pattern];
    const QByteArray &source = picture ? picture->Bitmap : pattern->Cells;
    TCachedImage &drawn = m_ImageCache[picture ? component.Bitmap : -1 - component.Pattern];
    if (drawn.Source.constData() != source.constData())
        drawn = {source, picture ? PictureImage(*picture) : PatternImage(*pattern, SegmentColor)};
    return drawn.Image;
}

void TPanelView::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.fillRect(event->rect(), Background);
    if (m_bShowGrid && !m_bDebugDisplay) DrawGrid(painter);
    for (const PanelComponent &component : m_Editor.Panel.Components) {
        // The debug display omits unlit components and components without a picture.
        if (m_bDebugDisplay && (!component.IsLit || !component.Bitmap)) continue;
        if (m_Editor.RectOf(component).intersects(event->rect()))
            painter.drawImage(component.Position(), ImageOf(component));
    }
    if (m_bDebugDisplay) return;
    DrawSelected(painter);
    DrawFrame(painter, m_Editor.BlockRect());
    DrawFrame(painter, m_Editor.Band());
}

void TPanelView::DrawGrid(QPainter &painter) const {
    const QSize step = m_Editor.Grid;
    const int right = (width() - 1) / step.width() * step.width();
    const int bottom = (height() - 1) / step.height() * step.height();
    painter.setPen(QColor(87, 87, 87));
    for (int x = 0; x <= right; x += step.width())
        painter.drawLine(x, 0, x, bottom);
    for (int y = 0; y <= bottom; y += step.height())
        painter.drawLine(0, y, right, y);
}

void TPanelView::DrawSelected(QPainter &painter) {
    const PanelComponent *selected = m_Editor.Panel.SelectedComponent();
    if (!selected || m_Editor.SizeOf(*selected).isEmpty()) return;
    if (selected->Bitmap) {
        painter.setPen(QPen(QColor(Highlight), 1, Qt::DotLine));
        painter.drawRect(m_Editor.RectOf(*selected).adjusted(-1, -1, 0, 0));
    } else {
        painter.drawImage(selected->Position(),
                          PatternImage(m_Editor.Patterns[selected->Pattern], Highlight));
    }
}

// Draws a frame that is visible on all colours, because it changes the colours below it.
void TPanelView::DrawFrame(QPainter &painter, const QRect &rect) const {
    if (rect.isNull()) return;
    painter.save();
    painter.setCompositionMode(QPainter::RasterOp_SourceXorDestination);
    painter.setPen(Qt::cyan);
    painter.drawRect(rect.adjusted(0, 0, -1, -1));
    painter.restore();
}

// ---- Mouse and keys

void TPanelView::UpdateCursor(QPoint point) {
    const bool isOnBlock = m_Mode == TEditMode::SelectPattern && m_Editor.BlockRect().contains(point);
    if (m_bDebugDisplay)
        setCursor(Qt::ArrowCursor);
    else if (m_bDragging || isOnBlock)
        setCursor(Qt::SizeAllCursor);
    else if (m_Mode == TEditMode::AddComponent)
        setCursor(Qt::PointingHandCursor);
    else if (m_Mode == TEditMode::SelectPattern)
        setCursor(Qt::CrossCursor);
    else
        setCursor(Qt::ArrowCursor);
}

void TPanelView::mousePressEvent(QMouseEvent *event) {
    if (m_bDebugDisplay) return;
    const QPoint point = event->pos();
    if (event->button() == Qt::RightButton) emit MenuRequested(event->globalPosition().toPoint());
    if (event->button() != Qt::LeftButton) return;
    const size_t count = m_Editor.Panel.Components.size();
    if (m_Mode == TEditMode::SelectPattern) {
        m_Editor.PressBlock(point);
    } else if (m_Mode == TEditMode::AddComponent && !(event->modifiers() & Qt::ShiftModifier)) {
        emit PlaceRequested(point);
    } else if (m_Editor.Pick(point)) {
        m_bDragging = true;
        emit Selected();
    }
    m_LastPoint = point;
    m_bChosen = m_bDragging || m_Editor.Panel.Components.size() > count;
    UpdateCursor(point);
    update();
    emit Edited();
}

void TPanelView::mouseMoveEvent(QMouseEvent *event) {
    if (m_bDebugDisplay) return;
    const QPoint point = event->pos();
    // If a dialog opens during the drag, this window does not receive the release of the mouse button.
    if (!(event->buttons() & Qt::LeftButton)) m_bDragging = false;
    if (m_bDragging) {
        m_Editor.MoveSelected(point - m_LastPoint);
        m_LastPoint = point;
        update();
    } else if (m_Mode == TEditMode::SelectPattern && event->buttons() & Qt::LeftButton) {
        m_Editor.DragBlock(point);
        update();
    } else {
        const PanelComponent *component = m_Editor.ComponentAt(point);
        emit Status(component ? QString("Seg=%1, Com=%2").arg(component->Seg).arg(component->Com)
                              : QString());
    }
    UpdateCursor(point);
    emit Edited();
}

void TPanelView::mouseReleaseEvent(QMouseEvent *event) {
    if (m_bDebugDisplay || event->button() != Qt::LeftButton) return;
    m_bDragging = false;
    m_Editor.ReleaseBlock();
    UpdateCursor(event->pos());
    update();
    emit Edited();
}

// Opens the SEG and COM lines of the component that the first click has selected or added. If there is none,
// selects the component under the mouse. In the mode SelectPattern, a click selects a block instead, which
// has no lines of its own.
void TPanelView::mouseDoubleClickEvent(QMouseEvent *event) {
    if (m_bDebugDisplay || event->button() != Qt::LeftButton || m_Mode == TEditMode::SelectPattern) return;
    // Use the position of the first click, because the mouse may have left the component since then. Qt
    // allows 5 pixels in each direction. But if the first click only closed a menu, this widget has not
    // received it, and the last point is usually further away.
    const QPoint second = event->pos();
    const bool hasFirst = (second - m_LastPoint).manhattanLength() <= 10;
    const QPoint first = hasFirst ? m_LastPoint : second;
    if (!hasFirst || !m_bChosen)
        (void)(m_Editor.Pick(first) || m_Editor.Pick(second) || m_Editor.Pick(first, true) ||
               m_Editor.Pick(second, true));
    m_bChosen = false; // the next double-click may follow a click that only closes a menu
    emit Selected();
    emit Edited();
    emit AttributesRequested();
}

// While the user holds a key, X11 sends a release and a press with the same time, again and again. In rare
// cases, Qt does not report such a press as repeated.
void TPanelView::keyReleaseEvent(QKeyEvent *event) {
    m_ReleaseTime = event->timestamp();
    QWidget::keyReleaseEvent(event);
}

void TPanelView::keyPressEvent(QKeyEvent *event) {
    if (m_bDebugDisplay) return event->ignore();
    const QSize size = event->modifiers() & Qt::ControlModifier ? QSize(1, 1) : m_Editor.Grid;
    const auto step = [&](int columns, int rows) {
        const QPoint distance(columns * size.width(), rows * size.height());
        if (m_Editor.HasBlock())
            m_Editor.StepBlock(distance, event->isAutoRepeat());
        else
            m_Editor.StepSelected(distance);
    };
    switch (event->key()) {
    case Qt::Key_Left:
        step(-1, 0);
        break;
    case Qt::Key_Right:
        step(1, 0);
        break;
    case Qt::Key_Up:
        step(0, -1);
        break;
    case Qt::Key_Down:
        step(0, 1);
        break;
    case Qt::Key_Delete:
        // Delete only one component for each key press. If the user held the key a little too long, he would
        // lose the whole panel.
        if (event->isAutoRepeat() || (event->timestamp() && event->timestamp() == m_ReleaseTime)) break;
        if (m_Editor.HasBlock())
            m_Editor.DeleteBlock();
        else
            m_Editor.DeleteSelected();
        emit Selected();
        break;
    case Qt::Key_Escape:
        if (m_Mode == TEditMode::SelectPattern) m_Editor.EndBlock();
        break;
    default:
        return event->ignore();
    }
    update();
    emit Edited();
}
