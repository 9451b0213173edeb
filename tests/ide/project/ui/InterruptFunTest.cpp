#include "ide/project/ui/InterruptFun.h"
#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTreeWidget>

namespace {

class InterruptFun : public testing::Test {
protected:
    InterruptFun() { qputenv("ZENTRA_HOME", PROGRAM_FOLDER); }
    ~InterruptFun() override {
        qunsetenv("ZENTRA_HOME");
        g_iLanguage = 0;
    }

    int Show(const QString &chip, const std::function<void()> &act) {
        m_Dialogs.OnForm("TFrm_InterruptFun", [&](QObject &) {
            act();
            return m_Form.result();
        });
        m_Form.SetChipName(chip);
        return m_Form.ShowModal();
    }
    QTreeWidgetItem *Root() { return m_Form.TreeView_IRC->topLevelItem(0); }
    void Tick(int row) { Root()->child(row)->setCheckState(0, Qt::Checked); }
    void Choose(int row) { m_Form.TreeView_IRC->setCurrentItem(Root()->child(row)); }
    QString Selected(const QString &chip) {
        QStringList names;
        for (const TIRCItem &item : m_Form.SelectedItems(chip))
            names << QString("%1 %2").arg(item.FunctionName).arg(item.SaveRestore);
        return names.join(",");
    }

    TScriptedDialogs m_Dialogs;
    TFrm_InterruptFun m_Form;
};

TEST_F(InterruptFun, KeepsTheSelectionUntilTheChipChanges) {
    Show("Corvo01", [&] {
        EXPECT_EQ(Root()->text(0), "Corvo01 Interrupt");
        EXPECT_EQ(m_Form.IRC_Memo->text(),
                  "[ INT0 ]\nEdge on pin INT0\nVector Address : 4 (0x04)\nInterrupt Priority : 1");
        Tick(2);
        Choose(6);
        Tick(6);
        EXPECT_TRUE(m_Form.IRC_Memo->text().contains("28 (0x1C)"));
        m_Form.Edit_IRC_Name->setText("Pins");
        emit m_Form.Edit_IRC_Name->textEdited("Pins");
        m_Form.Cmb_SaveRestore->setCurrentIndex(1);
        emit m_Form.Cmb_SaveRestore->activated(1);
        Choose(0);
        EXPECT_EQ(m_Form.Edit_IRC_Name->text(), "INT0_Interrupt");
        EXPECT_EQ(m_Form.Cmb_SaveRestore->currentIndex(), 0);
        m_Form.But_OK->click();
    });
    EXPECT_EQ(Selected("Corvo01"), "TM0_Interrupt 0,Pins 1");
    EXPECT_EQ(Selected("Corvo07"), "");

    Show("Corvo01", [&] {
        EXPECT_EQ(Root()->child(6)->checkState(0), Qt::Checked);
        Root()->child(2)->setCheckState(0, Qt::Unchecked);
        m_Form.But_OK->click();
    });
    EXPECT_EQ(Selected("Corvo01"), "Pins 1");

    Show("Corvo07", [&] {
        EXPECT_EQ(Root()->childCount(), 4);
        EXPECT_EQ(m_Form.Edit_AutoSave->text(), "Auto Saving Function : W, STATUS");
        m_Dialogs.Answer("No item had been selected", mrOk);
        m_Form.setResult(mrNone);
        m_Form.But_OK->click();
        EXPECT_EQ(m_Form.result(), mrNone);
        Root()->setCheckState(0, Qt::Checked); // selects all interrupts
        m_Form.But_OK->click();
    });
    EXPECT_EQ(m_Form.SelectedItems("Corvo07").size(), 4u);
    Show("Corvo07", [&] { m_Form.But_Cancel->click(); });
    EXPECT_EQ(Selected("Corvo07"), "");
    EXPECT_TRUE(m_Dialogs.Finished());
}

TEST_F(InterruptFun, CheckedInterruptBecomesCurrent) {
    Show("Corvo01", [&] {
        QTreeWidget &tree = *m_Form.TreeView_IRC;
        const QRect row = tree.visualItemRect(Root()->child(3));
        QTest::mouseClick(tree.viewport(), Qt::LeftButton, {}, {row.left() + 8, row.center().y()});
        ASSERT_EQ(Root()->child(3)->checkState(0), Qt::Checked);
        QTest::keyClicks(m_Form.Edit_IRC_Name, "_3");
        m_Form.But_OK->click();
    });
    EXPECT_EQ(Selected("Corvo01"), "TM1_Interrupt_3 0");
}

TEST_F(InterruptFun, ChipWithoutDescriptionHasNoInterrupts) {
    Show("Corvo01", [&] {
        Tick(0);
        m_Form.But_OK->click();
    });
    Show("Corvo99", [&] {
        EXPECT_EQ(Root()->childCount(), 0);
        EXPECT_EQ(m_Form.IRC_Memo->text(), "");
        m_Dialogs.Answer("No item had been selected", mrOk);
        m_Form.But_OK->click();
    });
    EXPECT_TRUE(m_Dialogs.Finished());
}

TEST_F(InterruptFun, ShowsItsTextsInThreeLanguages) {
    const QStringList titles{"Interrupt Function", "中断函数", "中斷函式"};
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage)
        Show("Corvo01", [&] {
            EXPECT_EQ(m_Form.windowTitle(), titles[g_iLanguage]);
            Tick(1);
            SavePicture(m_Form, "InterruptFun-" + QString::number(g_iLanguage));
        });
}

} // namespace
