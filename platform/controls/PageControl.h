#pragma once

#include <QStyleOptionTab>
#include <QTabBar>
#include <QTabWidget>

// Shows or hides the tab of a page.
inline void SetPageVisible(QTabWidget &pages, const QWidget *page, bool show) {
    const int index = pages.indexOf(page);
    pages.setTabVisible(index, show);
    // In Qt 6.4, the mouse wheel and the arrow keys also select hidden tabs, unless they are disabled. The
    // page itself stays enabled, because menu commands can still show it.
    pages.tabBar()->setTabEnabled(index, show);
}

// A tab control that may have hundreds of pages. After each change, Qt rearranges all tabs, and shortens the
// text of every tab to do so. This class saves time by only shortening the texts of the visible tabs.
class TPageControl : public QTabWidget {
public:
    explicit TPageControl(QWidget *parent) : QTabWidget(parent) { setTabBar(new TTabs(this)); }

private:
    class TTabs : public QTabBar {
    public:
        using QTabBar::QTabBar;

    protected:
        void initStyleOption(QStyleOptionTab *option, int tab) const override {
            const QRect rectangle = tabRect(tab);
            if (rectangle.intersects(rect())) return QTabBar::initStyleOption(option, tab);
            option->rect = rectangle; // Qt places the tab's buttons in this rectangle
            option->shape = shape();
        }
    };
};
