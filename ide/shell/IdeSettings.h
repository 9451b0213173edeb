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

// The position of a dockable panel. The panel is either floating, or docked in a host, which is a side of the
// main window.
struct PanelSetting {
    // True if the panel is docked. Until a panel is shown for the first time, Dock is false, and DockParent
    // is the host in which the panel will be docked.
    bool Dock = true;
    QString DockParent; // "Panel_Left", "Panel_Right" or "Panel_Bottom"; "" if the panel is floating
    bool Visible = true;
    // The rectangle of a floating panel on the screen, or of a docked panel in the main window. Panels in the
    // same host are arranged by their positions, and share the space of the host in proportion to their
    // sizes. If the width or the height is 0, the panel gets a default size.
    int Left = 0, Top = 0, Width = 0, Height = 0;
};

// The user's settings, which are stored in "default.ini". A new object contains the default values. The
// language, the editor's font and tab stop, and the interval of automatic steps are in global variables.
class TIdeSettings {
public:
    std::array<QString, 4> m_asRecentFiles; // the most recently added path comes first
    int m_iRecentFileCount = 0;             // number of recent files when the settings were loaded
    std::array<QString, 10> m_asRecentProjects;
    int m_iRecentProjectCount = 0;

    bool m_bMaximum = true;
    int m_iWindowTop = 0, m_iWindowLeft = 0, m_iWindowHeight = 0, m_iWindowWidth = 0;
    int m_iPanelLeftWidth = 0, m_iPanelRightWidth = 0, m_iPanelBottomHeight = 0;
    int m_iLayoutWidth = 0, m_iLayoutHeight = 0; // the window's size when the panel sizes were stored

    // The dockable panels, and their positions at the first start.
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

    // A table whose column widths are stored. The settings file contains a key for each column, which
    // consists of Key and the number of the column, as in "CHeaderItem0".
    struct TColumnView {
        const char *View, *Section, *Key;
        int Width; // default width of each column
    };
    static const std::array<TColumnView, 11> ColumnViews;
    // The column widths of each table, in the order of ColumnViews. Before you call Load(), resize each
    // vector to the number of columns.
    std::array<std::vector<int>, std::tuple_size_v<decltype(ColumnViews)>> m_ColumnWidths;

    bool m_bAutoOpenProject = false;
    QString m_asAutoOpenProjectName;
    bool m_bCodeCompletion = false;
    QStringList m_ExternalCompilers; // programs that the user has chosen

    // The shortcuts of the menu items, by object name. The numbers are explained in Shortcut.h. Menu items
    // that are not in this map have their default shortcuts.
    QMap<QString, quint16> m_Shortcuts;

    // Reads the settings. Missing and invalid values are replaced by their defaults. The default size of the
    // panels depends on the size of the screen.
    void Load(const QString &path, QSize screen);
    // Writes the settings, and keeps everything else in the file. Returns false if the file cannot
    // be written.
    [[nodiscard]] bool Save(const QString &path);

private:
    static TPanelSettings DefaultPanels();
    template <class TAct> void ForEachKey(TAct &&act, QSize screen);
};
