#pragma once

#include "platform/controls/Form.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynGeneralSyn.h"

class QCheckBox;
class QComboBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QSpinBox;
class QTabWidget;
class TAttributePage;
class TKeyAssignmentsPage;

// The window for the options of the IDE. OK writes the font, the tab width and the timer interval to their
// global variables, and applies the shortcuts to the menu. Colours change immediately, and Cancel does not
// restore the old colours.
class TForm_OptionsWindow : public TForm {
    Q_OBJECT
public:
    TForm_OptionsWindow();

    // Highlighters with the user's colours. Editors use them if m_bUseUserDefineEditorStyle is set.
    TSynGeneralSyn SynGeneralSyn_EditorKeywordForASM;
    TSynCppSyn SynCppSyn_EditorKeywordForC;
    void GetUserDefineColorFont(); // reads the colour files
    // Writes the colour files. Returns the paths of the files that could not be written.
    [[nodiscard]] QStringList SetUserDefineColorFont() const;

    void ShowCPage(bool show);

    QTabWidget *PageControl_OptionsWindow;
    QWidget *TabSheet_EditorOptions, *TabSheet_DebugOptions;
    TAttributePage *TabSheet_EditorKeywordASM, *TabSheet_EditorKeywordC;
    TKeyAssignmentsPage *TabSheet_KeyAssignments;

    QGroupBox *GroupBox_FontOptions, *GroupBox_OtherOptions;
    QLabel *Label_TabStops, *Label_EditorFont, *Label_FontSize, *Label_DebugOptionsTimer;
    QSpinBox *Edit_TabStop;
    QComboBox *ComboBox_EditorFont, *ComboBox_FontSize;
    QCheckBox *CheckBox_AutoOpenProject, *CheckBox_CodeCompletion;
    QLineEdit *Edit_DebugOptionsTimer;
    QPushButton *Button_Default, *Button_OK, *Button_Cancel;

signals:
    void UserStyleChanged(bool on); // on: editors should use the user's colours

protected:
    void FormShow() override;
    bool FormShortCut(const QKeyEvent &key) override;

private:
    void CreateEditorPage();
    void CreateDebugPage();
    void SetLanguage();
    void FillEditorFonts();
    void FillFontSizes(int wanted);
    void Button_OKClick();
    void Button_DefaultClick();
};
extern TForm_OptionsWindow *Form_OptionsWindow;
