#include "ide/shell/DockLayout.h"

#include <QEvent>
#include <QGuiApplication>
#include <QLayout>
#include <QScreen>

#include <algorithm>
#include <numeric>
#include <utility>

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

static bool IsHost(const QString &name) {
    return std::any_of(std::begin(Hosts), std::end(Hosts),
                       [&](const auto &host) { return name == host.Name; });
}

// In the middle of a screen when its title can not be reached: the screen that it was on may be gone.
static QRect Reachable(QRect place) {
    const QRect title(place.topLeft(), QSize(place.width(), 1));
    for (const QScreen *screen : QGuiApplication::screens())
        if ((screen->availableGeometry() & title).width() >= std::min(100, place.width())) return place;
    place.moveCenter(QGuiApplication::primaryScreen()->availableGeometry().center());
    return place;
}

TDockLayout::TDockLayout(QMainWindow &window) : m_Window(window) {
    for (std::size_t i = 0; i < m_Panels.size(); ++i) {
        QDockWidget *panel = m_Panels[i] = window.findChild<QDockWidget *>(TIdeSettings::Panels[i].Name);
        panel->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea | Qt::BottomDockWidgetArea);
        connect(panel, &QDockWidget::topLevelChanged, this, [=, this] { LimitFloatingSize(panel); });
        // Dropped on a host: queued, for the signal comes before it is there.
        connect(
            panel, &QDockWidget::topLevelChanged, this,
            [=, this](bool floating) {
                if (!floating) MakeRoomFor(panel);
            },
            Qt::QueuedConnection);
    }
    window.installEventFilter(this);
    m_Settling.setSingleShot(true);
    m_Settling.setInterval(100);
    connect(&m_Settling, &QTimer::timeout, this, &TDockLayout::WindowSettled);
}

void TDockLayout::PlaceWindow(const TIdeSettings &settings) {
    QRect place(settings.m_iWindowLeft, settings.m_iWindowTop, settings.m_iWindowWidth,
                settings.m_iWindowHeight);
    if (place.isEmpty()) {
        place.setSize(m_Window.size());
        place.moveCenter(m_Window.screen()->availableGeometry().center());
    }
    m_NormalPlace = Reachable(place);
    m_Window.setGeometry(m_NormalPlace);
}

bool TDockLayout::IsWindowNormal() const {
    return !(m_Window.windowState() & (Qt::WindowMaximized | Qt::WindowMinimized | Qt::WindowFullScreen));
}

// In a window that has become smaller the panels keep their sizes, and the editor would get what is left.
void TDockLayout::WindowSettled() {
    if (IsWindowNormal()) m_NormalPlace = m_Window.geometry();
    const QSize before = std::exchange(m_SettledSize, m_Window.size()), now = m_SettledSize,
                editor = m_Window.centralWidget()->size();
    if (now.width() < before.width() && editor.width() < now.width() / 3)
        for (Qt::DockWidgetArea area : {Qt::LeftDockWidgetArea, Qt::RightDockWidgetArea})
            SetDockPanelSize(area, std::min(HostSize(area), now.width() / 4));
    if (now.height() < before.height() && editor.height() < now.height() / 3)
        SetDockPanelSize(Qt::BottomDockWidgetArea);
}

// A floating panel keeps between a quarter and a half of the window. A docked one is as large as its host,
// and the wide one with the program memory is free.
void TDockLayout::LimitFloatingSize(QDockWidget *panel) const {
    const bool limited = panel->isFloating() && panel->objectName() != "Panel_WIP";
    const QSize quarter(m_Window.width() / 4, m_Window.height() / 4);
    panel->setMinimumSize(limited ? quarter : QSize(0, 0));
    panel->setMaximumSize(limited ? 2 * quarter : QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX));
}

// A maximised window gets its size from the desktop, after it was shown and before it is painted.
// Floating panels stay above the window only when they come after it.
bool TDockLayout::eventFilter(QObject *window, QEvent *event) {
    if (event->type() == QEvent::Resize || event->type() == QEvent::Move) m_Settling.start();
    if (event->type() == QEvent::Resize && m_pUntilPainted) RestoreSizes(*m_pUntilPainted);
    if (event->type() == QEvent::Paint && m_pUntilPainted)
        QMetaObject::invokeMethod(
            this,
            [this, settings = std::exchange(m_pUntilPainted, nullptr)] { PlaceFloatingPanels(*settings); },
            Qt::QueuedConnection);
    return QObject::eventFilter(window, event);
}

void TDockLayout::PlaceFloatingPanels(const TIdeSettings &settings) {
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        QDockWidget *panel = m_Panels[index];
        if (!panel->isFloating()) continue;
        const PanelSetting &place = settings.m_PanelSettings[index];
        LimitFloatingSize(panel);
        panel->setVisible(place.Visible);
        panel->setGeometry(Reachable({place.Left, place.Top, place.Width, place.Height}));
    }
}

void TDockLayout::Restore(const TIdeSettings &settings) {
    RestorePanels(settings);
    RestoreSizes(settings);
    m_pUntilPainted = &settings;
}

