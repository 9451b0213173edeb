#pragma once

#include "segmira/LcdMemory.h"
#include "segmira/PanelSettings.h"
#include "segmira/Patterns.h"

#include <QDialog>

class QComboBox;
class QLineEdit;
class QRadioButton;
class QTreeWidget;

// A window next to the editor window. It shows the SEG and COM lines of the selected component, the patterns
// for new components, and the content of the LCD memory.
class TAttributeWindow : public QDialog {
    Q_OBJECT
public:
    TAttributeWindow(QWidget *editor, TPanelSettings &settings);

    void SetChip(const LcdChipInfo &chip, const TLcdMemory &memory);
    void ShowMemory(const TLcdMemory &memory);
    void ShowLines(int seg, int com);
    void EditLines(); // opens the window and moves the keyboard focus to the SEG line
    void EnableLines(bool enable);
    void ShowPatterns(const std::vector<TPattern> &patterns, int current);
    bool WantsBitmapFile() const; // true if new components get a picture from a .bmp file, not a pattern
    void StoreColumnWidths();

    void accept() override { Leave(); }
    void reject() override { Leave(); }

signals:
    void LinesEdited(int seg, int com);
    void PatternChosen(int pattern);
    void PatternFileRequested();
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
    QByteArray m_Geometry; // position and size when the window was last hidden
};
