// Part of TFileCommands: the tabs of the editor pages and the Window menu.

#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/shell/ui/MainWindow.h"

#include <QDir>
#include <QGuiApplication>
#include <QLibraryInfo>
#include <QTabBar>

void TFileCommands::BindTabs() {
    QTabWidget &pages = *m_Window.PageControl_Edit;
    QTabBar &tabs = *pages.tabBar();
    pages.setTabsClosable(true);
    m_Window.Bind(&pages, &QTabWidget::currentChanged, this, &TFileCommands::PageControl_EditChange);
    QObject::connect(&pages, &QTabWidget::tabCloseRequested, &m_Window, [this](int page) {
        RunGuarded("TForm_MainWindow::PageControl_EditClose",
                   [&] { CloseWithQuestion(m_Window.Pages.GetEditor(page)); });
    });
    // Qt emits tabBarClicked() for every mouse button. On a right click, this handler activates the tab,
    // because the popup menu applies to the active page. On a middle click, it closes the tab.
    QObject::connect(&tabs, &QTabBar::tabBarClicked, &m_Window, [&](int page) {
        if (page < 0) return;
        const bool closes = QGuiApplication::mouseButtons() == Qt::MiddleButton;
        if (closes && QLibraryInfo::version() >= QVersionNumber(6, 11)) return; // Qt closes the tab itself
        pages.setCurrentIndex(page);
        if (closes) emit pages.tabCloseRequested(page);
    });
    QObject::connect(&tabs, &QWidget::customContextMenuRequested, &m_Window, [&](QPoint position) {
        if (tabs.tabAt(position) >= 0) m_Window.PopupMenu_PageControl_Edit->popup(tabs.mapToGlobal(position));
    });
    QObject::connect(m_Window.MainMenu_Window->menu(), &QMenu::aboutToShow, &m_Window,
                     [this] { FillWindowMenu(); });
}

void TFileCommands::PageControl_EditChange() {
    TEditor *editor = m_Window.Pages.GetEditor();
    if (editor && m_Window.Pages.TakesFocus) editor->setFocus();
    m_Window.UpdateMenuState();
}

void TFileCommands::FillWindowMenu() {
    QMenu &menu = *m_Window.MainMenu_Window->menu();
    menu.clear();
    int number = 0;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        QString text = QDir::toNativeSeparators(editor->GetCaption()).replace("&", "&&");
        if (editor->IsModified()) text.prepend('*');
        ++number;
        QAction *item = menu.addAction(number < 10 ? QString("&%1 %2").arg(number).arg(text) : text);
        item->setCheckable(true);
        item->setChecked(editor == m_Window.Pages.GetEditor());
        QObject::connect(item, &QAction::triggered, editor, [this, editor] {
            m_Window.PageControl_Edit->setCurrentWidget(editor);
            editor->setFocus(); // the page may already be the active one while a panel has the focus
        });
    }
}
