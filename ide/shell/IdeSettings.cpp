#include "ide/shell/IdeSettings.h"

#include "ide/texts/Multilanguage.h"
#include "platform/IniFile.h"

#include <QFileInfo>

#include <algorithm>
#include <climits>

const std::array<TIdeSettings::TColumnView, 11> TIdeSettings::ColumnViews = {{
    {"VirtualStringTree_Registers_F0", "RegistersShow", "FPlaneHeaderItem", 40},
    {"VirtualStringTree_Registers_F1", "RegistersShow", "FPlane1HeaderItem", 40},
    {"VirtualStringTree_Registers_F2", "RegistersShow", "FPlane2HeaderItem", 40},
    {"VirtualStringTree_Registers_F3", "RegistersShow", "FPlane3HeaderItem", 40},
    {"VirtualStringTree_Registers_R", "RegistersShow", "RPlaneHeaderItem", 40},
    {"VirtualStringTree_C_Variables", "EQUWatchShow", "CHeaderItem", 40},
    {"VirtualStringTree_ASM_F_Plane1", "EQUWatchShow", "FPlane1HeaderItem", 45},
    {"VirtualStringTree_ASM_F_Plane2", "EQUWatchShow", "FPlane2HeaderItem", 45},
    {"VirtualStringTree_ASM_R_Plane", "EQUWatchShow", "RPlaneHeaderItem", 45},
    {"VirtualStringTree_ASM_F_Plane3", "EQUWatchShow", "FPlane3HeaderItem", 45},
    {"VirtualStringTree_ASM_F_Plane4", "EQUWatchShow", "FPlane4HeaderItem", 45},
}};

TIdeSettings::TPanelSettings TIdeSettings::DefaultPanels() {
    TPanelSettings panels;
    for (std::size_t i = 0; i < panels.size(); ++i)
        panels[i] = {Panels[i].Dock, Panels[i].DockParent, Panels[i].Visible};
    return panels;
}

namespace {

const QString LanguageNames[] = {"English", "SimplifiedChinese", "TraditionalChinese"};

// ForEachKey() calls a TReader or a TWriter for each setting, with the section, the key, the variable and its
// default. A number also has a minimum and a maximum. If the value in the file is outside this range, TReader
// uses the default.
struct TReader {
    const TIniFile &File;
    void operator()(const char *section, const QString &key, QString &value, const QString &fallback) const {
        value = File.ReadString(section, key, fallback);
    }
    void operator()(const char *section, const QString &key, bool &value, bool fallback) const {
        value = File.ReadBool(section, key, fallback);
    }
    void operator()(const char *section, const QString &key, int &value, int fallback, int minimum,
                    int maximum = 99999) const {
        value = File.ReadInteger(section, key, fallback);
        if (value < minimum || value > maximum) value = fallback;
    }
};

struct TWriter {
    TIniFile &File;
    void operator()(const char *section, const QString &key, const QString &value, const QString &) const {
        File.WriteString(section, key, value);
    }
    void operator()(const char *section, const QString &key, bool value, bool) const {
        File.WriteBool(section, key, value);
    }
    void operator()(const char *section, const QString &key, int value, int, int, int = 0) const {
        File.WriteInteger(section, key, value);
    }
};

} // namespace

