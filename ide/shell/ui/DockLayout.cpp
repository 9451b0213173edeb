#include "ide/shell/ui/DockLayout.h"

#include "platform/controls/Form.h"

#include <QApplication>
#include <QEvent>
#include <QLayout>
#include <QScreen>
#include <QStyle>
#include <QWindow>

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

static QRect GeometryOf(const PanelSetting &panel) {
    return {panel.Left, panel.Top, panel.Width, panel.Height};
}

// Returns how a host usually arranges its panels: in a row at the bottom, and in a column on the sides.
static Qt::Orientation DirectionOf(Qt::DockWidgetArea area) {
    return area == Qt::BottomDockWidgetArea ? Qt::Horizontal : Qt::Vertical;
}

static bool IsHost(const QString &name) {
    return std::any_of(std::begin(Hosts), std::end(Hosts),
                       [&](const auto &host) { return name == host.Name; });
}

// Returns a rectangle of this size in the middle of the screen. The rectangle is smaller if this size does
// not fit on the screen.
static QRect CentredRect(QSize size) {
    const QRect room = QGuiApplication::primaryScreen()->availableGeometry();
    const int title = QApplication::style()->pixelMetric(QStyle::PM_TitleBarHeight);
    QRect rect(QPoint(), size.boundedTo(room.size() - 2 * QSize(title, title)));
    rect.moveCenter(room.center());
    return rect;
}

// Returns the rectangle for a window that was stored at "rect". The user could not move or resize the window
// if its title bar were outside all screens, or if it were higher than the screens. In this case, the window
// is moved to the middle of the screen.
static QRect ReachableRect(const QRect &rect) {
    if (rect.height() > QGuiApplication::primaryScreen()->availableVirtualSize().height())
        return CentredRect(rect.size());
    const QRect title(rect.topLeft(), QSize(rect.width(), 1));
    for (const QScreen *screen : QGuiApplication::screens())
        if ((screen->availableGeometry() & title).width() >= std::min(100, rect.width())) return rect;
    return CentredRect(rect.size());
}

TDockLayout::TDockLayout(QMainWindow &window) : m_Window(window) {
    for (std::size_t i = 0; i < m_Panels.size(); ++i) {
        QDockWidget *panel = m_Panels[i] = window.findChild<QDockWidget *>(TIdeSettings::Panels[i].Name);
        panel->setAttribute(Qt::WA_ShowWithoutActivating); // the user may be typing in another window
        panel->setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea | Qt::BottomDockWidgetArea);
        connect(panel, &QDockWidget::topLevelChanged, this, [=, this] { LimitFloatingSize(panel); });
        // The call is queued, because Qt emits the signal before it has added the dropped panel to its host.
        connect(
            panel, &QDockWidget::topLevelChanged, this,
            [=, this](bool floating) {
                if (!floating) MakeRoomFor(panel);
            },
            Qt::QueuedConnection);
        connect(panel, &QDockWidget::visibilityChanged, this, [=, this] { SyncFloatingPosition(panel); });
    }
    window.installEventFilter(this);
    m_SettleTimer.setSingleShot(true);
    m_SettleTimer.setInterval(100);
    connect(&m_SettleTimer, &QTimer::timeout, this, &TDockLayout::WindowSettled);
    m_FocusGuardTimer.setSingleShot(true);
    m_FocusGuardTimer.setInterval(500);
    connect(qApp, &QGuiApplication::focusWindowChanged, this, &TDockLayout::ActiveWindowChanged);
}

void TDockLayout::PlaceWindow(const TIdeSettings &settings) {
    const QRect stored(settings.m_iWindowLeft, settings.m_iWindowTop, settings.m_iWindowWidth,
                       settings.m_iWindowHeight);
    m_NormalRect = stored.isEmpty() ? CentredRect(m_Window.size()) : ReachableRect(stored);
    m_Window.setGeometry(m_NormalRect);
}

bool TDockLayout::IsWindowNormal() const {
    return !(m_Window.windowState() & (Qt::WindowMaximized | Qt::WindowMinimized | Qt::WindowFullScreen));
}

