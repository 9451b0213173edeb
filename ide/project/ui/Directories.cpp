#include "ide/project/ui/Directories.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/Paths.h"

#include <QDir>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

TForm_Directories *Form_Directories = nullptr;

TForm_Directories::TForm_Directories()
    : GroupBox_PathList(new QGroupBox("List of paths:")), ListBox_PathList(new QListWidget),
      Label_Path(new QLabel("Path:")), Edit_Path(new QLineEdit), Button_PathBrowser(new QPushButton("...")),
      Button_Add(new QPushButton("&Add")), Button_Delete(new QPushButton("&Delete")),
      Button_OK(new QPushButton("OK")), Button_Cancel(new QPushButton("Cancel")) {
    setWindowTitle("Directories");
    Edit_Path->setReadOnly(true);
    ListBox_PathList->setMinimumSize(420, 180);
    ListBox_PathList->setAccessibleName(GroupBox_PathList->title());

    auto *grid = new QGridLayout(GroupBox_PathList);
    grid->addWidget(ListBox_PathList, 0, 0, 1, 3);
    grid->addWidget(Label_Path, 1, 0);
    grid->addWidget(Edit_Path, 1, 1);
    grid->addWidget(Button_PathBrowser, 1, 2);
    grid->addLayout(ButtonRow({Button_Add, Button_Delete}), 2, 0, 1, 3);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(GroupBox_PathList);
    rows->addLayout(OkCancelRow(*this, Button_OK, Button_Cancel));

    connect(ListBox_PathList, &QListWidget::itemClicked, this,
            [this](QListWidgetItem *line) { Edit_Path->setText(line->text()); });
    connect(Button_PathBrowser, &QPushButton::clicked, this, &TForm_Directories::Button_PathBrowserClick);
    connect(Button_Add, &QPushButton::clicked, this, &TForm_Directories::Button_AddClick);
    connect(Button_Delete, &QPushButton::clicked, this, &TForm_Directories::Button_DeleteClick);
}

bool TForm_Directories::Edit(QStringList &folders) {
    ListBox_PathList->clear();
    for (const QString &folder : folders)
        ListBox_PathList->addItem(QDir::toNativeSeparators(folder));
    Edit_Path->clear();
    Button_OK->setDefault(true);
    Button_OK->setFocus();
    if (ShowModal() != mrOk) return false;
    Button_AddClick(); // the user may have chosen another folder without clicking Add
    folders = Folders();
    return true;
}

QStringList TForm_Directories::Folders() const {
    QStringList folders;
    for (int i = 0; i < ListBox_PathList->count(); ++i)
        folders << QDir::fromNativeSeparators(ListBox_PathList->item(i)->text());
    return folders;
}

void TForm_Directories::Button_PathBrowserClick() {
    const QString folder = AskForFile({GetLangMessage(g_iLanguage, txSelectDirectory),
                                       Edit_Path->text(),
                                       {},
                                       {},
                                       TFileQuestion::PickFolder});
    if (!folder.isEmpty()) Edit_Path->setText(QDir::toNativeSeparators(folder));
}

void TForm_Directories::Button_AddClick() {
    const QString folder = Edit_Path->text().trimmed();
    const auto isFolder = [&](const QString &listed) { return SameFile(listed, folder); };
    if (folder.isEmpty() || std::ranges::any_of(Folders(), isFolder)) return;
    ListBox_PathList->addItem(folder);
    ListBox_PathList->setCurrentRow(ListBox_PathList->count() - 1);
}

void TForm_Directories::Button_DeleteClick() {
    qDeleteAll(ListBox_PathList->selectedItems());
    Edit_Path->clear();
}