// The names of sections and keys must not be changed, even if they are misspelt ("Defalut Language") or
// outdated ("OutsideCompilers"), because the users' settings files contain them.
template <class TAct> void TIdeSettings::ForEachKey(TAct &&act, QSize screen) {
    auto list = [&](const char *section, const QString &key, auto &entries) {
        for (std::size_t i = 0; i < entries.size(); ++i)
            act(section, key + QString::number(i), entries[i], QString());
    };
    auto columns = [&](const QString &section) {
        for (std::size_t view = 0; view < ColumnViews.size(); ++view)
            for (std::size_t i = 0; section == ColumnViews[view].Section && i < m_ColumnWidths[view].size();
                 ++i)
                act(ColumnViews[view].Section, ColumnViews[view].Key + QString::number(i),
                    m_ColumnWidths[view][i], ColumnViews[view].Width, 0);
    };

    QString language = g_iLanguage < 3 ? LanguageNames[g_iLanguage] : QString();
    act("Defalut Language", "Language", language, LanguageNames[0]);
    auto found = std::find(std::begin(LanguageNames), std::end(LanguageNames), language);
    g_iLanguage = found == std::end(LanguageNames) ? 0 : quint32(found - LanguageNames);

    list("Recent Files", "RecentFile", m_asRecentFiles);
    list("Recent Projects", "RecentProject", m_asRecentProjects);
    act("Font", "FontName", g_asEditorFontName, QString("Courier"));
    act("Font", "FontSize", g_iEditorFontSize, 10, 1, 99);
    act("Font", "TabStop", g_iEditorTabStop, 8, 1, 99);
    act("Timer", "Timer", g_iDebugTimerInterval, 500, 1);

    act("Window", "Maximum", m_bMaximum, true);
    act("Window", "Window_Top", m_iWindowTop, 0, INT_MIN);
    act("Window", "Window_Left", m_iWindowLeft, 0, INT_MIN);
    act("Window", "Window_Height", m_iWindowHeight, 0, 0);
    act("Window", "Window_Width", m_iWindowWidth, 0, 0);
    act("Window", "Panel_Left_Width", m_iPanelLeftWidth, 0, 0);
    act("Window", "Panel_Right_Width", m_iPanelRightWidth, 0, 0);
    act("Window", "Panel_Bottom_Height", m_iPanelBottomHeight, 0, 0);
    act("Window", "Layout_Width", m_iLayoutWidth, 0, 0);
    act("Window", "Layout_Height", m_iLayoutHeight, 0, 0);

    const auto defaults = DefaultPanels();
    for (std::size_t i = 0; i < defaults.size(); ++i) {
        PanelSetting &panel = m_PanelSettings[i];
        const QString name = Panels[i].Name;
        act("Position", name + "_Dock", panel.Dock, defaults[i].Dock);
        act("Position", name + "_DockParent", panel.DockParent, defaults[i].DockParent);
        act("Position", name + "_Visible", panel.Visible, defaults[i].Visible);
        act("Position", name + "_Left", panel.Left, 0, INT_MIN);
        act("Position", name + "_Top", panel.Top, 0, INT_MIN);
        act("Position", name + "_Width", panel.Width, screen.width() / 4, 0);
        act("Position", name + "_Height", panel.Height, screen.height() * 2 / 3, 0);
    }
    act("Position", "LCDEditor_Visible", m_bLCDEditorVisible, true);
    for (std::size_t i = 0; i < m_ToolBarVisible.size(); ++i)
        act("Position", QString(ToolBars[i]) + "_Visible", m_ToolBarVisible[i], true);
    act("UserDefineEditorStyle", "UseUserDefineEditorStyle", m_bUseUserDefineEditorStyle, false);

    act("RegistersShow", "Bin", m_bRegistersShowBin, true);
    act("RegistersShow", "Hex", m_bRegistersShowHex, true);
    act("RegistersShow", "Value", m_bRegistersShowValue, true);
    columns("RegistersShow");
    act("EQUWatchShow", "Bin", m_bEQUWatchShowBin, true);
    act("EQUWatchShow", "Hex", m_bEQUWatchShowHex, true);
    act("EQUWatchShow", "Value", m_bEQUWatchShowValue, true);
    columns("EQUWatchShow");

    act("Project Options", "AutoOpenProject", m_bAutoOpenProject, false);
    act("Project Options", "AutoOpenProjectName", m_asAutoOpenProjectName, QString());
    act("Project Options", "CodeCompletion", m_bCodeCompletion, false);
    QString compilers = m_ExternalCompilers.join(';');
    act("Project Options", "OutsideCompilers", compilers, QString());
    m_ExternalCompilers = compilers.split(';', Qt::SkipEmptyParts);
}

void TIdeSettings::Load(const QString &path, QSize screen) {
    const bool firstStart = !QFileInfo::exists(path);
    TIniFile file(path);
    ForEachKey(TReader{file}, screen);
    if (firstStart) m_PanelSettings = DefaultPanels();
    if (firstStart || g_asEditorFontName.isEmpty()) g_asEditorFontName = "Courier New";
    auto filled = [](const auto &list) {
        return int(
            std::count_if(list.begin(), list.end(), [](const QString &entry) { return !entry.isEmpty(); }));
    };
    m_iRecentFileCount = filled(m_asRecentFiles);
    m_iRecentProjectCount = filled(m_asRecentProjects);

    m_Shortcuts.clear();
    for (const QString &item : file.Keys("KeyAssignments"))
        if (int number = file.ReadInteger("KeyAssignments", item, -1); number != -1)
            m_Shortcuts[item] = static_cast<quint16>(number);
}

bool TIdeSettings::Save(const QString &path) {
    TIniFile file(path);
    ForEachKey(TWriter{file}, {});
    for (auto [item, number] : m_Shortcuts.asKeyValueRange())
        file.WriteInteger("KeyAssignments", item, number);
    return file.Save();
}
