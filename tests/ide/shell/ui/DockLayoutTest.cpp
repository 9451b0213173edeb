#include "ide/shell/ui/DockLayout.h"

#include "tests/Printers.h"
#include "tests/Windows.h"

#include <QLabel>
#include <QTest>

namespace {

// A main window with the IDE's panels, which are empty.
class TPanelWindow : public QMainWindow {
public:
    TPanelWindow(const TIdeSettings &settings, QSize size) {
        setDockOptions(QMainWindow::AllowNestedDocks);
        setCorner(Qt::BottomLeftCorner, Qt::LeftDockWidgetArea);
        setCorner(Qt::BottomRightCorner, Qt::RightDockWidgetArea);
        setCentralWidget(new QLabel("editor"));
        for (const auto &row : settings.Panels) {
            auto *panel = new QDockWidget(row.Name, this);
            panel->setObjectName(row.Name);
            panel->setWidget(new QWidget);
            addDockWidget(Qt::LeftDockWidgetArea, panel);
        }
        m_Layout = std::make_unique<TDockLayout>(*this);
        resize(size);
        m_Layout->Restore(settings);
        show();
        for (int i = 0; i < 3; ++i)
            QCoreApplication::processEvents();
    }
    QDockWidget *Panel(const QString &name) const { return findChild<QDockWidget *>("Panel_" + name); }
    QRect Editor() const { return centralWidget()->geometry(); }
    // Returns the positions and sizes of all visible panels as text.
    QString PanelRects() const {
        QString text;
        for (const auto &row : TIdeSettings::Panels)
            if (const auto *panel = findChild<QDockWidget *>(row.Name); !panel->isHidden())
                text += QString("%1 %2,%3 %4x%5\n")
                            .arg(row.Name)
                            .arg(panel->x())
                            .arg(panel->y())
                            .arg(panel->width())
                            .arg(panel->height());
        return text;
    }
    std::unique_ptr<TDockLayout> m_Layout;
};

const struct {
    const char *Name;
    void (*Arrange)(TPanelWindow &);
} Layouts[] = {
    {"as at the first start", [](TPanelWindow &) {}},
    {"a third panel, shown and hidden",
     [](TPanelWindow &w) {
         w.m_Layout->ShowDockedPanel(w.Panel("CVAV"));
         QCoreApplication::processEvents();
         w.Panel("OS")->hide();
     }},
    {"three panels side by side", [](TPanelWindow &w) { w.m_Layout->ShowDockedPanel(w.Panel("CVAV")); }},
    {"two rows",
     [](TPanelWindow &w) {
         w.m_Layout->ShowDockedPanel(w.Panel("CVAV"));
         w.splitDockWidget(w.Panel("OS"), w.Panel("WIP"), Qt::Vertical);
         w.splitDockWidget(w.Panel("OS"), w.Panel("CVAV"), Qt::Horizontal);
     }},
    {"columns on the right, one of them in rows",
     [](TPanelWindow &w) {
         w.m_Layout->ShowDockedPanel(w.Panel("Registers"));
         w.splitDockWidget(w.Panel("Registers"), w.Panel("PFM"), Qt::Horizontal);
         w.splitDockWidget(w.Panel("PFM"), w.Panel("OS"), Qt::Vertical);
     }},
};

} // namespace

TEST_F(Windows, PanelsAreRestoredAfterARestart) {
    for (const auto &[name, arrange] : Layouts) {
        SCOPED_TRACE(name);
        TIdeSettings settings;
        QString left;
        {
            TPanelWindow window(settings, {1900, 1000});
            arrange(window);
            QCoreApplication::processEvents();
            left = window.PanelRects();
            window.m_Layout->Store(settings);
        }
        for (int start = 0; start < 3; ++start) {
            TPanelWindow window(settings, {1900, 1000});
            EXPECT_EQ(window.PanelRects(), left);
            window.m_Layout->Store(settings);
        }
        const TPanelWindow smaller(settings, {950, 500});
        EXPECT_NEAR(smaller.Editor().height(),
                    500 - (1000 - TPanelWindow(settings, {1900, 1000}).Editor().height()) / 2, 10);
    }
}

// A laptop may be connected to a large monitor at work, but not at home.
TEST_F(Windows, PanelsKeepTheirSizesIfTheScreenChangesEveryDay) {
    for (const auto &[name, arrange] : Layouts) {
        SCOPED_TRACE(name);
        TIdeSettings settings;
        TPanelWindow first(settings, {1920, 1061});
        arrange(first);
        QCoreApplication::processEvents();
        first.m_Layout->Store(settings);
        for (int day = 0; day < 10; ++day)
            for (const QSize size : {QSize(1366, 749), QSize(1920, 1061)})
                TPanelWindow(settings, size).m_Layout->Store(settings);
        const QRect editor = TPanelWindow(settings, {1920, 1061}).Editor();
        EXPECT_NEAR(editor.width(), first.Editor().width(), 5);
        EXPECT_NEAR(editor.height(), first.Editor().height(), 5);
    }
}

TEST_F(Windows, OutputPanelStaysWideOnASmallScreen) {
    for (const auto &order : {QStringList{"Registers", "CVAV"}, QStringList{"CVAV", "Registers"}}) {
        TPanelWindow window(TIdeSettings(), {1366, 768});
        for (const QString &name : order) {
            window.m_Layout->ShowDockedPanel(window.Panel(name));
            QCoreApplication::processEvents();
        }
        EXPECT_NEAR(window.Panel("OS")->width(), window.Editor().width() / 2, 10) << order[0].toStdString();
    }
}