// If the window becomes smaller, Qt only shrinks the editor. If this leaves less than a third of the window
// for the editor, this function shrinks the panels, too.
void TDockLayout::WindowSettled() {
    if (IsWindowNormal()) m_NormalRect = m_Window.geometry();
    const QSize before = m_SettledSize;
    const QSize now = m_Window.size();
    const QSize editor = m_Window.centralWidget()->size();
    m_SettledSize = now;
    if (now.width() < before.width() && editor.width() < now.width() / 3)
        for (Qt::DockWidgetArea area : {Qt::LeftDockWidgetArea, Qt::RightDockWidgetArea})
            SetDockPanelSize(area, std::min(HostSize(area), now.width() / 4));
    if (now.height() < before.height() && editor.height() < now.height() / 3)
        SetDockPanelSize(Qt::BottomDockWidgetArea);
    // The limits for floating panels depend on the size of the window. The panels still keep their current
    // sizes, because the window may only be small for a moment.
    for (QDockWidget *panel : m_Panels)
        if (panel->isFloating()) LimitFloatingSize(panel, true);
}

// Sets the smallest and the largest size of a panel. A floating panel is at least a quarter and at most half
// as wide and high as the main window. There are no limits for docked panels, nor for Panel_WIP, which shows
// the wide listing of the program memory.
void TDockLayout::LimitFloatingSize(QDockWidget *panel, bool keepsSize) const {
    const bool isLimited = panel->isFloating() && panel->objectName() != "Panel_WIP";
    const QSize quarter(m_Window.width() / 4, m_Window.height() / 4);
    QSize minimum(0, 0), maximum(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    if (isLimited) {
        minimum = quarter;
        maximum = 2 * quarter;
    }
    panel->setMinimumSize(keepsSize ? minimum.boundedTo(panel->size()) : minimum);
    panel->setMaximumSize(keepsSize ? maximum.expandedTo(panel->size()) : maximum);
}

// When a panel starts to float, the window manager may put it into a frame that has no position yet. Qt then
// stores a wrong position for the panel: the user cannot drag it, and it would appear at the wrong position
// after the next start. Moving the panel by a pixel and back makes Qt read the correct position.
void TDockLayout::SyncFloatingPosition(QDockWidget *panel) {
    // A panel has no frame while the user is dragging it, so there is nothing to correct.
    const bool isDragged = panel->windowFlags() & Qt::X11BypassWindowManagerHint;
    if (panel->isHidden() || !panel->isFloating() || isDragged) return;
    const auto move = [panel, position = panel->pos()] {
        if (!panel->isFloating()) return;
        panel->move(position + QPoint(1, 1));
        panel->move(position);
    };
    QMetaObject::invokeMethod(panel, move, Qt::QueuedConnection);
}

// The desktop resizes a maximised window after it has been shown, but before it is painted. Until the window
// is painted, this function therefore restores the sizes of the panels after each change of the window's
// size. Floating panels are only shown after the painting, because the window could cover them otherwise.
bool TDockLayout::eventFilter(QObject *window, QEvent *event) {
    if (event->type() == QEvent::Resize || event->type() == QEvent::Move) m_SettleTimer.start();
    if (event->type() == QEvent::Resize && m_pPendingSettings) RestoreSizes(*m_pPendingSettings);
    if (event->type() == QEvent::Paint && m_pPendingSettings)
        QMetaObject::invokeMethod(
            this,
            [this, settings = std::exchange(m_pPendingSettings, nullptr)] { PlaceFloatingPanels(*settings); },
            Qt::QueuedConnection);
    return QObject::eventFilter(window, event);
}

void TDockLayout::PlaceFloatingPanels(const TIdeSettings &settings) {
    KeepKeyboardFocus();
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        QDockWidget *panel = m_Panels[index];
        if (!panel->isFloating()) continue;
        const PanelSetting &setting = settings.m_PanelSettings[index];
        LimitFloatingSize(panel);
        panel->setGeometry(ReachableRect(GeometryOf(setting)));
        panel->setVisible(setting.Visible);
    }
}

void TDockLayout::Restore(const TIdeSettings &settings) {
    RestorePanels(settings);
    RestoreSizes(settings);
    m_pPendingSettings = &settings;
}

