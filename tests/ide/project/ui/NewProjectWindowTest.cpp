#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/InterruptFun.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Files.h"
#include "platform/controls/WindowDialogs.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

namespace {

class NewProjectWindow : public IdeTest {
protected:
    // Shows the wizard and runs the actions. Returns mrNone if the actions have not closed the wizard.
    int Show(const std::function<void()> &act) {
        Dialogs.OnForm("TForm_NewProjectWindow", [&](QObject &) {
            Form.setResult(mrNone);
            act();
            return Form.result();
        });
        return Form.ShowModal();
    }
    QStringList Chips() {
        QStringList chips;
        for (int i = 0; i < Form.ICList->count(); ++i)
            chips << Form.ICList->item(i)->text();
        return chips;
    }
    void Category(const QString &name) {
        Form.ComboBox_ChipCategory->setCurrentText(name);
        emit Form.ComboBox_ChipCategory->activated(0);
    }
    void Type(QLineEdit *edit, const QString &text) {
        edit->clear();
        QTest::keyClicks(edit, text);
    }
    void ChooseInterrupt(int row) {
        Dialogs.OnForm("TFrm_InterruptFun", [row](QObject &) {
            Frm_InterruptFun->TreeView_IRC->topLevelItem(0)->child(row)->setCheckState(0, Qt::Checked);
            Frm_InterruptFun->But_OK->click();
            return mrOk;
        });
        Form.But_Detail->click();
    }

