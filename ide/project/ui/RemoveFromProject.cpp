#include "ide/project/ui/RemoveFromProject.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/Paths.h"

#include <QDir>
#include <QHash>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>

#include <algorithm>

TForm_RemoveFromProject *Form_RemoveFromProject = nullptr;

TForm_RemoveFromProject::TForm_RemoveFromProject()
    : StringGrid_Project(new QTreeWidget), Button_OK(new QPushButton), Button_Cancel(new QPushButton) {
    StringGrid_Project->setRootIsDecorated(false);
    StringGrid_Project->setMinimumSize(380, 260);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(StringGrid_Project);
    rows->addLayout(OkCancelRow(*this, Button_OK, Button_Cancel));
}

QString TForm_RemoveFromProject::Ask(const QStringList &entries, const QString &selected) {
    StringGrid_Project->clear();
    QHash<QString, int> uses;
    for (const QString &entry : entries)
        ++uses[FileNameOf(entry).toLower()];
    for (const QString &entry : entries) {
        const QString name = FileNameOf(entry);
        const bool isUnique = uses[name.toLower()] == 1; // otherwise, show the path, too
        new QTreeWidgetItem(StringGrid_Project, {isUnique ? name : QDir::toNativeSeparators(entry)});
    }
    const int row = std::max(0, int(entries.indexOf(selected)));
    StringGrid_Project->setCurrentItem(StringGrid_Project->topLevelItem(row));
    if (ShowModal() != mrOk) return {};
    return entries.value(StringGrid_Project->indexOfTopLevelItem(StringGrid_Project->currentItem()));
}

void TForm_RemoveFromProject::FormShow() {
    ShowTexts(GetLangRemoveFromProjectDialog, {this, nullptr, Button_OK, Button_Cancel});
    StringGrid_Project->setHeaderLabel(GetLangRemoveFromProjectDialog(g_iLanguage, 1));
    StringGrid_Project->setAccessibleName(GetLangRemoveFromProjectDialog(g_iLanguage, 1));
    StringGrid_Project->setFocus();
    Button_OK->setDefault(true);
}