// Splits the panels into columns (direction Qt::Horizontal) or rows (Qt::Vertical), wherever a straight line
// between them touches no panel. Also separates panels with the same rectangle: if the positions of the
// panels are missing from the settings file, all panels have the same default rectangle.
static QList<QList<TDockLayout::TPanelRect>> SplitPanels(QList<TDockLayout::TPanelRect> panels,
                                                         Qt::Orientation direction) {
    const auto extent = [=](const TDockLayout::TPanelRect &panel) {
        const QRect &rect = panel.Rect;
        return direction == Qt::Horizontal ? std::pair(rect.x(), rect.width())
                                           : std::pair(rect.y(), rect.height());
    };
    std::stable_sort(panels.begin(), panels.end(),
                     [&](const auto &a, const auto &b) { return extent(a) < extent(b); });
    QList<QList<TDockLayout::TPanelRect>> parts;
    int end = INT_MIN;
    for (const TDockLayout::TPanelRect &panel : panels) {
        const auto [begin, size] = extent(panel);
        if (begin >= end || panel.Rect == parts.last().last().Rect) parts.emplaceBack();
        parts.last() << panel;
        end = std::max(end, begin + size);
    }
    return parts;
}

// Arranges docked panels in the rows and columns that their rectangles form. The area of the first panel is
// split to make room for the other panels.
void TDockLayout::Arrange(const QList<TPanelRect> &panels, Qt::Orientation direction) {
    const Qt::Orientation across = direction == Qt::Horizontal ? Qt::Vertical : Qt::Horizontal;
    // If only one of these panels is visible, it has taken the space of the others. If one of the others
    // filled its host (see HasFilledHost()), arrange all of them in the usual direction.
    const auto isVisible = [](const TPanelRect &panel) { return !panel.Rect.isEmpty(); };
    const bool isShared =
        std::ranges::count_if(panels, isVisible) == 1 && std::ranges::any_of(panels, &TPanelRect::FilledHost);
    if (isShared && direction != DirectionOf(m_Window.dockWidgetArea(panels.first().Panel)))
        return Arrange(panels, across);
    QList<QList<TPanelRect>> parts = SplitPanels(panels, direction);
    if (parts.size() == 1) {
        if (!isShared && SplitPanels(panels, across).size() > 1) return Arrange(panels, across);
        // A panel was hidden, and another panel has taken its space. Arrange all of these panels one after
        // the other.
        for (const TPanelRect &panel : parts.takeFirst())
            parts << QList{panel};
    }
    QDockWidget *before = panels.first().Panel;
    for (const QList<TPanelRect> &part : parts) {
        QDockWidget *panel = part.first().Panel;
        if (panel != before) m_Window.splitDockWidget(before, panel, direction);
        before = panel;
    }
    for (const QList<TPanelRect> &part : parts)
        if (part.size() > 1) Arrange(part, across);
}

// Returns the rectangle that Arrange() uses for a panel. A hidden panel needs no space. A panel that has
// never been shown comes last.
static QRect RectToArrange(const PanelSetting &panel) {
    if (panel.Visible) return GeometryOf(panel);
    if (panel.Dock) return {panel.Left, panel.Top, 0, 0};
    return {QWIDGETSIZE_MAX, QWIDGETSIZE_MAX, 0, 0};
}

// Returns true if the panel is hidden, and took up most of its host's height (at the bottom) or width (on the
// sides). Otherwise, another panel was probably above or below it (at the bottom) or next to it (on the
// sides).
static bool HasFilledHost(const PanelSetting &panel, const TIdeSettings &settings) {
    if (panel.Visible || !panel.Dock) return false;
    if (panel.DockParent == "Panel_Bottom") return panel.Height > settings.m_iPanelBottomHeight * 3 / 5;
    const bool isLeft = panel.DockParent == "Panel_Left";
    return panel.Width > (isLeft ? settings.m_iPanelLeftWidth : settings.m_iPanelRightWidth) * 3 / 5;
}

