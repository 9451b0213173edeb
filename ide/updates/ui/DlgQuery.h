#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QPushButton;

// Asks the user whether to start or save a downloaded program, and where to save it. No command of the IDE
// shows this dialog: Netfresh, which downloads files, has its own dialog.
class TDlgQuery : public TForm {
    Q_OBJECT
public:
    TDlgQuery();

    enum TChoice { Nothing = -1, Saved = 0, Execute = 1, Cancelled = 3 };
    TChoice Choice = Nothing; // the user's last choice; Nothing if he closed the dialog
    QString FileName;         // pass the suggested name; afterwards, this is the chosen path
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