void TDockLayout::RestorePanels(const TIdeSettings &settings) {
    std::array<std::size_t, std::size(TIdeSettings::Panels)> order;
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](auto a, auto b) {
        const PanelSetting &first = settings.m_PanelSettings[a], &second = settings.m_PanelSettings[b];
        return std::tie(first.Left, first.Top) < std::tie(second.Left, second.Top);
    });

    for (const auto &host : Hosts) {
        QDockWidget *before = nullptr;
        int lowest = 0;
        for (std::size_t index : order) {
            const PanelSetting &place = settings.m_PanelSettings[index];
            if (place.DockParent != host.Name) continue; // a floating panel has none

            // A panel that lay lower than all before it comes below them, any other beside its neighbour.
            bool below = place.Top > lowest || (lowest == 0 && host.Area != Qt::BottomDockWidgetArea);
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
        if (!place.Dock && !IsHost(place.DockParent)) panel->setFloating(true);
        panel->setVisible(place.Visible && !panel->isFloating());
    }
}

void TDockLayout::RestoreSizes(const TIdeSettings &settings) {
    SetDockPanelSize(Qt::LeftDockWidgetArea, settings.m_iPanelLeftWidth);
    SetDockPanelSize(Qt::RightDockWidgetArea, settings.m_iPanelRightWidth);
    SetDockPanelSize(Qt::BottomDockWidgetArea, settings.m_iPanelBottomHeight);

    // The shares of the panels beside or above each other.
    for (const auto &host : Hosts) {
        const bool bottom = host.Area == Qt::BottomDockWidgetArea;
        QList<QDockWidget *> panels;
        QList<int> shares;
        for (std::size_t index = 0; index < m_Panels.size(); ++index) {
            const PanelSetting &place = settings.m_PanelSettings[index];
            if (!place.Dock || !place.Visible || place.Width <= 0 || place.DockParent != host.Name) continue;
            panels << m_Panels[index];
            shares << (bottom ? place.Width : place.Height);
        }
        m_Window.resizeDocks(panels, shares, bottom ? Qt::Horizontal : Qt::Vertical);
    }
}

void TDockLayout::Store(TIdeSettings &settings) const {
    const QRect place = IsWindowNormal() ? m_Window.geometry() : m_NormalPlace;
    settings.m_bMaximum = m_Window.isMaximized();
    settings.m_iWindowTop = place.top();
    settings.m_iWindowLeft = place.left();
    settings.m_iWindowHeight = place.height();
    settings.m_iWindowWidth = place.width();
    if (!m_pUntilPainted) StorePanels(settings); // else they have not got their places yet
}

void TDockLayout::StorePanels(TIdeSettings &settings) const {
    // Another screen's places count from its own corner.
    const QSize screen = QGuiApplication::primaryScreen()->size();
    auto onScreen = [](int at, int size) { return (at % size + size) % size; };
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        QDockWidget *panel = m_Panels[index];
        const bool floating = panel->isFloating();
        QRect place = panel->geometry();
        if (floating) place.moveTo(onScreen(place.x(), screen.width()), onScreen(place.y(), screen.height()));
        settings.m_PanelSettings[index] = {
            !floating,          floating ? QString() : HostName(m_Window.dockWidgetArea(panel)),
            !panel->isHidden(), place.x(),
            place.y(),          place.width(),
            place.height()};
    }
    settings.m_iPanelLeftWidth = HostSize(Qt::LeftDockWidgetArea);
    settings.m_iPanelRightWidth = HostSize(Qt::RightDockWidgetArea);
    settings.m_iPanelBottomHeight = HostSize(Qt::BottomDockWidgetArea);
}

void TDockLayout::ShowDockedPanel(QDockWidget *panel) {
    const bool wasHidden = panel->isHidden();
    panel->show();
    panel->raise();
    if (wasHidden && !panel->isFloating()) MakeRoomFor(panel);
}

// Alone a panel gets its host's usual size. Beside others it may come up too small to be read: then all of
// them get the same room.
void TDockLayout::MakeRoomFor(QDockWidget *panel) {
    m_Window.layout()->activate();
    const Qt::DockWidgetArea area = m_Window.dockWidgetArea(panel);
    const QList<QDockWidget *> panels = PanelsIn(area);
    if (panels.size() <= 1) return SetDockPanelSize(area);

    const bool bottom = area == Qt::BottomDockWidgetArea;
    const auto size = [&](const QDockWidget *one) { return bottom ? one->width() : one->height(); };
    const int whole = std::accumulate(panels.begin(), panels.end(), 0,
                                      [&](int sum, const QDockWidget *one) { return sum + size(one); });
    const int share = whole / int(panels.size());
    if (size(panel) < share * 3 / 4)
        m_Window.resizeDocks(panels, QList<int>(panels.size(), share),
                             bottom ? Qt::Horizontal : Qt::Vertical);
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
    const int whole = bottom ? m_Window.height() : m_Window.width();
    if (size <= 0 || size >= whole) size = whole / 4;
    m_Window.resizeDocks({panels.first()}, {size}, bottom ? Qt::Vertical : Qt::Horizontal);
}
