#pragma once

#include "ide/project/InterruptTable.h"
#include "platform/controls/Form.h"

class QComboBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QTreeWidget;

// Lets the user select the interrupts for which a new C project should contain functions.
class TFrm_InterruptFun : public TForm {
    Q_OBJECT
public:
    TFrm_InterruptFun();
    // Call this before the window is shown. If the chip has changed, clears the selection.
    void SetChipName(const QString &chip);
    void ResetSelection();

    // Returns the interrupts that the user has confirmed with OK. The result is empty if he confirmed them
    // for another chip.
    std::vector<TIRCItem> SelectedItems(const QString &chip) const;

    QTreeWidget *TreeView_IRC;
    QLabel *Edit_AutoSave;
    QGroupBox *GroupBox2;
    QLabel *IRC_Memo, *Label2;
    QLineEdit *Edit_IRC_Name;
    QGroupBox *GroupBox1;
    QComboBox *Cmb_SaveRestore;
    QLabel *Memo_SaveData;
    QPushButton *But_OK, *But_Cancel;

    void reject() override; // also clears the selection

protected:
    void FormShow() override;

private:
    void LoadIcFile(const QString &path);
    void ShowInterruptTree();
    void ShowItemDetails();
    void ShowSaveRestore();
    void But_OKClick();
    TIRCItem *CurrentItem();

    QString m_asChipName; // the chip whose interrupts are in m_Table
    TInterruptTable m_Table;
};
extern TFrm_InterruptFun *Frm_InterruptFun;
