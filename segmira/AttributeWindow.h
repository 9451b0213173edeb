#pragma once

#include "segmira/LcdMemory.h"
#include "segmira/PanelSettings.h"
#include "segmira/Patterns.h"

#include <QDialog>

class QComboBox;
class QLineEdit;
class QRadioButton;
class QTreeWidget;

// Beside the panel: the lines of the selected component, where the pictures of new ones come from, and the
// bytes of the LCD's memory.
class TAttributeWindow : public QDialog {
    Q_OBJECT
public:
    TAttributeWindow(QWidget *editor, TPanelSettings &settings);

    void SetChip(const LcdChipInfo &chip, const TLcdMemory &memory);
    void ShowMemory(const TLcdMemory &memory);
    void ShowLines(int seg, int com);
    void EditLines(); // the user types them now
    void AllowLines(bool allow);
    void ShowPatterns(const std::vector<TPattern> &patterns, int current);
    bool WantsBitmapFile() const;
    void StoreColumnWidths();

    void accept() override { Leave(); }
    void reject() override { Leave(); }

signals:
    void LinesTyped(int seg, int com);
    void PatternChosen(int pattern);
    void PatternFileWanted();
    void Hidden();

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void Leave();
    void ReadLines();
    void FillMemory();
    void SwitchNotation(int column);
    void FitColumns();

    TPanelSettings &m_Settings;
    LcdChipInfo m_Chip{};
    TLcdMemory m_Memory{};
    QLineEdit *m_pSeg, *m_pCom;
    QRadioButton *m_pPatternSource, *m_pBitmapSource;
    QComboBox *m_pPatterns;
    QTreeWidget *m_pMemory;
};
