#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QPushButton;

// Asks for the name of a watch.
class TWatchVarDlg : public TForm {
    Q_OBJECT
public:
    TWatchVarDlg();
    void SetTexts(const QString &name, const QString &value); // for the next showing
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
