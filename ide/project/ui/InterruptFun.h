#pragma once

#include "ide/project/InterruptTable.h"
#include "platform/controls/Form.h"

class QComboBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QTreeWidget;

// The user picks the interrupts of a chip for which a new C project gets functions.
class TFrm_InterruptFun : public TForm {
    Q_OBJECT
public:
    TFrm_InterruptFun();
    void SetChipName(const QString &chip); // before showing; another chip begins without choices
    void ResetSelection();                 // the next showing begins without choices

    // The chip's interrupts that the user has confirmed; none while the choices belong to another chip.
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

    void reject() override; // forgets the choices

protected:
    void FormShow() override;

private:
    void LoadIcFile(const QString &path);
    void ShowInterruptTree();
    void ShowItemDetails();
    void ShowSaveRestore();
    void But_OKClick();
    TIRCItem *CurrentItem();

    QString m_asChipName; // whose interrupts m_Table has
    TInterruptTable m_Table;
};
extern TFrm_InterruptFun *Frm_InterruptFun;
