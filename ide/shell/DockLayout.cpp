#include "ide/shell/DockLayout.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

static const struct {
    Qt::DockWidgetArea Area;
    const char *Name;
} Hosts[] = {{Qt::LeftDockWidgetArea, "Panel_Left"},
             {Qt::RightDockWidgetArea, "Panel_Right"},
             {Qt::BottomDockWidgetArea, "Panel_Bottom"}};

QString TDockLayout::HostName(Qt::DockWidgetArea area) {
    for (const auto &host : Hosts)
        if (host.Area == area) return host.Name;
    return {};
}

Qt::DockWidgetArea TDockLayout::HostArea(const QString &name) {
    for (const auto &host : Hosts)
        if (name == host.Name) return host.Area;
    return Qt::NoDockWidgetArea;
}

TDockLayout::TDockLayout(QMainWindow &window, const TPanels &panels) : m_Window(window), m_Panels(panels) {
    for (QDockWidget *panel : panels) {
        panel->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea | Qt::BottomDockWidgetArea);
        QObject::connect(panel, &QDockWidget::topLevelChanged, panel,
                         [=, this] { LimitFloatingSize(panel); });
    }
}

// A floating panel keeps between a quarter and a half of the window; a docked one is as large as its host.
void TDockLayout::LimitFloatingSize(QDockWidget *panel) const {
    QSize quarter = m_Window.size() / 4;
    panel->setMinimumSize(panel->isFloating() ? quarter : QSize());
    panel->setMaximumSize(panel->isFloating() ? 2 * quarter : QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX));
}

void TDockLayout::RestorePanels(const TIdeSettings &settings) {
    std::array<std::size_t, 5> order{0, 1, 2, 3, 4};
    std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) {
        const PanelSetting &first = settings.m_PanelSettings[a], &second = settings.m_PanelSettings[b];
        return std::tie(first.Left, first.Top) < std::tie(second.Left, second.Top);
    });

    for (const auto &host : Hosts) {
        QDockWidget *before = nullptr;
        int lowest = 0;
        for (std::size_t index : order) {
            const PanelSetting &place = settings.m_PanelSettings[index];
            // A panel that never had a place of its own waits at home.
            bool atHome = place.Dock || place.Width == 0;
            if (!atHome || place.DockParent != host.Name) continue;

            // A panel that lay lower than all before it comes below them, any other beside its neighbour.
            bool below = host.Area != Qt::BottomDockWidgetArea || place.Top > lowest;
            if (before)
                m_Window.splitDockWidget(before, m_Panels[index], below ? Qt::Vertical : Qt::Horizontal);
            else
                m_Window.addDockWidget(host.Area, m_Panels[index]);
            before = m_Panels[index];
            lowest = std::max(lowest, place.Top);
        }
    }
    for (std::size_t index : order) {
        const PanelSetting &place = settings.m_PanelSettings[index];
        QDockWidget *panel = m_Panels[index];
        if (!place.Dock && place.Width > 0) {
            panel->setFloating(true);
            panel->setGeometry(place.Left, place.Top, place.Width, place.Height);
        }
        panel->setVisible(place.Visible);
    }
}

void TDockLayout::RestoreSizes(const TIdeSettings &settings) {
    SetDockPanelSize(Qt::LeftDockWidgetArea, settings.m_iPanelLeftWidth);
    SetDockPanelSize(Qt::RightDockWidgetArea, settings.m_iPanelRightWidth);
    SetDockPanelSize(Qt::BottomDockWidgetArea, settings.m_iPanelBottomHeight);

    // The shares of the panels beside each other.
    QList<QDockWidget *> panels;
    QList<int> widths;
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        const PanelSetting &place = settings.m_PanelSettings[index];
        if (place.Dock && place.Visible && place.Width > 0 && place.DockParent == "Panel_Bottom") {
            panels << m_Panels[index];
            widths << place.Width;
        }
    }
    m_Window.resizeDocks(panels, widths, Qt::Horizontal);
}

void TDockLayout::StorePanels(TIdeSettings &settings) const {
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        QDockWidget *panel = m_Panels[index];
        bool floating = panel->isFloating();
        settings.m_PanelSettings[index] = {
            !floating,          floating ? QString() : HostName(m_Window.dockWidgetArea(panel)),
            !panel->isHidden(), panel->x(),
            panel->y(),         panel->width(),
            panel->height()};
    }
    settings.m_iPanelLeftWidth = HostSize(Qt::LeftDockWidgetArea);
    settings.m_iPanelRightWidth = HostSize(Qt::RightDockWidgetArea);
    settings.m_iPanelBottomHeight = HostSize(Qt::BottomDockWidgetArea);
}

void TDockLayout::ShowDockedPanel(QDockWidget *panel) {
    if (!panel->isHidden()) return panel->raise();
    Qt::DockWidgetArea area = m_Window.dockWidgetArea(panel);
    bool wasEmpty = PanelsIn(area).isEmpty();
    panel->show();
    panel->raise();
    if (wasEmpty && !panel->isFloating()) SetDockPanelSize(area);
}

QList<QDockWidget *> TDockLayout::PanelsIn(Qt::DockWidgetArea area) const {
    QList<QDockWidget *> found;
    for (QDockWidget *panel : m_Panels)
        if (!panel->isFloating() && !panel->isHidden() && m_Window.dockWidgetArea(panel) == area)
            found << panel;
    return found;
}

int TDockLayout::HostSize(Qt::DockWidgetArea area) const {
    QRect host;
    for (QDockWidget *panel : PanelsIn(area))
        host |= panel->geometry();
    return area == Qt::BottomDockWidgetArea ? host.height() : host.width();
}

void TDockLayout::SetDockPanelSize(Qt::DockWidgetArea area, int size) {
    QList<QDockWidget *> panels = PanelsIn(area);
    if (panels.isEmpty()) return;
    bool bottom = area == Qt::BottomDockWidgetArea;
    if (size <= 0) size = (bottom ? m_Window.height() : m_Window.width()) / 4;
    m_Window.resizeDocks({panels.first()}, {size}, bottom ? Qt::Vertical : Qt::Horizontal);
}
