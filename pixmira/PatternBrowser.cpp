#include "pixmira/PatternBrowser.h"

#include "pixmira/LcdImage.h"
#include "pixmira/PatternPanel.h"

#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <QVBoxLayout>

TFrm_PatternBrowser::TFrm_PatternBrowser(QWidget &mainWindow, TPatternPanel &patterns)
    : QWidget(&mainWindow, Qt::Tool | Qt::FramelessWindowHint), m_Patterns(patterns),
      PatOverView_Image(new QWidget) {
    setWindowTitle("Patten Overview");
    setAttribute(Qt::WA_ShowWithoutActivating);
    auto *area = new QScrollArea;
    area->setWidget(PatOverView_Image);
    area->setWidgetResizable(true);
    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->addWidget(area);
    PatOverView_Image->installEventFilter(this);
}

void TFrm_PatternBrowser::Dock() {
    const QRect beside = parentWidget()->frameGeometry();
    constexpr int width = 217;
    setGeometry(beside.left() - width, beside.top(), width, beside.height());
}

void TFrm_PatternBrowser::ShowPatterns() {
    m_Picked = -1;
    m_Thumbnails = TThumbnails::ForRoom(size(), m_Patterns.Patterns().GetPatCount());
    PatOverView_Image->setMinimumHeight(m_Thumbnails.Height);
    PatOverView_Image->update();
}

bool TFrm_PatternBrowser::eventFilter(QObject *watched, QEvent *event) {
    if (event->type() == QEvent::Paint) {
        Paint();
        return true;
    }
    if (const auto *mouse = dynamic_cast<QMouseEvent *>(event);
        mouse && event->type() == QEvent::MouseButtonPress && mouse->button() == Qt::LeftButton) {
        PatOverView_ImageMouseDown(mouse->pos());
        return true;
    }
    return QWidget::eventFilter(watched, event);
}

void TFrm_PatternBrowser::Paint() {
    QPainter painter(PatOverView_Image);
    painter.fillRect(PatOverView_Image->rect(), Qt::white);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    Patmap pattern;
    for (int i = 0; m_Patterns.Patterns().GetPattern(i + 1, pattern); ++i)
        if (!pattern.Bits.isEmpty())
            painter.drawImage(
                TThumbnails::Fit(pattern.Width, pattern.Height).translated(m_Thumbnails.CornerOf(i)),
                PictureOf(pattern));
    if (m_Picked < 0) return;
    painter.setPen(QPen(Qt::blue, 1, Qt::DotLine));
    painter.drawRect(QRect(m_Thumbnails.CornerOf(m_Picked), QSize(16, 16)).adjusted(-2, -2, 2, 2));
}

void TFrm_PatternBrowser::PatOverView_ImageMouseDown(QPoint position) {
    const int index = m_Thumbnails.IndexAt(position);
    Patmap pattern;
    if (!m_Patterns.Patterns().GetPattern(index + 1, pattern)) return;
    m_Picked = index;
    m_Patterns.SelectPattern(index + 1);
    PatOverView_Image->repaint();
    DragPattern(*PatOverView_Image, pattern);
}
