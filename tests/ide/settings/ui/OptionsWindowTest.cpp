#include "ide/settings/ui/OptionsWindow.h"
#include "ide/editor/ui/Editor.h"
#include "ide/settings/ui/AttributePage.h"
#include "ide/settings/ui/KeyAssignmentsPage.h"
#include "ide/settings/ui/SettingsCommands.h"
#include "ide/shell/ui/ShellCommands.h"
#include "ide/texts/Multilanguage.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QColorDialog>
#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QSpinBox>
#include <QTabWidget>
#include <QTest>

namespace {

class OptionsWindow : public IdeTest {
protected:
    OptionsWindow() { Window->show(); }

    void Change(std::function<void(TForm_OptionsWindow &)> act, int result = mrOk) {
        Dialogs.OnForm("TForm_OptionsWindow", [=](QObject &) {
            TForm_OptionsWindow &form = *Form_OptionsWindow;
            form.setResult(0);
            act(form);
            if (form.result() == 0) (result == mrOk ? form.Button_OK : form.Button_Cancel)->click();
            return form.result();
        });
        Window->MainMenu_ToolsOptions->trigger();
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
    }
    static void Select(TKeyAssignmentsPage &page, const QString &menu, const QString &item) {
        page.ComboBox_Menu->setCurrentText(menu);
        emit page.ComboBox_Menu->activated(0);
        for (int i = 0; i < page.ListBox_Item->count(); ++i)
            if (page.ListBox_Item->item(i)->text().startsWith(item + " : "))
                page.ListBox_Item->setCurrentRow(i);
    }
    void Restart() {
        Window->SettingsCommands->SaveUserColors(); // the IDE does this when the user closes it
        Stop();
        Start();
        Window->show();
    }
    void ChooseColor(TAttributePage &page, const char *attribute, const QColor &color) {
        page.ListBox_Attribution->setCurrentItem(
            page.ListBox_Attribution->findItems(attribute, Qt::MatchExactly).value(0));
        Dialogs.OnForm("QColorDialog", [=](QObject &dialog) {
            static_cast<QColorDialog &>(dialog).setCurrentColor(color);
            return mrOk;
        });
        page.Button_ForeGroundColor->click();
    }
};

} // namespace

TEST_F(OptionsWindow, OkWithoutInputChangesNothing) {
    g_asEditorFontName = "No Such Font";
    g_iEditorFontSize = 37;
    Window->MainMenu_ViewOutput->setShortcut(QKeySequence("Ctrl+Alt+Shift+O"));
    Window->SaveIDESettingFile();
    const auto before = ReadFile(Home.filePath("default.ini"));
    Change([](TForm_OptionsWindow &form) {
        for (TAttributePage *page : {form.TabSheet_EditorKeywordASM, form.TabSheet_EditorKeywordC})
            for (int i = 0; i < page->ListBox_Attribution->count(); ++i)
                page->ListBox_Attribution->setCurrentRow(i); // the selection must not change anything
    });
    EXPECT_EQ(ReadFile(Home.filePath("default.ini")), before);
    g_asEditorFontName = "Courier New";
    g_iEditorFontSize = 10;
}

TEST_F(OptionsWindow, ChangesApplyToOpenPagesAndSurviveARestart) {
    ASSERT_TRUE(Window->Pages.OpenFileInPage(Write("a.asm", "\tnop ; x\n")));
    ASSERT_TRUE(Window->Pages.OpenFileInPage(Write("b.c", "int x;\n")));
    auto comment = [&] { return Window->Pages.Editors()[0]->AttributeAt({6, 1})->Foreground(); };
    EXPECT_EQ(comment(), clGreen);
    Change(
        [&](TForm_OptionsWindow &form) {
            ChooseColor(*form.TabSheet_EditorKeywordASM, "Comment", Qt::red);
            EXPECT_EQ(comment(), 0x0000FF); // changes immediately, and Cancel does not undo this
            for (QCheckBox *box : form.TabSheet_EditorKeywordASM->findChildren<QCheckBox *>())
                if (!box->isChecked()) box->click();
        },
        mrCancel);
    EXPECT_EQ(comment(), 0x0000FF);
    Change([](TForm_OptionsWindow &form) {
        form.Edit_TabStop->setValue(3);
        form.ComboBox_FontSize->setCurrentText("14");
        form.CheckBox_CodeCompletion->setChecked(true);
        form.Edit_DebugOptionsTimer->setText("800");
    });
    for (TEditor *editor : Window->Pages.Editors())
        EXPECT_EQ(editor->tabWidth(), 3);

    Restart();
    EXPECT_EQ(g_iEditorTabStop, 3);
    EXPECT_EQ(g_iEditorFontSize, 14);
    EXPECT_EQ(g_iDebugTimerInterval, 800);
    EXPECT_TRUE(Window->Settings.m_bCodeCompletion);
    ASSERT_TRUE(Window->Pages.OpenFileInPage(File("a.asm")));
    EXPECT_EQ(comment(), 0x0000FF);
    EXPECT_EQ(Window->Pages.Editors()[0]->AttributeAt({6, 1})->Style(),
              TFontStyles(fsBold | fsItalic | fsUnderline | fsStrikeOut));
    Change([&](TForm_OptionsWindow &form) {
        form.Button_Default->click();
        EXPECT_EQ(comment(), clGreen);
        EXPECT_EQ(form.ComboBox_EditorFont->currentText(), "Courier");
        EXPECT_EQ(form.ComboBox_FontSize->currentText(), "10");
        EXPECT_EQ(form.Edit_TabStop->value(), 8);
    });
    EXPECT_FALSE(Window->Settings.m_bUseUserDefineEditorStyle);
}

