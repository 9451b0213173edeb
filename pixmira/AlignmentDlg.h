#pragma once

#include "pixmira/LcdPanel.h"
#include "platform/controls/Form.h"

class TRadioGroup;

// Asks the user how to align the selected items.
class TAlignmentDlg : public TForm {
    Q_OBJECT
public:
    explicit TAlignmentDlg(QWidget *parent);
    THorizontalAlign Horizontal() const;
    TVerticalAlign Vertical() const;

    TRadioGroup *HorizontalGroup, *VerticalGroup;

protected:
    void FormShow() override;
};