void TDockLayout::RestorePanels(const TIdeSettings &settings) {
    for (const auto &host : Hosts) {
        QList<TPanelRect> panels;
        for (std::size_t index = 0; index < m_Panels.size(); ++index) {
            const PanelSetting &setting = settings.m_PanelSettings[index];
            if (setting.DockParent != host.Name) continue; // the panel is in another host, or floating
            panels << TPanelRect{m_Panels[index], RectToArrange(setting), HasFilledHost(setting, settings)};
            m_Window.addDockWidget(host.Area, m_Panels[index]);
        }
        if (!panels.isEmpty()) Arrange(panels, DirectionOf(host.Area));
    }
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        const PanelSetting &setting = settings.m_PanelSettings[index];
        QDockWidget *panel = m_Panels[index];
        if (!setting.Dock && !IsHost(setting.DockParent)) panel->setFloating(true);
        panel->setVisible(setting.Visible && !panel->isFloating());
        // Without this line, a hidden panel would have its initial size. Store() would store it, and
        // HasFilledHost() would return a wrong result after the next start.
        if (setting.Dock && !setting.Visible) panel->resize(setting.Width, setting.Height);
    }
}

void TDockLayout::RestoreSizes(const TIdeSettings &settings) {
    const int sizes[] = {settings.m_iPanelLeftWidth, settings.m_iPanelRightWidth,
                         settings.m_iPanelBottomHeight};
    for (std::size_t i = 0; i < std::size(Hosts); ++i) {
        const bool bottom = Hosts[i].Area == Qt::BottomDockWidgetArea;
        const int before = bottom ? settings.m_iLayoutHeight : settings.m_iLayoutWidth;
        const int now = bottom ? m_Window.height() : m_Window.width();
        QList<TPanelRect> panels;
        for (std::size_t index = 0; index < m_Panels.size(); ++index) {
            const PanelSetting &setting = settings.m_PanelSettings[index];
            if (!setting.Visible || setting.DockParent != Hosts[i].Name) continue;
            const QRect rect = GeometryOf(setting);
            panels << TPanelRect{m_Panels[index], rect.isEmpty() ? m_Panels[index]->geometry() : rect};
        }
        SetSizes(Hosts[i].Area, panels, before > 0 ? qRound(1.0 * sizes[i] * now / before) : sizes[i]);
    }
}

void TDockLayout::Store(TIdeSettings &settings) const {
    const QRect rect = IsWindowNormal() ? m_Window.geometry() : m_NormalRect;
    settings.m_bMaximum = m_Window.isMaximized();
    settings.m_iWindowTop = rect.top();
    settings.m_iWindowLeft = rect.left();
    settings.m_iWindowHeight = rect.height();
    settings.m_iWindowWidth = rect.width();
    if (!m_pPendingSettings) StorePanels(settings); // otherwise, the panels have not been restored yet
}

void TDockLayout::StorePanels(TIdeSettings &settings) const {
    // A floating panel on another screen is stored as if it were at the same position on the primary screen.
    const QSize screen = QGuiApplication::primaryScreen()->size();
    auto onScreen = [](int at, int size) { return (at % size + size) % size; };
    for (std::size_t index = 0; index < m_Panels.size(); ++index) {
        QDockWidget *panel = m_Panels[index];
        const bool floating = panel->isFloating();
        QRect rect = panel->geometry();
        if (floating) rect.moveTo(onScreen(rect.x(), screen.width()), onScreen(rect.y(), screen.height()));
        PanelSetting &setting = settings.m_PanelSettings[index];
        const bool wasShown = setting.Dock || !panel->isHidden();
        setting = {!floating && wasShown,
                   floating ? QString() : HostName(m_Window.dockWidgetArea(panel)),
                   !panel->isHidden(),
                   rect.x(),
                   rect.y(),
                   rect.width(),
                   rect.height()};
    }
    settings.m_iLayoutWidth = m_Window.width();
    settings.m_iLayoutHeight = m_Window.height();
    settings.m_iPanelLeftWidth = HostSize(Qt::LeftDockWidgetArea);
    settings.m_iPanelRightWidth = HostSize(Qt::RightDockWidgetArea);
    settings.m_iPanelBottomHeight = HostSize(Qt::BottomDockWidgetArea);
}

