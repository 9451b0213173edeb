#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"

#include <QDir>

#include <algorithm>

// Puts the path first. False when it is listed already, wherever it stands.
template <class List> static bool AddRecent(List &list, const QString &path) {
    if (std::find(list.begin(), list.end(), path) != list.end()) return false;
    std::shift_right(list.begin(), list.end(), 1);
    list[0] = path;
    return true;
}

template <class List, class Open>
static void BuildRecentMenu(QMenu &menu, const List &list, TForm_MainWindow &window, Open open) {
    menu.clear();
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (list[i].isEmpty()) continue;
        QString shown = QDir::toNativeSeparators(list[i]).replace("&", "&&");
        QAction *item = menu.addAction(QString("&%1 %2").arg(i).arg(shown));
        QObject::connect(item, &QAction::triggered, &window, [path = list[i], open] {
            Guarded("TForm_MainWindow::RecentlyItemsClick", [&] { open(path); });
        });
    }
    menu.setEnabled(!menu.isEmpty());
}

void TFileCommands::RememberRecentFile(const QString &path) {
    if (AddRecent(m_Window.m_Settings.m_asRecentFiles, path)) BuildRecentFileMenu();
}

void TFileCommands::RememberRecentProject(const QString &path) {
    if (!AddRecent(m_Window.m_Settings.m_asRecentProjects, path)) return;
    BuildRecentProjectMenu();
    m_Window.SaveIDESettingFile();
}

void TFileCommands::BuildRecentFileMenu() {
    BuildRecentMenu(*m_Window.MainMenu_FileRecentFile->menu(), m_Window.m_Settings.m_asRecentFiles, m_Window,
                    [this](const QString &path) { OpenFileInPage(JoinPath(ProgramFolder(), path)); });
}

void TFileCommands::BuildRecentProjectMenu() {
    BuildRecentMenu(*m_Window.MainMenu_FileRecentProject->menu(), m_Window.m_Settings.m_asRecentProjects,
                    m_Window, [this](const QString &path) {
                        if (QFileInfo(path).isFile())
                            m_Window.EndRun([=, this] { OpenProject(path); });
                        else
                            m_Window.ShowMessageWindow(txCannotLoadProject);
                    });
}
