#pragma once

#include "ide/build/Librarian.h"
#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;
class TBuildHost;
class TProjectManager;

// A window in which the user can see, add and delete the members of a library.
class TForm_MakeLibrary : public TForm {
    Q_OBJECT
public:
    TForm_MakeLibrary();
    // Shows the window until the user closes it. The project determines which librarian is used. If "project"
    // is null, the chip maker's librarian is used.
    void ShowLibrary(TBuildHost &host, const TProjectManager *project);

    QLabel *Label_LibraryFileName, *Label_LibraryContentList;
    QLineEdit *Edit_LibraryFileName;
    QListWidget *ListBox_LibraryContentList;
    QPushButton *Button_Browse, *Button_Add, *Button_Delete;

protected:
    void FormShow() override;

private:
    QString Library() const;
    TLibrarian Librarian() const;
    void ListLibrary();
    void SelectMember(int row); // selects the last member if "row" is too large
    void Button_BrowseClick();
    void Button_AddClick();
    void Button_DeleteClick();

    TBuildHost *m_pHost = nullptr;               // null while the window is closed
    const TProjectManager *m_pProject = nullptr; // null if no project is open
};
extern TForm_MakeLibrary *Form_MakeLibrary;
