#pragma once

#include "ide/editor/ui/SearchBox.h"
#include "platform/controls/Form.h"

class QCheckBox;
class QGroupBox;
class QLabel;
class QPushButton;
class QRadioButton;
class QTabWidget;

// Asks for a text to find in the active page or in several files. Remembers the texts and options.
class TForm_FindWindow : public TForm {
    Q_OBJECT
public:
    TForm_FindWindow();

    QTabWidget *PageControl_FindWindow;
    QPushButton *Button_FindOK, *Button_FindCancel;

    QWidget *TabSheet_Find;
    QLabel *Label_FindTextToFind;
    TSearchBox *ComboBox_FindTextToFind;
    QGroupBox *GroupBox_FindOptions, *GroupBox_FindDirection, *GroupBox_FindScope, *GroupBox_FindOrigin;
    QCheckBox *CheckBox_FindCaseSensitive, *CheckBox_FindMatchWholeWord;
    QRadioButton *RadioButton_FindForward, *RadioButton_FindBackward;
    QRadioButton *RadioButton_FindGolbal, *RadioButton_FindSelectedText;
    QRadioButton *RadioButton_FindFromCursor, *RadioButton_FindEntireScope;

    QWidget *TabSheet_FindInProject;
    QLabel *Label_FindInProjectTextToFind;
    TSearchBox *ComboBox_FindInProjectTextToFind;
    QGroupBox *GroupBox_FindInProjectOptions, *GroupBox_FindInProjectWhere;
    QCheckBox *CheckBox_FindInProjectCaseSensitive, *CheckBox_FindInProjectMatchWholeWord;
    QRadioButton *RadioButton_FindInProjectFilesInProject, *RadioButton_FindInProjectOpenFiles;

protected:
    void FormShow() override;

private:
    void CreateFindPage();
    void CreateFindInProjectPage();
    void FocusText();
    void Button_FindOKClick();

    // The last four different texts that the user has searched for, newest first. Unused entries are "". If
    // the user searches for a text again, its position does not change.
    QStringList m_FindTexts, m_FindInProjectTexts;
};
extern TForm_FindWindow *Form_FindWindow;
