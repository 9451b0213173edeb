#pragma once

#include "platform/controls/Form.h"

class QPushButton;

// The frame of a list of updates. Whoever shows it adds the items and the buttons.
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
