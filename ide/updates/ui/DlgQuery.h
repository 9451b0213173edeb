#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QPushButton;

// Asks whether a downloaded program is started or saved, and where to.
class TDlgQuery : public TForm {
    Q_OBJECT
public:
    TDlgQuery();

    enum TChoice { Nothing = -1, Saved = 0, Execute = 1, Cancelled = 3 };
    TChoice Choice = Nothing; // of the last showing
    QString FileName;         // proposed to the user; then where to save
    QString InitialFolder;

    QLabel *Label1, *Label2, *Label3;
    QPushButton *ButExecute, *ButSaveAs, *ButCancel;

protected:
    void FormShow() override;

private:
    void Choose(TChoice choice);
    void ButSaveAsClick();
};
extern TDlgQuery *DlgQuery;
