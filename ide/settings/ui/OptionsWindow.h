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

// The options of the IDE. With OK the font, the tab width and the timer's interval are in their globals and
// the menu has its keys. Colours change at once.
class TForm_OptionsWindow : public TForm {
    Q_OBJECT
public:
    TForm_OptionsWindow();

    // The user's own colours; editor pages use these highlighters while they are switched on.
    TSynGeneralSyn SynGeneralSyn_EditorKeywordForASM;
    TSynCppSyn SynCppSyn_EditorKeywordForC;
    void GetUserDefineColorFont();                            // from the colour files
    [[nodiscard]] QStringList SetUserDefineColorFont() const; // into them; gives those that cannot be written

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
    void UserStyleChanged(bool on); // whether the user's colours are wanted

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
