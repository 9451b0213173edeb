// Part of TForm_ProjectSettingsWindowKelpA: the page with the include and library folders.

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/project/ProjectManager.h"
#include "ide/project/ui/Directories.h"
#include "platform/controls/PlainToolTip.h"

#include <QDir>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

void TForm_ProjectSettingsWindowKelpA::CreateDirectoriesPage() {
    TabSheet_Directories = new QWidget;
    GroupBox_Directories = new QGroupBox;
    Label_IncludePath = new QLabel;
    Edit_IncludePath = new QLineEdit;
    Button_IncludePathBrowser = new QPushButton("...");
    Label_LibraryPath = new QLabel;
    Edit_LibraryPath = new QLineEdit;
    Button_LibraryPathBrowser = new QPushButton("...");

    auto *grid = new QGridLayout(GroupBox_Directories);
    int row = 0;
    for (const auto &[label, edit, browser] :
         {std::tuple(Label_IncludePath, Edit_IncludePath, Button_IncludePathBrowser),
          std::tuple(Label_LibraryPath, Edit_LibraryPath, Button_LibraryPathBrowser)}) {
        edit->setReadOnly(true);
        grid->addWidget(label, row, 0);
        grid->addWidget(edit, row, 1);
        grid->addWidget(browser, row++, 2);
    }
    auto *rows = new QVBoxLayout(TabSheet_Directories);
    rows->addWidget(GroupBox_Directories);
    rows->addStretch();

    connect(Button_IncludePathBrowser, &QPushButton::clicked, this,
            [this] { EditFolders(m_Context.Project->m_HeaderPath); });
    connect(Button_LibraryPathBrowser, &QPushButton::clicked, this,
            [this] { EditFolders(m_Context.Project->m_LibPath); });
}

static QStringList FullPaths(const TProjectManager &project, const QStringList &entries) {
    QStringList folders;
    for (const QString &entry : entries)
        folders << project.AbsolutePath(entry);
    return folders;
}

static void ShowFolders(QLineEdit &edit, const QStringList &folders) {
    QString text;
    for (const QString &folder : folders)
        text += QDir::toNativeSeparators(folder) + ";";
    edit.setText(text);
    edit.setCursorPosition(0);
    edit.setToolTip(PlainToolTip(text.chopped(text.isEmpty() ? 0 : 1).replace(";", "\n")));
}

void TForm_ProjectSettingsWindowKelpA::TabSheet_DirectoriesShow() {
    const TProjectManager &project = *m_Context.Project;
    ShowFolders(*Edit_IncludePath, FullPaths(project, project.m_HeaderPath));
    ShowFolders(*Edit_LibraryPath, FullPaths(project, project.m_LibPath));
}

void TForm_ProjectSettingsWindowKelpA::EditFolders(TDataList &entries) {
    const TProjectManager &project = *m_Context.Project;
    QStringList folders = FullPaths(project, entries);
    if (!Form_Directories->Edit(folders)) return;
    entries.clear();
    for (const QString &folder : folders)
        entries << project.EntryOf(folder);
    TabSheet_DirectoriesShow();
}
