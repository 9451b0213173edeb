#pragma once

#include "ide/editor/ui/SearchBox.h"
#include "platform/controls/Form.h"

class QCheckBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QRadioButton;

// Asks for a text to find and its replacement. Remembers the texts and options.
class TForm_FindAndReplaceWindow : public TForm {
    Q_OBJECT
public:
    TForm_FindAndReplaceWindow();
    // ShowModal() returns one of these values or mrCancel.
    enum { FindNext = mrIgnore, Replace = mrOk, ReplaceAll = mrAll };

    QLabel *Label_FindAndReplaceTextToFind, *Label_FindAndReplaceTextToReplace;
    TSearchBox *ComboBox_FindAndReplaceTextToFind;
    QLineEdit *Edit_FindAndReplaceTextToReplace;
    QGroupBox *GroupBox_FindAndReplaceOptions, *GroupBox_FindAndReplaceDirection,
        *GroupBox_FindAndReplaceScope, *GroupBox_FindAndReplaceOrigin;
    QCheckBox *CheckBox_FindAndReplaceCaseSensitive, *CheckBox_FindAndReplaceWholeWord,
        *CheckBox_FindAndReplacePromptOnReplace;
    QRadioButton *RadioButton_FindAndReplaceForward, *RadioButton_FindAndReplaceBackward;
    QRadioButton *RadioButton_FindAndReplaceGolbal, *RadioButton_FindAndReplaceSelectedText;
    QRadioButton *RadioButton_FindAndReplaceFromCursor, *RadioButton_FindAndReplaceEntireScope;
    QPushButton *Button_FindAndReplaceFindNext, *Button_FindAndReplaceReplace,
        *Button_FindAndReplaceReplaceAll, *Button_FindAndReplaceCancel;

protected:
    void FormShow() override;

private:
    QPushButton *NewButton(int result);
    void RememberText();
};
extern TForm_FindAndReplaceWindow *Form_FindAndReplaceWindow;
