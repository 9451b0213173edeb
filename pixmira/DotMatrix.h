#pragma once

#include "pixmira/LcdPanel.h"
#include "platform/controls/Form.h"

class QComboBox;
class QLineEdit;
class TRadioGroup;

// Asks the user for the COM and SEG lines, the directions and the gap of a dot matrix.
class TFrm_DotMatrix : public TForm {
    Q_OBJECT
public:
    explicit TFrm_DotMatrix(QWidget *parent);
    void SetCounts(int com, int seg); // how many COM and SEG lines the chip has
    TDotMatrix GetValues() const;

    QComboBox *Seg_MinValue, *Seg_MaxValue, *Com_MinValue, *Com_MaxValue;
    TRadioGroup *SegSelection, *ComSelection;
    QLineEdit *Gap_Val;

    void accept() override;

protected:
    void FormShow() override;

private:
    void SegSelectionClick();

    int m_ComCount = 0, m_SegCount = 0;
};
