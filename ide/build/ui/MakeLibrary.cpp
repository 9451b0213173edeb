#include "ide/build/ui/MakeLibrary.h"

#include "ide/build/BuildHost.h"
#include "ide/build/BuildVariant.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/Paths.h"
#include "platform/controls/PlainToolTip.h"

#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

TForm_MakeLibrary *Form_MakeLibrary = nullptr;

TForm_MakeLibrary::TForm_MakeLibrary()
    : Label_LibraryFileName(new QLabel), Label_LibraryContentList(new QLabel),
      Edit_LibraryFileName(new QLineEdit), ListBox_LibraryContentList(new QListWidget),
      Button_Browse(new QPushButton), Button_Add(new QPushButton), Button_Delete(new QPushButton) {
    ListBox_LibraryContentList->setSelectionMode(QAbstractItemView::ExtendedSelection);
    ListBox_LibraryContentList->setMinimumSize(460, 137);
    for (QPushButton *button : {Button_Browse, Button_Add, Button_Delete})
        button->setAutoDefault(false); // Enter in the name box must not press a button

    auto *grid = new QGridLayout(this);
    grid->addWidget(Label_LibraryFileName, 0, 0);
    grid->addWidget(Edit_LibraryFileName, 1, 0);
    grid->addWidget(Button_Browse, 1, 1);
    grid->addWidget(Label_LibraryContentList, 2, 0);
    grid->addWidget(ListBox_LibraryContentList, 3, 0, 3, 1);
    grid->addWidget(Button_Add, 3, 1);
    grid->addWidget(Button_Delete, 4, 1);
    grid->setRowStretch(5, 1);

    connect(Edit_LibraryFileName, &QLineEdit::textChanged, this, &TForm_MakeLibrary::ListLibrary);
    connect(Button_Browse, &QPushButton::clicked, this, &TForm_MakeLibrary::Button_BrowseClick);
    connect(Button_Add, &QPushButton::clicked, this, &TForm_MakeLibrary::Button_AddClick);
    connect(Button_Delete, &QPushButton::clicked, this, &TForm_MakeLibrary::Button_DeleteClick);
}

void TForm_MakeLibrary::ShowLibrary(TBuildHost &host, const TProjectManager *project) {
    Edit_LibraryFileName->setText(project ? QDir::toNativeSeparators(LibraryOf(*project)) : QString());
    m_pHost = &host;
    m_pProject = project;
    ListLibrary();
    ShowModal();
    m_pHost = nullptr;
    m_pProject = nullptr;
}

TLibrarian TForm_MakeLibrary::Librarian() const {
    return m_pProject ? LibrarianOf(*m_pHost, *m_pProject) : TLibrarian(*m_pHost);
}

void TForm_MakeLibrary::FormShow() {
    TLanguageCategory texts = [](quint32 language, int index) {
        return GetLangMakeLibraryDialog(language, index, {});
    };
    if (m_pProject && UsesExternalCompiler(*m_pProject))
        texts = [](quint32 language, int index) { return GetLangMakeLibraryDialog(language, index, "PICC"); };
    ShowTexts(texts, {this, Label_LibraryFileName, Button_Browse, Label_LibraryContentList, Button_Add,
                      Button_Delete});
}

QString TForm_MakeLibrary::Library() const {
    return QDir::fromNativeSeparators(Edit_LibraryFileName->text().trimmed());
}

void TForm_MakeLibrary::ListLibrary() {
    ListBox_LibraryContentList->clear();
    if (!m_pHost || !QFileInfo(Library()).isFile()) return;
    for (const QString &member : Librarian().ListLibrary(Library()).value_or(QStringList())) {
        ListBox_LibraryContentList->addItem(member);
        ListBox_LibraryContentList->item(ListBox_LibraryContentList->count() - 1)
            ->setToolTip(PlainToolTip(member));
    }
}

void TForm_MakeLibrary::SelectMember(int row) {
    ListBox_LibraryContentList->setCurrentRow(std::min(row, ListBox_LibraryContentList->count() - 1));
}

void TForm_MakeLibrary::Button_BrowseClick() {
    const QString path =
        AskForFile({.Folder = FolderOf(Library()), .Filters = Librarian().Kind().LibraryFilter});
    if (!path.isEmpty()) Edit_LibraryFileName->setText(QDir::toNativeSeparators(path));
}

void TForm_MakeLibrary::Button_AddClick() {
    if (FileNameOf(Library()).isEmpty()) return m_pHost->ShowMessage("Please input library file name.");
    const QStringList objects = TDialogs::Current().AskForFiles({.Folder = FolderOf(Library()),
                                                                 .Filters = Librarian().Kind().MemberFilter,
                                                                 .Kind = TFileQuestion::OpenFiles});
    if (objects.isEmpty()) return;
    const bool isAdded = Librarian().CreateLibrary(Library(), objects);
    m_pHost->ShowMessage(isAdded ? "Files already added to library." : "Fail to add files to library.");
    ListLibrary();
    SelectMember(ListBox_LibraryContentList->count());
}

void TForm_MakeLibrary::Button_DeleteClick() {
    const int row = ListBox_LibraryContentList->currentRow();
    const QStringList extensions = Librarian().Kind().MemberExtensions;
    QStringList members;
    for (const QListWidgetItem *item : ListBox_LibraryContentList->selectedItems())
        if (extensions.contains(ExtensionOf(item->text()).toLower())) members << item->text();
    if (members.isEmpty()) return;
    const bool isDeleted = Librarian().DeleteMembers(Library(), members);
    m_pHost->ShowMessage(isDeleted ? "Files already deleted from library."
                                   : "Fail to delete file from library.");
    ListLibrary();
    SelectMember(row);
}
