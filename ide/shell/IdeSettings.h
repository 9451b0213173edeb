#pragma once

#include <QMap>
#include <QSize>
#include <QStringList>

#include <array>
#include <vector>

inline QString g_asEditorFontName = "Courier New";
inline int g_iEditorFontSize = 10;      // points
inline int g_iEditorTabStop = 8;        // columns
inline int g_iDebugTimerInterval = 500; // milliseconds between automatic steps

// Where a dockable panel stands.
struct PanelSetting {
    // Not floating. False with a host is a panel that was never shown: it stands there, in the host's usual
    // size.
    bool Dock = true;
    QString DockParent; // the host, "Panel_Left", "Panel_Right" or "Panel_Bottom"
    bool Visible = true;
    // Floating: on the screen. Docked: in the window; the places give the order within the host, the sizes
    // the shares. A width of 0 leaves the sizes to the host.
    int Left = 0, Top = 0, Width = 0, Height = 0;
};

// The user's settings, kept in "default.ini". A new object holds the values of a first
// start. The language and the editor's font stand in globals.
class TIdeSettings {
public:
    std::array<QString, 4> m_asRecentFiles; // the newest first
    int m_iRecentFileCount = 0;             // entries that were not empty when loaded
    std::array<QString, 10> m_asRecentProjects;
    int m_iRecentProjectCount = 0;

    bool m_bMaximum = true;
    int m_iWindowTop = 0, m_iWindowLeft = 0, m_iWindowHeight = 0, m_iWindowWidth = 0;
    int m_iPanelLeftWidth = 0, m_iPanelRightWidth = 0, m_iPanelBottomHeight = 0;
    int m_iLayoutWidth = 0, m_iLayoutHeight = 0; // the window's, when these and the panels' sizes were kept

    // The dockable panels and where they stand at the first start.
    static constexpr struct {
        const char *Name;
        bool Dock;
        const char *DockParent;
        bool Visible;
    } Panels[] = {{"Panel_PFM", true, "Panel_Left", true},
                  {"Panel_Registers", false, "Panel_Right", false},
                  {"Panel_OS", true, "Panel_Bottom", true},
                  {"Panel_CVAV", false, "Panel_Bottom", false},
                  {"Panel_WIP", true, "Panel_Bottom", true}};
    using TPanelSettings = std::array<PanelSetting, std::size(Panels)>; // in the order of Panels
    TPanelSettings m_PanelSettings = DefaultPanels();
    bool m_bLCDEditorVisible = true;
    static constexpr const char *ToolBars[] = {"ToolBar_File", "ToolBar_Edit", "ToolBar_Build",
                                               "ToolBar_Debug"};
    std::array<bool, std::size(ToolBars)> m_ToolBarVisible{true, true, true, true};

    bool m_bUseUserDefineEditorStyle = false;
    bool m_bRegistersShowBin = true, m_bRegistersShowHex = true, m_bRegistersShowValue = true;
    bool m_bEQUWatchShowBin = true, m_bEQUWatchShowHex = true, m_bEQUWatchShowValue = true;

    // The views whose column widths are kept.
    struct TColumnView {
        const char *View, *Section, *Key;
        int Width; // of a column at the first start
    };
    static const std::array<TColumnView, 11> ColumnViews;
    // In the order of ColumnViews. A view has as many as it has columns, which its owner says before loading.
    std::array<std::vector<int>, std::tuple_size_v<decltype(ColumnViews)>> m_ColumnWidths;

    bool m_bAutoOpenProject = false;
    QString m_asAutoOpenProjectName;
    bool m_bCodeCompletion = false;
    QStringList m_ExternalCompilers; // programs that the user has chosen

    // By menu item; an item that is not in here keeps its own. See Shortcut.h for the numbers.
    QMap<QString, quint16> m_Shortcuts;

    // What is missing or cannot be meant gives its default. The screen sizes floating panels.
    void Load(const QString &path, QSize screen);
    // Everything else in the file stays. False when it cannot be written.
    [[nodiscard]] bool Save(const QString &path);

private:
    static TPanelSettings DefaultPanels();
    template <class TAct> void ForEachKey(TAct &&act, QSize screen);
};
