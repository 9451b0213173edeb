#include "ide/shell/MainWindow.h"
#include "tests/Printers.h"
#include "tests/WindowTest.h"

#include <QRegularExpression>

TEST(MainWindow, ShowsEveryTextInEachLanguage) {
    TForm_MainWindow window;
    window.show();
    for (unsigned language : {1, 2, 0}) {
        window.ApplyLanguage(language);
        for (QAction *item : window.findChildren<QAction *>(QRegularExpression("Menu_")))
            EXPECT_NE(item->text(), "") << item->objectName().toStdString();
        for (QTabWidget *pages :
             {window.PageControl_PFM, window.PageControl_OS, window.PageControl_CVAV, window.PageControl_WIP})
            for (int i = 0; i < pages->count(); ++i)
                EXPECT_NE(pages->tabText(i), "") << pages->objectName().toStdString();
        SavePicture(window, QString("MainWindow-%1").arg(language));
    }
}
