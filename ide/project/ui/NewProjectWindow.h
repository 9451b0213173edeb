#pragma once

#include "ide/project/ChipList.h"
#include "ide/project/NewProject.h"
#include "platform/controls/Form.h"

class QCheckBox;
class QComboBox;
class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;
class QRadioButton;

// The wizard for a new project or library. It does not write any files. If ShowModal() returns mrOk,
// m_NewProject contains the user's entries, and the user has agreed to replace any existing project file.
class TForm_NewProjectWindow : public TForm {
    Q_OBJECT
public:
    TForm_NewProjectWindow();
    void SetBrand(const TUiProcess &ui); // call this before the window is shown for the first time
    void SetProjectMode(bool project) { m_ProjectMode = project; } // false: a new library

    TNewProject m_NewProject;
    TChipList m_ChipList;

    QComboBox *ComboBox_ChipCategory;
    QLineEdit *EditSearch;
    QListWidget *ICList;
    QLabel *Label_ChipCategory, *Label1;
    QListWidget *ICDescription;
    QLabel *Label_NewProjectSelectProjectType;
    QRadioButton *RadioButton_ASM, *RadioButton_C;
    QLabel *Label_NewProjectName;
    QLineEdit *Edit_NewProjectName;
    QLabel *Label_NewProjectLocation;
    QLineEdit *Edit_NewProjectLocation;
    QPushButton *Button_NewProjectBrowseLocation;
    QCheckBox *CheckBox_CreateProjectFolder;
    QLabel *Label_NewProjectFolder;
    QLineEdit *Edit_NewProjectFolderShow;
    QCheckBox *Chk_MainFunction;
    QLabel *Lab_FileName;
    QLineEdit *Edit_FileName;
    QPushButton *But_MainFile;
    QCheckBox *Chk_InterruptFunction;
    QPushButton *But_Detail, *Button_NewProjectOK, *Button_NewProjectCancel;

protected:
    void FormShow() override;
    bool FormShortCut(const QKeyEvent &key) override;

private:
    void LayOut();
    void Connect();
    void ShowLanguage();
    void ComboBox_ChipCategoryChange();
    void EditSearchChange();
    void ListChips(const QString &search);
    void ICListClick();
    void ProjectTypeChange();
    void LocationEdited(const QString &text);
    void ShowFolder();
    void UpdateOptions(); // enables or hides the options for the main file and its interrupt functions
    void Button_NewProjectBrowseLocationClick();
    void But_MainFileClick();
    void But_DetailClick();
    void Button_NewProjectOKClick();
    QString SelectedChip() const;
    TNewProject Entered() const;
    QWidget *ControlForError(int error) const;

    TUiProcess m_Ui;
    bool m_ProjectMode = true;
};
extern TForm_NewProjectWindow *Form_NewProjectWindow;
