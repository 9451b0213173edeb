// Part of TForm_MainWindow: loads and saves the IDE's settings.
#include "ide/shell/Shortcut.h"
#include "ide/shell/ui/DockLayout.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/shell/ui/ShellCommands.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"

#include <QDir>
#include <QFileInfo>
#include <QHeaderView>
#include <QMenuBar>
#include <QScreen>

// While the IDE is running, these settings are stored as the check marks of menu items.
static const struct {
    QAction *TMainWindowControls::*Item;
    bool TIdeSettings::*Setting;
} CheckMarks[] = {
    {&TMainWindowControls::MainMenu_ViewLCDEditor, &TIdeSettings::m_bLCDEditorVisible},
    {&TMainWindowControls::PopupMenu_Register_Binary, &TIdeSettings::m_bRegistersShowBin},
    {&TMainWindowControls::PopupMenu_Register_Hexadecimal, &TIdeSettings::m_bRegistersShowHex},
    {&TMainWindowControls::PopupMenu_Register_Value, &TIdeSettings::m_bRegistersShowValue},
    {&TMainWindowControls::PopupMenu_EQUWatch_Binary, &TIdeSettings::m_bEQUWatchShowBin},
    {&TMainWindowControls::PopupMenu_EQUWatch_Hexadecimal, &TIdeSettings::m_bEQUWatchShowHex},
    {&TMainWindowControls::PopupMenu_EQUWatch_Value, &TIdeSettings::m_bEQUWatchShowValue},
};

static quint16 ShortcutNumberOf(const QAction &item) {
    return item.shortcut().isEmpty() ? 0 : ShortcutNumber(item.shortcut()[0]);
}

void TForm_MainWindow::LoadIDESettingFile() {
    const QString path = SettingsPath("default.ini"), &project = Settings.m_asAutoOpenProjectName;
    const bool isFirstStart = !QFileInfo::exists(path);
    for (std::size_t i = 0; i < Settings.ColumnViews.size(); ++i)
        Settings.m_ColumnWidths[i].resize(ViewHeader(i)->count());
    Settings.Load(path, screen()->size());
    SendTraceString(isFirstStart ? "m_asAutoOpenProjectName = " + project + "  ---in LoadIDEDefaultSetting"
                                 : g_asCmdLine + " ---in LoadIDESettingFile");
    if (!g_asCmdLine.isEmpty()) {
        Settings.m_bAutoOpenProject = true;
        Settings.m_asAutoOpenProjectName = g_asCmdLine;
        if (!isFirstStart)
            SendTraceString("m_asAutoOpenProjectName = " + project +
                            " g_asCmdLine !=  ---in LoadIDESettingFile");
    }

    const QList<quint16> storedNumbers = Settings.m_Shortcuts.values();
    for (QAction *item : CommandItems())
        if (auto number = Settings.m_Shortcuts.constFind(item->objectName());
            number != Settings.m_Shortcuts.constEnd())
            item->setShortcut(*number ? QKeySequence(ShortcutOfNumber(*number)) : QKeySequence());
        else if (storedNumbers.contains(ShortcutNumberOf(*item))) // another item uses this shortcut
            item->setShortcut({});

    for (const auto &[item, setting] : CheckMarks)
        (this->*item)->setChecked(Settings.*setting);
    for (std::size_t i = 0; i < Settings.m_ToolBarVisible.size(); ++i)
        if (!Settings.m_ToolBarVisible[i])
            findChild<QAction *>(QString("PopupMenu_") + Settings.ToolBars[i])->trigger();
}

// Copies the widths of a table's visible columns to "widths". The last visible column is skipped, because it
// is always stretched to fill the rest of the table.
static void StoreColumnWidths(const QHeaderView &header, std::vector<int> &widths) {
    bool isLast = true;
    for (int position = header.count() - 1; position >= 0; --position) {
        const int column = header.logicalIndex(position);
        if (header.isSectionHidden(column)) continue;
        if (!isLast) widths[column] = header.sectionSize(column);
        isLast = false;
    }
}

bool TForm_MainWindow::SaveIDESettingFile() {
    for (const auto &[item, setting] : CheckMarks)
        Settings.*setting = (this->*item)->isChecked();
    for (QAction *item : CommandItems())
        Settings.m_Shortcuts[item->objectName()] = ShortcutNumberOf(*item);
    for (std::size_t i = 0; i < Settings.m_ToolBarVisible.size(); ++i)
        Settings.m_ToolBarVisible[i] = !findChild<QToolBar *>(Settings.ToolBars[i])->isHidden();
    m_DockLayout->Store(Settings);
    for (std::size_t i = 0; i < Settings.ColumnViews.size(); ++i)
        StoreColumnWidths(*ViewHeader(i), Settings.m_ColumnWidths[i]);

    const QString path = SettingsPath("default.ini");
    const bool isSaved = Settings.Save(path);
    if (!isSaved) ReportWriteError(path);
    return isSaved;
}

void TForm_MainWindow::ReportWriteError(const QString &path) {
    ListBox_Output->addItem("Cannot write " + QDir::toNativeSeparators(path));
}

QHeaderView *TForm_MainWindow::ViewHeader(std::size_t view) const {
    return findChild<QTreeView *>(Settings.ColumnViews[view].View)->header();
}

QList<QAction *> TForm_MainWindow::CommandItems() const {
    // Skips the items for recent files and open pages, which have no object name.
    auto shown = [](const QAction *item) { return item->isVisible() && !item->objectName().isEmpty(); };
    QList<QAction *> items;
    for (QAction *menu : menuBar()->actions()) {
        if (!shown(menu)) continue;
        for (QAction *item : menu->menu()->actions()) {
            if (!shown(item)) continue;
            if (!item->menu())
                items << item;
            else
                for (QAction *deeper : item->menu()->actions())
                    if (shown(deeper)) items << deeper;
        }
    }
    return items << MainMenu_DebugStepOut; // not in any menu, but has a shortcut
}

void TForm_MainWindow::PlaceWindow() { m_DockLayout->PlaceWindow(Settings); }

void TForm_MainWindow::RestoreLayout() {
    m_DockLayout->Restore(Settings);
    for (std::size_t i = 0; i < Settings.ColumnViews.size(); ++i) {
        QHeaderView *header = ViewHeader(i);
        const std::vector<int> &widths = Settings.m_ColumnWidths[i];
        // Each column is at least as wide as its title.
        for (int column = 0; column < int(widths.size()); ++column)
            header->resizeSection(column, std::max(widths[column], header->sectionSizeHint(column)));
    }
}