// Some window managers give the keyboard focus to every window that is shown or raised. For half a second
// after this call, ActiveWindowChanged() takes the focus back if a panel gets it without a mouse click.
void TDockLayout::KeepKeyboardFocus() {
    m_pFocusedWindow = OwnerOf(nullptr);
    m_FocusGuardTimer.start();
}

void TDockLayout::ActiveWindowChanged() {
    if (!m_FocusGuardTimer.isActive() || !qobject_cast<QDockWidget *>(QApplication::activeWindow())) return;
    constexpr int clickDelayMs = 30; // a mouse click that activates a panel arrives after the change of focus
    QTimer::singleShot(clickDelayMs, this, [this] {
        if (m_pFocusedWindow && QGuiApplication::mouseButtons() == Qt::NoButton)
            m_pFocusedWindow->activateWindow();
    });
}

void TDockLayout::ShowDockedPanel(QDockWidget *panel, bool mayTakeFocus) {
    if (panel->isFloating()) {
        if (mayTakeFocus)
            m_FocusGuardTimer.stop();
        else
            KeepKeyboardFocus();
    }
    const bool wasHidden = panel->isHidden();
    panel->show();
    panel->raise();
    if (wasHidden && !panel->isFloating()) MakeRoomFor(panel);
}

void TDockLayout::MakeRoomFor(QDockWidget *panel) {
    ShareRoomWith(panel);
    KeepRoomForOutput();
}

// Makes enough space for a panel that has just been shown. If it is the only panel in its host, the host gets
// its default size. If the other panels in the host are much larger, all panels get the same size.
void TDockLayout::ShareRoomWith(QDockWidget *panel) {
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

// Makes the output panel wide enough for error messages, but at most half as wide as its row. The other
// panels in the row share the rest.
void TDockLayout::KeepRoomForOutput() {
    m_Window.layout()->activate();
    auto *output = m_Window.findChild<QDockWidget *>("Panel_OS");
    QList<QDockWidget *> row = PanelsIn(Qt::BottomDockWidgetArea);
    if (!row.contains(output)) return;
    row.removeIf([&](const QDockWidget *panel) { return panel->y() != output->y(); });
    const int whole = std::accumulate(row.begin(), row.end(), 0,
                                      [](int sum, const QDockWidget *panel) { return sum + panel->width(); });
    const int room = std::min(m_Window.fontMetrics().horizontalAdvance(QString(45, 'n')), whole / 2);
    if (row.size() < 2 || output->width() >= room) return;
    QList<int> widths;
    for (const QDockWidget *panel : row)
        widths << (panel == output ? room : (whole - room) / int(row.size() - 1));
    m_Window.resizeDocks(row, widths, Qt::Horizontal);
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
    QList<TPanelRect> panels;
    for (QDockWidget *panel : PanelsIn(area))
        panels << TPanelRect{panel, panel->geometry()};
    SetSizes(area, panels, size);
}

// Sets the width of a host, or the height of Panel_Bottom. Each panel keeps its share of the host, both in
// rows and in columns. The sizes are rounded, because panels would otherwise shrink a little each time the
// user changes to another screen.
void TDockLayout::SetSizes(Qt::DockWidgetArea area, const QList<TPanelRect> &panels, int size) {
    const bool bottom = area == Qt::BottomDockWidgetArea;
    const int whole = bottom ? m_Window.height() : m_Window.width();
    if (size <= 0 || size >= whole) size = whole / 4;
    QRect host;
    for (const TPanelRect &panel : panels)
        host |= panel.Rect;
    QList<QDockWidget *> docks;
    QList<int> widths, heights;
    for (const auto &[panel, rect, filledHost] : panels) {
        docks << panel;
        widths << (bottom ? rect.width() : qRound(1.0 * rect.width() * size / host.width()));
        heights << (bottom ? qRound(1.0 * rect.height() * size / host.height()) : rect.height());
    }
    m_Window.resizeDocks(docks, widths, Qt::Horizontal);
    m_Window.resizeDocks(docks, heights, Qt::Vertical);
}
