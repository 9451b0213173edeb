#include "ide/variables/ui/VariableCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/variables/ui/EQUWatchSelectData.h"
#include "ide/variables/ui/SelectDataDialog.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/WatchVarDlg.h"
#include "platform/controls/VirtualStringTree.h"
#include "tests/TreeText.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

namespace {

class VariableWindows : public IdeTest {
protected:
    VariableWindows() {
        TProjectManager project = NewProject({"main.c"}, "C");
        project.m_CWatchVarList = QStringList{"count", "gone"};
        EXPECT_TRUE(project.SaveToFile(File("Demo.prj"), 0, 0));
        Write("DEBUGFILE/Demo.cfn",
              "*GLOBAL_FILE:main.c\ncount int 2 30\n*AUTO_FILE:main.c\n@main 0 F {\ni char 1 40\n}\n");
        Write("main.c", "int count;\n");
        Open();
    }
    ~VariableWindows() override { CloseProject(); }

    void Open() { EXPECT_TRUE(OpenProject(File("Demo.prj"))); }
    void Stop(int address, uint8_t count) {
        Window->Target->Images.FPlane[0x30] = count;
        Window->Variables->UpdateVariables(address);
    }
    QStringList Lines() const { return TreeText(*Window->Watch_list->model()); }
    // Triggers a menu item that opens a dialog, and enters the name in the dialog.
    void Type(QAction *item, const char *name) {
        Dialogs.OnForm("TWatchVarDlg", [=](QObject &) {
            WatchVarDlg->Var_name->setText(name);
            WatchVarDlg->But_OK->click();
            return WatchVarDlg->result();
        });
        item->trigger();
    }
};

} // namespace