    TForm_NewProjectWindow &Form = *Form_NewProjectWindow;
};

TEST_F(NewProjectWindow, ListsTheChipsOfACategory) {
    Show([&] {
        EXPECT_EQ(Chips(), QStringList({"Corvo01", "Corvo07"}));
        EXPECT_EQ(Form.ICDescription->item(0)->text(), "EVBoard :EV8 Main Board");
        Type(Form.EditSearch, "vo07");
        EXPECT_EQ(Chips(), QStringList("Corvo07"));
        Type(Form.EditSearch, "brant");
        EXPECT_EQ(Chips(), QStringList());
        EXPECT_EQ(Form.ICDescription->count(), 0);
        Category("All");
        EXPECT_EQ(Chips(), QStringList({"Brant02", "Corvo01", "Corvo07"}));
        EXPECT_TRUE(Form.ICDescription->item(0)->text().contains("EV16"));
    });
    TUiProcess ui;
    ui.IsOwnBrand = ui.SupportCProject = false;
    ui.SeriesNames = QStringList("TV Flash");
    ui.SeriesMap["TV Flash"] = "Brant Series";
    Form.SetBrand(ui);
    Show([&] {
        EXPECT_EQ(Chips().size(), 3);
        EXPECT_TRUE(Form.RadioButton_C->isHidden());
        Category("TV Flash");
        EXPECT_EQ(Chips(), QStringList("Brant02"));
    });
}

TEST_F(NewProjectWindow, ReportsMissingEntries) {
    EXPECT_EQ(Show([&] {
                  Type(Form.Edit_NewProjectLocation, Home.path() + "/My");
                  Dialogs.Answer("Project Name Is Empty!", mrOk);
                  Form.Button_NewProjectOK->click();
                  EXPECT_EQ(Form.result(), mrNone);

                  Dialogs.Answer("Invalid character", mrOk);
                  Type(Form.Edit_NewProjectLocation, Home.path() + "/My?");
                  Type(Form.Edit_NewProjectName, "Blink ");
                  EXPECT_EQ(Form.Edit_NewProjectFolderShow->text(), Home.path() + "/My/Blink");
                  Type(Form.Edit_FileName, "Start");
                  Form.Button_NewProjectOK->click();
              }),
              mrOk);
    EXPECT_EQ(Form.m_NewProject.Chip, "Corvo01");
    EXPECT_EQ(Form.m_NewProject.Location, Home.path() + "/My");
    EXPECT_EQ(Form.m_NewProject.MainFile, "Start.asm");
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(NewProjectWindow, AsksBeforeItReplacesAProject) {
    ASSERT_TRUE(WriteFile(Home.filePath("Blink.prj"), "old"));
    for (const int answer : {mrNo, mrYes})
        EXPECT_EQ(Show([&] {
                      Form.CheckBox_CreateProjectFolder->setChecked(false);
                      Type(Form.Edit_NewProjectLocation, Home.path());
                      Type(Form.Edit_NewProjectName, "Blink");
                      Dialogs.Answer("Over Write Exist File?", answer);
                      Form.Button_NewProjectOK->click();
                  }),
                  answer == mrYes ? mrOk : mrNone);
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(NewProjectWindow, InterruptFunctionsDependOnTheChip) {
    auto create = [&](const char *chip) {
        Type(Form.Edit_NewProjectName, "Blink");
        Type(Form.Edit_NewProjectLocation, Home.path());
        Form.ICList->setCurrentItem(Form.ICList->findItems(chip, Qt::MatchExactly).value(0));
        Form.Button_NewProjectOK->click();
        return Form.m_NewProject.Interrupts.size();
    };
    auto choose = [&] {
        Form.RadioButton_C->click();
        EXPECT_EQ(Form.Edit_FileName->text(), "main.c");
        EXPECT_FALSE(Form.Chk_InterruptFunction->isHidden());
        Form.Chk_InterruptFunction->click();
        ChooseInterrupt(1);
    };
    Show([&] {
        EXPECT_TRUE(Form.Chk_InterruptFunction->isHidden());
        choose();
        EXPECT_EQ(create("Corvo01"), 1u);
    });
    Show([&] {
        Form.RadioButton_C->click();
        Form.Chk_InterruptFunction->click();
        EXPECT_EQ(create("Corvo01"), 0u); // the selection for the previous project is not used again
    });
    Show([&] {
        choose();
        EXPECT_EQ(create("Corvo07"), 0u);
    });
    Show([&] {
        choose();
        Category("Brant Series");
        EXPECT_TRUE(Form.Chk_InterruptFunction->isHidden());
        EXPECT_FALSE(Form.Chk_InterruptFunction->isChecked());
    });
    Form.SetProjectMode(false);
    Show([&] {
        Category("Corvo Series");
        Form.RadioButton_C->click();
        EXPECT_TRUE(Form.Chk_InterruptFunction->isHidden());
        EXPECT_EQ(Form.windowTitle(), "New Library");
    });
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(NewProjectWindow, SomeChipsAllowOnlyAssembler) {
    QFile::remove(Home.filePath("chiplist.ini"));
    ASSERT_TRUE(WriteFile(Home.filePath("chiplist.ini"),
                          "<?xml version=\"1.0\"?><l><c><n>Corvo01</n></c><c><n>Gyra1</n></c></l>"));
    Show([&] {
        Category("All");
        Form.RadioButton_C->click();
        Dialogs.Answer("only support assembly", mrOk);
        Form.ICList->setCurrentRow(1);
        EXPECT_TRUE(Form.RadioButton_ASM->isChecked());
        EXPECT_FALSE(Form.RadioButton_C->isEnabled());
        Form.ICList->setCurrentRow(0);
        EXPECT_TRUE(Form.RadioButton_C->isEnabled());
    });
    QFile::remove(Home.filePath("chiplist.ini"));
    Dialogs.Answer("Can Not Read Chip List", mrOk);
    Show([&] { EXPECT_EQ(Chips(), QStringList()); });
    EXPECT_TRUE(Dialogs.Finished());
}

// Shows the real wizard, but no other windows, so that an unexpected message cannot block the test.
struct TWizardAlone : TWindowDialogs {
    int RunForm(QObject &form, const std::function<int()> &run) override {
        return form.inherits("TForm_NewProjectWindow") ? run() : mrOk;
    }
};

TEST_F(NewProjectWindow, WorksWithoutAMouse) {
    TWizardAlone windows;
    TDialogs *scripted = TDialogs::Install(&windows);
    auto press = [&](std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys)
            QTest::keyClick(Form.focusWidget(), key);
    };
    QTimer::singleShot(0, &Form, [&] {
        QApplication::setActiveWindow(&Form);
        EXPECT_EQ(Form.focusWidget(), Form.ICList);
        press({Qt::Key_Down, Qt::Key_Tab, Qt::Key_Right, Qt::Key_Tab});
        QTest::keyClicks(Form.focusWidget(), "Blink");
        press({Qt::Key_Tab});
        QTest::keyClicks(Form.focusWidget(), Home.path());
        press({Qt::Key_Return});
        if (Form.isVisible()) Form.close();
    });
    EXPECT_EQ(Form.ShowModal(), mrOk);
    EXPECT_EQ(Form.m_NewProject.Chip, "Corvo07");
    EXPECT_EQ(Form.m_NewProject.MainFile, "main.c");
    EXPECT_EQ(Form.m_NewProject.ProjectFile(), Home.path() + "/Blink/Blink.prj");

    QTimer::singleShot(0, &Form, [&] {
        QApplication::setActiveWindow(&Form);
        Form.EditSearch->setFocus();
        QTest::keyClicks(Form.EditSearch, "07");
        press({Qt::Key_Down});
        EXPECT_EQ(Form.focusWidget(), Form.ICList);
        press({Qt::Key_Escape});
    });
    EXPECT_EQ(Form.ShowModal(), mrCancel);
    TDialogs::Install(scripted);
}

TEST_F(NewProjectWindow, ShowsItsTextsInThreeLanguages) {
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage)
        for (const bool project : {true, false}) {
            Form.SetProjectMode(project);
            Show([&] {
                EXPECT_EQ(Form.windowTitle(),
                          (project ? GetLangNewProjectDialog : GetLangNewLibraryDialog)(g_iLanguage, 0));
                Form.RadioButton_C->click();
                Form.Chk_InterruptFunction->click();
                Form.Edit_NewProjectName->setText("Blink");
                Form.Edit_NewProjectLocation->setText("/home/me/projects");
                SavePicture(Form, QString("New%1-%2").arg(project ? "Project" : "Library").arg(g_iLanguage));
            });
        }
    g_iLanguage = 0;
}

} // namespace
