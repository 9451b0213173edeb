#pragma once

#include "ide/shell/IdeSettings.h"

#include <QDockWidget>
#include <QMainWindow>

// Where the five dockable panels stand: in one of the hosts "Panel_Left", "Panel_Right" and "Panel_Bottom",
// or floating. The hosts are the dock areas of the main window.
class TDockLayout {
public:
    using TPanels = std::array<QDockWidget *, 5>; // in the order of TIdeSettings::PanelNames
    TDockLayout(QMainWindow &window, const TPanels &panels);

    // From the settings; the sizes take effect once the window is shown.
    void RestorePanels(const TIdeSettings &settings);
    void RestoreSizes(const TIdeSettings &settings);
    void StorePanels(TIdeSettings &settings) const;

    // Shows a hidden panel; a host that was empty gets its usual size.
    void ShowDockedPanel(QDockWidget *panel);

    static QString HostName(Qt::DockWidgetArea area);
    static Qt::DockWidgetArea HostArea(const QString &name); // NoDockWidgetArea for any other name

private:
    QList<QDockWidget *> PanelsIn(Qt::DockWidgetArea area) const; // the visible ones
    int HostSize(Qt::DockWidgetArea area) const;                  // width, or height of the bottom one
    void SetDockPanelSize(Qt::DockWidgetArea area, int size = 0); // a quarter of the window for 0
    void LimitFloatingSize(QDockWidget *panel) const;

    QMainWindow &m_Window;
    TPanels m_Panels;
};
