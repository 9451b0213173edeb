#pragma once

#include "platform/Guard.h"

#include <QDir>
#include <QMenu>

#include <algorithm>

// Inserts the path at the start of a list of recent files, and drops the last entry. If the list already
// contains the path, the function does not change the list and returns false.
template <class List> bool AddRecent(List &list, const QString &path) {
    if (std::find(list.begin(), list.end(), path) != list.end()) return false;
    std::shift_right(list.begin(), list.end(), 1);
    list[0] = path;
    return true;
}

// Fills the menu with the paths in the list. open(path) is called when the user chooses one of them.
template <class List, class Open> void BuildRecentMenu(QMenu &menu, const List &list, Open open) {
    menu.clear();
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (list[i].isEmpty()) continue;
        const QString shown = QDir::toNativeSeparators(list[i]).replace("&", "&&");
        QAction *item = menu.addAction(QString("&%1 %2").arg(i).arg(shown));
        QObject::connect(item, &QAction::triggered, &menu, [path = list[i], open] {
            RunGuarded("TForm_MainWindow::RecentlyItemsClick", [&] { open(path); });
        });
    }
    menu.setEnabled(!menu.isEmpty());
}
