#include "ide/project/ui/RemoveFromProject.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QTreeWidget>

TEST(RemoveFromProject, ShowsThePathsOfFilesWithTheSameName) {
    TForm_RemoveFromProject form;
    TScriptedDialogs dialogs;
    const QStringList entries{"main.c", "lcd.c", "/home/common/lcd.c"};
    auto choose = [&](int result) {
        return [&, result](QObject &) {
            EXPECT_EQ(form.StringGrid_Project->topLevelItem(2)->text(0), "/home/common/lcd.c");
            form.StringGrid_Project->setCurrentItem(form.StringGrid_Project->topLevelItem(2));
            return result;
        };
    };
    dialogs.OnForm("TForm_RemoveFromProject", choose(mrOk));
    EXPECT_EQ(form.Ask(entries), "/home/common/lcd.c");
    dialogs.OnForm("TForm_RemoveFromProject", choose(mrCancel));
    EXPECT_EQ(form.Ask(entries), "");
}
