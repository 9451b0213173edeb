#pragma once

#include "platform/Guard.h"

#include <QDir>
#include <QMenu>

#include <algorithm>

// Puts the path first. False when it is listed already, wherever it stands.
template <class List> bool AddRecent(List &list, const QString &path) {
    if (std::find(list.begin(), list.end(), path) != list.end()) return false;
    std::shift_right(list.begin(), list.end(), 1);
    list[0] = path;
    return true;
}

template <class List, class Open> void BuildRecentMenu(QMenu &menu, const List &list, Open open) {
    menu.clear();
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (list[i].isEmpty()) continue;
        const QString shown = QDir::toNativeSeparators(list[i]).replace("&", "&&");
        QAction *item = menu.addAction(QString("&%1 %2").arg(i).arg(shown));
        QObject::connect(item, &QAction::triggered, &menu, [path = list[i], open] {
            Guarded("TForm_MainWindow::RecentlyItemsClick", [&] { open(path); });
        });
    }
    menu.setEnabled(!menu.isEmpty());
}
