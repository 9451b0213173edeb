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

// The page for the colours and font styles of a syntax highlighter, with a sample text. Changes are visible
// immediately in all editors that use the highlighter.
class TAttributePage : public QWidget {
    Q_OBJECT
public:
    TAttributePage(TSynCustomHighlighter &highlighter, const QString &sample);
    void ShowLanguage(int firstEntry); // firstEntry: index of the page's first text in GetLangOptionsDialog()
    void ShowAttribute();              // shows the colours and styles of the selected attribute

    QListWidget *ListBox_Attribution;
    QLabel *Label_ForeGround, *Label_BackGround;
    QFrame *ForColor, *BackColor;
    QPushButton *Button_ForeGroundColor, *Button_BackGroundColor;
    QCheckBox *CheckBox_Bold, *CheckBox_Italic, *CheckBox_Underline, *CheckBox_StrikeOut;
    TSynEdit *SynEdit_Attribution;

signals:
    void Changed(); // the user has changed a colour or style

private:
    TSynHighlighterAttributes *Selected() const;
    void ChooseColor(bool isBackground);
    void StyleClicked();

    TSynCustomHighlighter &m_Highlighter;
};
