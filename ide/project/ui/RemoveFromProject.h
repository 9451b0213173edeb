#pragma once

#include "platform/controls/Form.h"

class QPushButton;
class QTreeWidget;

// Asks which file should be removed from the project.
class TForm_RemoveFromProject : public TForm {
    Q_OBJECT
public:
    TForm_RemoveFromProject();
    // Shows the entries of the project. Returns the entry that the user has chosen, or "" if he cancels.
    QString Ask(const QStringList &entries, const QString &selected = {});

    QTreeWidget *StringGrid_Project;
    QPushButton *Button_OK, *Button_Cancel;

protected:
    void FormShow() override;
};
extern TForm_RemoveFromProject *Form_RemoveFromProject;
