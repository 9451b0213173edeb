#pragma once

#include "platform/controls/Form.h"

class QPushButton;
class QTreeWidget;

// Asks which of the project's files is to leave it.
class TForm_RemoveFromProject : public TForm {
    Q_OBJECT
public:
    TForm_RemoveFromProject();
    // Shows the files by name; gives the entry of the chosen one, or "" when the user cancels.
    QString Ask(const QStringList &entries, const QString &selected = {});

    QTreeWidget *StringGrid_Project;
    QPushButton *Button_OK, *Button_Cancel;

protected:
    void FormShow() override;
};
extern TForm_RemoveFromProject *Form_RemoveFromProject;
