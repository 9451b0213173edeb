#pragma once

#include "ide/build/Librarian.h"
#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;
class TBuildHost;
class TProjectManager;

// Shows what an object library holds; adds and deletes members.
class TForm_MakeLibrary : public TForm {
    Q_OBJECT
public:
    TForm_MakeLibrary();
    // Until the user closes the window; the project decides about the librarian, if one is open.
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
    void SelectMember(int row); // at most the last one
    void Button_BrowseClick();
    void Button_AddClick();
    void Button_DeleteClick();

    TBuildHost *m_pHost = nullptr; // while the window is shown
    const TProjectManager *m_pProject = nullptr;
};
extern TForm_MakeLibrary *Form_MakeLibrary;