TEST_F(VariableWindows, WatchesShowValuesAndAreSavedInTheProject) {
    TForm_MainWindow &w = *Window;
    w.show();
    w.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&w));
    w.PageControl_WIP->setCurrentWidget(w.TabSheet_Watch);
    w.Watch_list->setFocus();
    EXPECT_EQ(Lines(), QStringList({"count", "gone", ""})); // the program has not been started yet
    w.Variables->InitialVariables();
    Stop(0x20, 0x12);
    EXPECT_EQ(Lines(), QStringList({"count: [0x0012]", "gone: [Invalid variable]", ""}));

    w.Watch_list->setCurrentRow(1);
    Type(w.EditWatch, " i ");
    Type(w.InsertWatch, "*count");
    Type(w.AddWatch, "0");
    EXPECT_EQ(Lines(), QStringList({"count: [0x0012]", "*count: [Cannot evaluate value !]",
                                    "i: [process not accessible]", ""}));
    Stop(0xF, 0x13);
    EXPECT_EQ(Lines().value(2), "i: [00 '']");
    EXPECT_EQ(w.Variables->ValueHint("count", {}), "count: [0x0013]");
    EXPECT_EQ(w.Variables->ValueHint("nobody", {}), "");
    QTest::keyClick(w.Watch_list, Qt::Key_Delete);
    EXPECT_EQ(w.Variables->RamUsageReport().value(2), "FPlane Bank0 Used: 3 Bytes (0x0003) Usage: 2%");

    ASSERT_TRUE(w.Current.SaveProject());
    CloseProject();
    Open();
    EXPECT_EQ(Lines().size(), 3);
    w.Watch_list->setCurrentRow(1);
    for (int i = 0; i < 2; ++i)
        w.DeleteWatch->trigger();
    EXPECT_EQ(Lines(), QStringList(""));
    EXPECT_TRUE(w.AddWatch->isEnabled() && !w.EditWatch->isEnabled());
    Dialogs.OnForm("TWatchVarDlg", [](QObject &) { return int(mrCancel); });
    QTest::mouseDClick(w.Watch_list->viewport(), Qt::LeftButton, {},
                       w.Watch_list->viewport()->rect().center()); // below the rows
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(VariableWindows, RowsMayBeDeletedWhileTheWatchDialogOpens) {
    const auto typeAfterDeletions = [&](QAction *item, int row, int deletions) {
        Window->Watch_list->setCurrentRow(row);
        Dialogs.OnForm("TWatchVarDlg", [&](QObject &) {
            for (int i = 0; i < deletions; ++i)
                Window->DeleteWatch->trigger();
            WatchVarDlg->Var_name->setText("i");
            WatchVarDlg->But_OK->click();
            return WatchVarDlg->result();
        });
        item->trigger();
    };
    for (QAction *item : {Window->EditWatch, Window->InsertWatch}) {
        typeAfterDeletions(item, 1, 2);
        EXPECT_EQ(Lines(), QStringList({"i", ""}));
        Type(Window->AddWatch, "count");
    }
    typeAfterDeletions(Window->EditWatch, 0, 1);
    EXPECT_EQ(Lines(), QStringList({"i", "count", ""})) << "the next watch must keep its name";
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(VariableWindows, NumberBaseAndBranchesSurviveAStepAndADownload) {
    TVirtualStringTree &tree = *Window->VirtualStringTree_C_Variables;
    Window->Variables->InitialVariables();
    Stop(0, 0x10);
    tree.Nodes.OnHeaderClick(1);
    tree.collapse(tree.Nodes.IndexOf(tree.Nodes.First()->Child(1)));
    Stop(0, 0x11);
    EXPECT_FALSE(tree.IsExpanded(tree.Nodes.First()->Child(1)));
    Window->Variables->InitialVariables();
    Stop(0, 0x12);
    EXPECT_TRUE(TreeText(tree.Nodes).filter("count|18|0030~0031").size() == 1);
}

TEST_F(VariableWindows, SymbolsAreChosenByName) {
    TForm_EQUWatchSelectData &form = *Form_EQUWatchSelectData;
    form.SetCodeDefinedList({"Abc", "xyz", "ABD", "xyz"});
    form.SetSelectedList({"xyz"});
    form.Edit_Find->setText("ab");
    form.Button_Find->click(); // the search starts after the first name
    EXPECT_EQ(form.ListBox_CodeDefined->currentRow(), 2);
    form.Button_Add->click();
    form.Button_Find->click();
    EXPECT_EQ(form.ListBox_CodeDefined->currentRow(), 0);
    form.Button_AddAll->click();
    EXPECT_EQ(form.SelectedList(), QStringList({"xyz", "ABD", "Abc"}));
    form.ListBox_Selected->item(1)->setSelected(true);
    form.Button_Remove->click();
    EXPECT_EQ(form.SelectedList(), QStringList({"xyz", "Abc"}));
    form.Edit_Find->setText("q");
    Dialogs.Answer("No Data.", mrOk);
    form.Button_Find->click();
    EXPECT_TRUE(Dialogs.Finished());
    form.show();
    SavePicture(form, "SelectSymbols");
    form.hide();
    // The list of a project that has not been built yet can contain the same name twice.
    const QStringList twice{"xyz", "xyz"};
    form.SetSelectedList(twice);
    EXPECT_EQ(form.SelectedList(), twice);
}

TEST_F(VariableWindows, SymbolsDisappearWithTheLastAssemblerSource) {
    Write("DEBUGFILE/a.ram", "\n\n    1 count                    0020h FP0       \n");
    Window->Current.Project->m_AsmFiles.AddFile("a.asm");
    Window->Symbols->RefreshEquWatchViews();
    const TNodeTree &rows = Window->VirtualStringTree_ASM_F_Plane1->Nodes;
    EXPECT_EQ(rows.Count(), 1);
    Window->Current.Project->m_AsmFiles.RemoveFile("a.asm");
    Window->Symbols->RefreshEquWatchViews();
    EXPECT_EQ(rows.Count(), 0);
}

TEST_F(VariableWindows, ARowKeepsItsSymbolWhenTheProjectIsReloaded) {
    Write("DEBUGFILE/a.ram", "\n\n    1 count                    0020h FP0       \n");
    Write("DEBUGFILE/b.ram", "\n\n    1 count                    0021h FP0       \n");
    for (const char *source : {"a.asm", "b.asm"})
        Window->Current.Project->m_AsmFiles.AddFile(source);
    Window->Symbols->RefreshEquWatchViews();
    TNodeTree &rows = Window->VirtualStringTree_ASM_F_Plane1->Nodes;
    rows.Delete(rows.First());
    Window->Symbols->StoreWatchListsInProject();
    Window->Symbols->LoadWatchListsFromProject();
    EXPECT_EQ(rows.Count(), 1);
    EXPECT_EQ(TreeText(rows).filter("0021h").size(), 1);
}

TEST_F(VariableWindows, Pictures) {
    Window->show();
    Window->Variables->InitialVariables();
    Stop(0xF, 0x10);
    Stop(0xF, 0x11);
    Window->PageControl_WIP->setCurrentWidget(Window->TabSheet_Watch);
    Window->PageControl_CVAV->setCurrentWidget(Window->TabSheet_CVariables);
    SavePicture(*Window, "Variables");
    WatchVarDlg->SetTexts("count", "count: [0x0010]");
    WatchVarDlg->show();
    SavePicture(*WatchVarDlg, "Watch");
    WatchVarDlg->hide();

    TForm_SelectDataDialog &form = *Form_SelectDataDialog;
    form.SetRows({{"a", "0010", "12"}, {"b", "0011", "34"}});
    form.show();
    form.CheckBoxSelectAll->click();
    EXPECT_EQ(form.CheckedNames(), QStringList({"a", "b"}));
    QTest::mouseClick(
        form.VirtualStringTreeSelect->viewport(), Qt::LeftButton, {},
        form.VirtualStringTreeSelect->visualRect(form.VirtualStringTreeSelect->Nodes.index(0, 1)).center());
    EXPECT_EQ(form.CheckedNames(), QStringList("b"));
    SavePicture(form, "SelectData");
    form.hide();
}
