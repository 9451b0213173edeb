#pragma once

#include "ide/shell/IdeSettings.h"

#include <QDockWidget>
#include <QMainWindow>
#include <QPointer>
#include <QTimer>

// Where the main window stands, and its dockable panels: in one of the hosts "Panel_Left", "Panel_Right" and
// "Panel_Bottom", or floating. The hosts are the dock areas of the main window.
class TDockLayout : public QObject {
public:
    explicit TDockLayout(QMainWindow &window);

    void PlaceWindow(const TIdeSettings &settings); // where it was left; a maximised one returns to there
    void Restore(const TIdeSettings &settings);     // when the window is shown first; the settings stay
    void Store(TIdeSettings &settings) const;

    // Shows a hidden panel; a host that was empty gets its usual size. The keyboard stays where it is, unless
    // the user asked for the panel.
    void ShowDockedPanel(QDockWidget *panel, bool mayTakeFocus = false);

    static QString HostName(Qt::DockWidgetArea area);

    struct TPanelRect {
        QDockWidget *Panel;
        QRect Rect; // in the window
    };

protected:
    bool eventFilter(QObject *window, QEvent *event) override;

private:
    bool IsWindowNormal() const; // neither maximised nor minimised
    void WindowSettled();
    void StorePanels(TIdeSettings &settings) const;
    void RestorePanels(const TIdeSettings &settings);
    void Arrange(const QList<TPanelRect> &panels, Qt::Orientation direction);
    void RestoreSizes(const TIdeSettings &settings);
    void PlaceFloatingPanels(const TIdeSettings &settings);
    QList<QDockWidget *> PanelsIn(Qt::DockWidgetArea area) const; // the visible ones
    int HostSize(Qt::DockWidgetArea area) const;                  // width, or height of the bottom one
    void SetDockPanelSize(Qt::DockWidgetArea area, int size = 0); // a quarter of the window for 0
    void SetSizes(Qt::DockWidgetArea area, const QList<TPanelRect> &panels, int size);
    void MakeRoomFor(QDockWidget *panel);
    void ShareRoomWith(QDockWidget *panel);
    void KeepRoomForOutput();
    // With keepsSize, the limits never exclude the panel's current size.
    void LimitFloatingSize(QDockWidget *panel, bool keepsSize = false) const;
    void SyncFloatingPosition(QDockWidget *panel);
    void KeepKeyboardFocus(); // where it is, while panels come up
    void ActiveWindowChanged();

    QMainWindow &m_Window;
    QTimer m_SettleTimer; // runs while the window changes its place: the desktop tells place and state apart
    QTimer m_FocusGuardTimer;           // runs while panels may get the keyboard that nobody gave them
    QPointer<QWidget> m_pFocusedWindow; // who had it before
    QRect m_NormalRect;                 // of the window while it was last normal
    QSize m_SettledSize;
    std::array<QDockWidget *, std::size(TIdeSettings::Panels)> m_Panels; // in that order
    // Whose sizes still hold when the window changes its own.
    const TIdeSettings *m_pPendingSettings = nullptr;
};
