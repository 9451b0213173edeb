#pragma once

#include <QStyleOptionTab>
#include <QTabBar>
#include <QTabWidget>

// Pages that may be hundreds. Qt arranges all tabs after each change, and shortens all their texts for it:
// here only those that are in view.
class TPageControl : public QTabWidget {
public:
    explicit TPageControl(QWidget *parent) : QTabWidget(parent) { setTabBar(new TTabs(this)); }

private:
    class TTabs : public QTabBar {
    public:
        using QTabBar::QTabBar;

    protected:
        void initStyleOption(QStyleOptionTab *option, int tab) const override {
            const QRect place = tabRect(tab);
            if (place.intersects(rect())) return QTabBar::initStyleOption(option, tab);
            option->rect = place; // where its button goes
            option->shape = shape();
        }
    };
};
