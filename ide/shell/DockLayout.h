#pragma once

#include "ide/shell/IdeSettings.h"

#include <QDockWidget>
#include <QMainWindow>

// Where the dockable panels stand: in one of the hosts "Panel_Left", "Panel_Right" and "Panel_Bottom",
// or floating. The hosts are the dock areas of the main window.
class TDockLayout : public QObject {
public:
    explicit TDockLayout(QMainWindow &window);

    void Restore(const TIdeSettings &settings); // when the window is shown first; the settings stay
    void StorePanels(TIdeSettings &settings) const;

    // Shows a hidden panel; a host that was empty gets its usual size.
    void ShowDockedPanel(QDockWidget *panel);

    static QString HostName(Qt::DockWidgetArea area);

    // In the middle of a screen when its title can not be reached: the screen that it was on may be gone.
    static QRect Reachable(QRect place);

protected:
    bool eventFilter(QObject *window, QEvent *event) override;

private:
    void RestorePanels(const TIdeSettings &settings);
    void RestoreSizes(const TIdeSettings &settings);
    void PlaceFloatingPanels(const TIdeSettings &settings);
    QList<QDockWidget *> PanelsIn(Qt::DockWidgetArea area) const; // the visible ones
    int HostSize(Qt::DockWidgetArea area) const;                  // width, or height of the bottom one
    void SetDockPanelSize(Qt::DockWidgetArea area, int size = 0); // a quarter of the window for 0
    void MakeRoomFor(QDockWidget *panel);
    void LimitFloatingSize(QDockWidget *panel) const;

    QMainWindow &m_Window;
    std::array<QDockWidget *, std::size(TIdeSettings::Panels)> m_Panels; // in that order
    const TIdeSettings *m_pUntilPainted = nullptr; // whose sizes still hold when the window changes its own
};
