#pragma once

#include "platform/controls/Form.h"

class QPushButton;

// An empty dialog for a list of updates. The caller has to add the items and the buttons. At present, no
// command of the IDE uses this dialog.
class TDlgWebUpdateList : public TForm {
    Q_OBJECT
public:
    TDlgWebUpdateList();

    QPushButton *ButOk = nullptr, *ButCancel = nullptr;
    bool IsAccepted = false;

    void reject() override;

protected:
    void FormShow() override;
};
extern TDlgWebUpdateList *DlgWebUpdateList;
