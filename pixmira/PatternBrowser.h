#pragma once

#include "pixmira/Thumbnails.h"

#include <QWidget>

class TPatternPanel;

// A small window to the left of the main window. It shows all patterns of the open pattern file.
class TFrm_PatternBrowser : public QWidget {
    Q_OBJECT
public:
    TFrm_PatternBrowser(QWidget &mainWindow, TPatternPanel &patterns);
    void Dock(); // moves this window next to the main window; call this when the main window has moved
    void ShowPatterns();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Paint();
    void PatOverView_ImageMouseDown(QPoint position);

    TPatternPanel &m_Patterns;
    QWidget *PatOverView_Image;
    TThumbnails m_Thumbnails;
    int m_Picked = -1;
};