TEST_F(Windows, PanelsStoredWithoutASizeGetADefaultSize) {
    TIdeSettings settings;
    TPanelWindow(settings, {1900, 1000}).m_Layout->Store(settings);
    for (PanelSetting &panel : settings.m_PanelSettings)
        panel.Height = 0;
    TPanelWindow window(settings, {1900, 1000});
    EXPECT_GT(window.Panel("OS")->height(), 100);
}

TEST_F(Windows, PanelsStoredWithoutPositionsAreShownSideBySide) {
    TIdeSettings settings;
    // If the settings file contains no positions, all panels have the same default position and size.
    for (PanelSetting &panel : settings.m_PanelSettings)
        panel.Width = panel.Height = 480;
    TPanelWindow window(settings, {1900, 1000});
    EXPECT_LT(window.Panel("OS")->x(), window.Panel("WIP")->x());
    EXPECT_EQ(window.Panel("OS")->y(), window.Panel("WIP")->y());
}

TEST_F(Windows, HiddenPanelIsShownWhereItWas) {
    for (const QString name : {"PFM", "Registers", "OS", "WIP"}) {
        SCOPED_TRACE(name.toStdString());
        TIdeSettings settings;
        {
            TPanelWindow window(settings, {1900, 1000});
            window.m_Layout->ShowDockedPanel(window.Panel("Registers"));
            window.splitDockWidget(window.Panel("PFM"), window.Panel("Registers"), Qt::Vertical);
            QCoreApplication::processEvents();
            window.m_Layout->Store(settings);
            window.Panel(name)->hide();
            QCoreApplication::processEvents();
            window.m_Layout->Store(settings);
        }
        TPanelWindow window(settings, {1900, 1000});
        window.m_Layout->ShowDockedPanel(window.Panel(name));
        QCoreApplication::processEvents();
        EXPECT_LT(window.Panel("OS")->x(), window.Panel("WIP")->x());
        EXPECT_EQ(window.Panel("OS")->y(), window.Panel("WIP")->y());
        EXPECT_LT(window.Panel("PFM")->y(), window.Panel("Registers")->y());
        EXPECT_EQ(window.Panel("PFM")->x(), window.Panel("Registers")->x());
    }
}

TEST_F(Windows, PanelHiddenForSeveralStartsReturnsToItsRow) {
    TIdeSettings settings;
    TPanelWindow(settings, {1900, 1000}).m_Layout->Store(settings);
    // If a panel is not shown between two starts, the settings contain its initial position. In the IDE's
    // main window, this position is far above the bottom host.
    settings.m_PanelSettings.back() = {true, "Panel_Bottom", false, 599, 354, 318, 240};
    TPanelWindow window(settings, {1900, 1000});
    window.m_Layout->Store(settings);
    EXPECT_EQ(settings.m_PanelSettings.back().Height, 240) << "the next start needs the size";
    window.m_Layout->ShowDockedPanel(window.Panel("WIP"));
    QCoreApplication::processEvents();
    EXPECT_LT(window.Panel("OS")->x(), window.Panel("WIP")->x());
    EXPECT_EQ(window.Panel("OS")->y(), window.Panel("WIP")->y());
}

TEST_F(Windows, FloatingPanelKeepsItsVisiblePosition) {
    TPanelWindow window(TIdeSettings(), {1200, 800});
    QDockWidget &panel = *window.Panel("WIP");
    panel.setFloating(true);
    const QPoint position = panel.pos();
    panel.move(0, 0); // the wrong position that some window managers report at first
    QCoreApplication::processEvents();
    EXPECT_EQ(panel.pos(), position);
}

TEST_F(Windows, SizeLimitsOfFloatingPanelsFollowTheWindow) {
    TPanelWindow window(TIdeSettings(), {1200, 800});
    QDockWidget &panel = *window.Panel("OS");
    panel.setFloating(true);
    panel.resize(600, 400);
    const struct {
        QSize Window, Minimum, Maximum;
    } cases[] = {{{1600, 1000}, {400, 250}, {800, 500}}, {{800, 600}, {200, 150}, {600, 400}}};
    for (const auto &[size, minimum, maximum] : cases) {
        window.resize(size);
        EXPECT_TRUE(QTest::qWaitFor([&] { return panel.minimumSize() == minimum; }));
        EXPECT_EQ(panel.maximumSize(), maximum);
        EXPECT_EQ(panel.size(), QSize(600, 400));
    }
}

TEST_F(Windows, FloatingPanelOnlyTakesFocusIfAllowed) {
    TPanelWindow window(TIdeSettings(), {1200, 800});
    QDockWidget &panel = *window.Panel("OS");
    panel.setFloating(true);
    for (const bool mayTakeFocus : {false, true}) {
        panel.hide();
        window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        window.m_Layout->ShowDockedPanel(&panel, mayTakeFocus);
        // Imitates a window manager that activates each panel, or a command that gives it the focus.
        panel.activateWindow();
        QTest::qWait(100); // long enough for the main window to take the focus back
        EXPECT_TRUE(QTest::qWaitFor([&] { return panel.isActiveWindow() == mayTakeFocus; }, 60000))
            << mayTakeFocus;
    }
}
