#pragma once

#include "ide/shell/IdeSettings.h"

#include <QDockWidget>
#include <QMainWindow>
#include <QPointer>
#include <QTimer>

// Restores and stores the positions of the main window and its dockable panels. A panel is either floating,
// or docked in a host. The hosts are the window's dock areas: "Panel_Left", "Panel_Right" and "Panel_Bottom".
class TDockLayout : public QObject {
public:
    explicit TDockLayout(QMainWindow &window);

    // Moves the window to its stored position. It also returns to this position after it has been maximised.
    void PlaceWindow(const TIdeSettings &settings);
    // Restores the panels. Call this when the window is shown for the first time. The settings must not be
    // deleted before the window is painted.
    void Restore(const TIdeSettings &settings);
    void Store(TIdeSettings &settings) const;

    // Shows the panel. If its host was empty, the host gets its default size. The keyboard focus stays where
    // it is, unless mayTakeFocus is true.
    void ShowDockedPanel(QDockWidget *panel, bool mayTakeFocus = false);

    static QString HostName(Qt::DockWidgetArea area);

    struct TPanelRect {
        QDockWidget *Panel;
        QRect Rect; // its position in the main window
        // True for a hidden panel that took up most of its host's height (at the bottom) or width (on the
        // sides).
        bool FilledHost = false;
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
    QList<QDockWidget *> PanelsIn(Qt::DockWidgetArea area) const; // only visible panels
    int HostSize(Qt::DockWidgetArea area) const;                  // the width, or the height of Panel_Bottom
    void SetDockPanelSize(Qt::DockWidgetArea area, int size = 0); // 0: a quarter of the window's size
    void SetSizes(Qt::DockWidgetArea area, const QList<TPanelRect> &panels, int size);
    void MakeRoomFor(QDockWidget *panel);
    void ShareRoomWith(QDockWidget *panel);
    void KeepRoomForOutput();
    // If keepsSize is true, the limits never exclude the panel's current size.
    void LimitFloatingSize(QDockWidget *panel, bool keepsSize = false) const;
    void SyncFloatingPosition(QDockWidget *panel);
    void KeepKeyboardFocus(); // call this before showing panels that must not take the focus
    void ActiveWindowChanged();

    QMainWindow &m_Window;
    // Calls WindowSettled() shortly after the window was last moved or resized. The delay is necessary
    // because the desktop reports the new size and the new state, such as "maximised", one after the other.
    QTimer m_SettleTimer;
    QTimer m_FocusGuardTimer;           // while it runs, panels must not take the keyboard focus
    QPointer<QWidget> m_pFocusedWindow; // the window that keeps the keyboard focus
    QRect m_NormalRect;                 // the window's position before it was maximised or minimised
    QSize m_SettledSize;
    // The panels, in the order of TIdeSettings::Panels.
    std::array<QDockWidget *, std::size(TIdeSettings::Panels)> m_Panels;
    // The settings that were passed to Restore(). Until the window is painted for the first time, they are
    // used to restore the sizes of the panels after each change of the window's size. Null after that.
    const TIdeSettings *m_pPendingSettings = nullptr;
};