TEST_F(OptionsWindow, UnchangedColorKeepsTheStandardStyle) {
    Change([&](TForm_OptionsWindow &form) {
        TAttributePage &page = *form.TabSheet_EditorKeywordC;
        page.ListBox_Attribution->setCurrentRow(0);
        for (QPushButton *button : {page.Button_ForeGroundColor, page.Button_BackGroundColor}) {
            Dialogs.OnForm("QColorDialog", [](QObject &) { return mrOk; });
            button->click();
        }
    });
    EXPECT_FALSE(Window->Settings.m_bUseUserDefineEditorStyle);
}

TEST_F(OptionsWindow, InvalidNumbersAreRejected) {
    for (const char *width : {"0", "", "100"}) {
        Change([&](TForm_OptionsWindow &form) {
            form.Edit_TabStop->selectAll();
            QTest::keyClick(form.Edit_TabStop, Qt::Key_Delete);
            QTest::keyClicks(form.Edit_TabStop, width);
        });
        EXPECT_EQ(g_iEditorTabStop, QString(width) == "100" ? 10 : 8) << width; // ignores the third digit
    }
    g_iEditorTabStop = 8;
    for (const char *interval : {"", "12a", "-5", "0", "99999999999"}) {
        Change([&](TForm_OptionsWindow &form) {
            Dialogs.Answer("Require Number!", mrOk);
            form.Edit_DebugOptionsTimer->setText(interval);
            form.Button_OK->click();
            EXPECT_EQ(form.result(), 0);
            EXPECT_EQ(form.Edit_DebugOptionsTimer->text(), QString::number(g_iDebugTimerInterval));
        });
    }
}

TEST_F(OptionsWindow, AsksBeforeItReassignsAShortcut) {
    Change([&](TForm_OptionsWindow &form) {
        TKeyAssignmentsPage &page = *form.TabSheet_KeyAssignments;
        for (const int answer : {mrCancel, mrOk}) {
            Select(page, "Edit", "Find");
            EXPECT_EQ(page.ListBox_Item->currentItem()->text(), "Find : Ctrl+F");
            page.ComboBox_Keystrokes->setCurrentText("Ctrl+S");
            Dialogs.Answer("from the \"File / Save\"?", answer);
            page.Button_AssignNewKey->click();
        }
        EXPECT_TRUE(page.ListBox_Item->currentItem()->text().startsWith("Find Previous"));
        Select(page, "File", "Save");
        EXPECT_EQ(page.ListBox_Item->currentItem()->text(), "Save : (None)");
        EXPECT_EQ(Window->MainMenu_FileSave->shortcut(), QKeySequence("Ctrl+S"));
        Select(page, "File", "Save All");
        page.ComboBox_Keystrokes->setCurrentText("F8"); // the shortcut of a command that is not in any menu
        Dialogs.Answer("from the \"Step Out\"?", mrOk);
        page.Button_AssignNewKey->click();
    });
    EXPECT_EQ(Window->MainMenu_FileSave->shortcut(), QKeySequence());
    EXPECT_EQ(Window->MainMenu_EditFind->shortcut(), QKeySequence("Ctrl+S"));
    Restart();
    EXPECT_EQ(Window->MainMenu_EditFind->shortcut(), QKeySequence("Ctrl+S"));
    EXPECT_EQ(Window->MainMenu_DebugStepOut->shortcut(), QKeySequence());
    Change([](TForm_OptionsWindow &form) { form.Button_Default->click(); });
    EXPECT_EQ(Window->MainMenu_DebugStepOut->shortcut(), QKeySequence("F8"));
    EXPECT_EQ(Window->MainMenu_Help_C_um->shortcut(), QKeySequence("F2"));
    EXPECT_EQ(Window->MainMenu_FileSave->shortcut(), QKeySequence("Ctrl+S"));
    EXPECT_EQ(Window->MainMenu_EditFind->shortcut(), QKeySequence("Ctrl+F"));
}

TEST_F(OptionsWindow, LooksRightInEveryLanguage) {
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage) {
        Window->Shell->ApplyLanguage(g_iLanguage);
        Change([](TForm_OptionsWindow &form) {
            form.show();
            for (TAttributePage *page : {form.TabSheet_EditorKeywordASM, form.TabSheet_EditorKeywordC})
                page->ListBox_Attribution->setCurrentRow(2);
            for (int page = 0; page < form.PageControl_OptionsWindow->count(); ++page) {
                form.PageControl_OptionsWindow->setCurrentIndex(page);
                SavePicture(form, QString("Options-%1-%2").arg(page).arg(g_iLanguage));
            }
            form.hide();
        });
    }
    g_iLanguage = 0;
}
