#include "ide/project/ui/Directories.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

TEST(Directories, EditsAListOfFolders) {
    TForm_Directories form;
    TScriptedDialogs dialogs;
    auto add = [&](const QString &folder) {
        dialogs.AnswerFiles({folder});
        form.Button_PathBrowser->click();
        form.Button_Add->click();
    };
    auto edit = [&](int result) {
        return [&, result](QObject &) {
            form.Button_Add->click(); // does nothing, because no folder has been chosen yet
            for (const char *folder : {"/home/b", "/home/a", "/HOME/INC"})
                add(folder);
            emit form.ListBox_PathList->itemClicked(form.ListBox_PathList->item(1));
            EXPECT_EQ(form.Edit_Path->text(), "lib");
            form.ListBox_PathList->setCurrentRow(1);
            form.Button_Delete->click();
            EXPECT_EQ(form.Edit_Path->text(), "");
            return result;
        };
    };
    QStringList folders{"/home/inc", "lib"};
    dialogs.OnForm("TForm_Directories", edit(mrCancel));
    EXPECT_FALSE(form.Edit(folders));
    EXPECT_EQ(folders, QStringList({"/home/inc", "lib"}));
    dialogs.OnForm("TForm_Directories", edit(mrOk));
    EXPECT_TRUE(form.Edit(folders));
    EXPECT_EQ(folders, QStringList({"/home/inc", "/home/b", "/home/a"}));
    // The user clicks OK without clicking Add first.
    dialogs.OnForm("TForm_Directories", [&](QObject &) {
        dialogs.AnswerFiles({"/home/c"});
        form.Button_PathBrowser->click();
        return mrOk;
    });
    EXPECT_TRUE(form.Edit(folders));
    EXPECT_EQ(folders.last(), "/home/c");
    EXPECT_TRUE(dialogs.Finished());
}
