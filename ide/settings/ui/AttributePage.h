#pragma once

#include <QWidget>

class QCheckBox;
class QFrame;
class QLabel;
class QListWidget;
class QPushButton;
class TSynCustomHighlighter;
class TSynEdit;
class TSynHighlighterAttributes;

// Colours and font styles of a highlighter's attributes, with a sample. Each change shows at once wherever
// the highlighter is used.
class TAttributePage : public QWidget {
    Q_OBJECT
public:
    TAttributePage(TSynCustomHighlighter &highlighter, const QString &sample);
    void ShowLanguage(int firstEntry); // of the options dialog's texts
    void ShowAttribute();              // the selected one

    QListWidget *ListBox_Attribution;
    QLabel *Label_ForeGround, *Label_BackGround;
    QFrame *ForColor, *BackColor;
    QPushButton *Button_ForeGroundColor, *Button_BackGroundColor;
    QCheckBox *CheckBox_Bold, *CheckBox_Italic, *CheckBox_Underline, *CheckBox_StrikeOut;
    TSynEdit *SynEdit_Attribution;

signals:
    void Changed(); // by the user

private:
    TSynHighlighterAttributes *Selected() const;
    void ChooseColor(bool isBackground);
    void StyleClicked();

    TSynCustomHighlighter &m_Highlighter;
};
