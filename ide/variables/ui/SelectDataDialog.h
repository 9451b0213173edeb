#pragma once

#include "platform/controls/Form.h"

class QCheckBox;
class QPushButton;
class TVirtualNode;
class TVirtualStringTree;

// A row of the dialog.
struct DBG_EQUWATCH_TREEDATA {
    QString Name, Address, HexValue;
};

// A dialog in which the user ticks data items in a list.
class TForm_SelectDataDialog : public TForm {
    Q_OBJECT
public:
    TForm_SelectDataDialog();
    void SetRows(const QList<DBG_EQUWATCH_TREEDATA> &rows); // at first, no row is ticked
    QStringList CheckedNames() const;

    TVirtualStringTree *VirtualStringTreeSelect;
    QCheckBox *CheckBoxSelectAll;
    QPushButton *ButtonSelectOK, *ButtonStctctCancel;

protected:
    void FormShow() override;

private:
    void CheckBoxSelectAllClick();
};
extern TForm_SelectDataDialog *Form_SelectDataDialog;
