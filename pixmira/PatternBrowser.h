#pragma once

#include "pixmira/Thumbnails.h"

#include <QWidget>

class TPatternPanel;

// A strip at the left of the main window that shows all patterns of the file at once.
class TFrm_PatternBrowser : public QWidget {
    Q_OBJECT
public:
    TFrm_PatternBrowser(QWidget &mainWindow, TPatternPanel &patterns);
    void Dock(); // beside the main window, wherever that is now
    void ShowPatterns();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Paint();
    void PatOverView_ImageMouseDown(QPoint place);

    TPatternPanel &m_Patterns;
    QWidget *PatOverView_Image;
    TThumbnails m_Thumbnails;
    int m_Picked = -1;
};
