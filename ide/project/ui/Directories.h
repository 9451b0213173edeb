#pragma once

#include "platform/controls/Form.h"

class QGroupBox;
class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;

// Edits one of the project's folder lists.
class TForm_Directories : public TForm {
    Q_OBJECT
public:
    TForm_Directories();
    // Lets the user change the list. If he cancels, returns false and leaves the list unchanged.
    bool Edit(QStringList &folders);

    QGroupBox *GroupBox_PathList;
    QListWidget *ListBox_PathList;
    QLabel *Label_Path;
    QLineEdit *Edit_Path;
    QPushButton *Button_PathBrowser, *Button_Add, *Button_Delete, *Button_OK, *Button_Cancel;

private:
    QStringList Folders() const;
    void Button_PathBrowserClick();
    void Button_AddClick();
    void Button_DeleteClick();
};
extern TForm_Directories *Form_Directories;
