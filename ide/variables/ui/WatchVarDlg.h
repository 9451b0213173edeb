#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QPushButton;

// A dialog for entering the name of a variable to watch.
class TWatchVarDlg : public TForm {
    Q_OBJECT
public:
    TWatchVarDlg();
    void SetTexts(const QString &name, const QString &value); // call this before ShowModal()
    QString GetText() const;

    QLabel *Lab_Var, *Lab_value;
    QLineEdit *Var_name, *Var_value;
    QPushButton *But_OK, *But_Cancel;

protected:
    void FormShow() override;

private:
    void But_OKClick();
};
extern TWatchVarDlg *WatchVarDlg;
