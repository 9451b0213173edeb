#pragma once

#include "platform/controls/Form.h"

class QLabel;
class QLineEdit;
class QListWidget;
class QPushButton;

// A dialog in which the user chooses the assembler symbols that a view shows, and their order.
class TForm_EQUWatchSelectData : public TForm {
    Q_OBJECT
public:
    TForm_EQUWatchSelectData();
    void SetCodeDefinedList(const QStringList &names); // all symbols that exist
    void SetSelectedList(const QStringList &names);
    QStringList SelectedList() const;

    QLabel *Label_CodeDefined, *Label_Selected;
    QLineEdit *Edit_Find;
    QListWidget *ListBox_CodeDefined, *ListBox_Selected;
    QPushButton *Button_Find, *Button_Add, *Button_AddAll, *Button_Remove, *Button_RemoveAll, *Button_OK,
        *Button_Cancel;

protected:
    void FormShow() override;
    bool FormShortCut(const QKeyEvent &key) override;

private:
    void Append(const QString &name);
    void Add(const QStringList &names);
    void Button_AddClick();
    void Button_AddAllClick();
    void Button_RemoveClick();
    void Button_FindClick();
};
extern TForm_EQUWatchSelectData *Form_EQUWatchSelectData;
