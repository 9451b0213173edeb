#include "ide/project/ui/ProjectTreeCommands.h"

#include "ide/debugger/ui/SourceCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/FileFilters.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/RemoveFromProject.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <QSet>
#include <QShortcut>

void TProjectTreeCommands::BindCommands() {
    using T = TProjectTreeCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_ProjectAddNew, this, &T::MainMenu_ProjectAddNewClick);
    w.Bind(w.MainMenu_ProjectAddExistFiles, this, &T::MainMenu_ProjectAddExistFilesClick);
    w.Bind(w.PopupMenu_Project_AddExistFile, this, &T::MainMenu_ProjectAddExistFilesClick);
    w.Bind(w.MainMenu_ProjectRemove, this, &T::MainMenu_ProjectRemoveClick);
    w.Bind(w.PopupMenu_Project_Remove, this, &T::PopupMenu_Project_RemoveClick);
    w.Bind(w.PopupMenu_SetMainFile, this, &T::PopupMenu_SetMainFileClick);

    QTreeWidget *tree = w.TreeView_Project;
    tree->setExpandsOnDoubleClick(false);    // a double-click on a group adds files to it
    tree->setTextElideMode(Qt::ElideMiddle); // shows the file name even if the path is long
    w.BindOpening(tree, &QTreeWidget::itemDoubleClicked, this, &T::TreeView_ProjectDblClick);
    auto *remove = new QShortcut(Qt::Key_Delete, tree, nullptr, nullptr, Qt::WidgetShortcut);
    remove->setObjectName("TreeView_ProjectKeyDown");
    remove->setAutoRepeat(false); // otherwise, holding the key would remove all files from the project
    w.Bind(remove, &QShortcut::activated, this, &T::PopupMenu_Project_RemoveClick);
    tree->setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(tree, &QWidget::customContextMenuRequested, &w,
                     [this](const QPoint &position) { TreeView_ProjectMouseDown(position); });
}

void TProjectTreeCommands::TreeView_ProjectMouseDown(const QPoint &position) {
    if (!m_Window.Current.Project) return;
    const QString entry = SelectedEntry();
    m_Window.SetItemEnabled(m_Window.PopupMenu_Project_Remove, !entry.isEmpty());
    m_Window.SetItemEnabled(m_Window.PopupMenu_SetMainFile, CanBeMainFile(entry));
    m_Window.PopupMenu_TreeView_Project->popup(m_Window.TreeView_Project->viewport()->mapToGlobal(position));
}

void TProjectTreeCommands::TreeView_ProjectDblClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    QTreeWidgetItem *node = SelectedNode();
    if (!project || !node) return;
    const QString entry = SelectedEntry();
    if (!entry.isEmpty()) {
        const QString path = FindFile(project->AbsolutePath(entry));
        if (ExtensionOf(path).toUpper() == ".LCD")
            m_Window.Lcd->OpenInLcdEditor(path);
        else
            m_Window.Pages.OpenFileAtLine(entry, -1);
    } else if (node->parent()) {
        node->setExpanded(true);
        MainMenu_ProjectAddExistFilesClick();
    } else {
        node->setExpanded(!node->isExpanded());
    }
}

// ---- add and remove files

void TProjectTreeCommands::MainMenu_ProjectAddNewClick() {
    TProjectManager *project = m_Window.Current.Project.get();
    if (!project) return;
    const QString name = "Unit" + m_Window.Pages.GetNewUnitName(), path = project->AbsolutePath(name);
    TEditor *editor = m_Window.Pages.NewPage(path);
    if (!editor->CreatePlaceholder()) {
        m_Window.Pages.CloseEditor(editor);
        ShowCannotWriteMessage(path);
        return;
    }
    project->AddFile(name);
    (void)m_Window.Current.SaveProject(); // shows a message if it fails
}

void TProjectTreeCommands::MainMenu_ProjectAddExistFilesClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    if (!project) return;
    const QString group = SelectedGroup();
    const QStringList files =
        TDialogs::Current().AskForFiles({.Caption = GetLangPopupMenu(g_iLanguage, 12),
                                         .Folder = project->m_ProjectFolder,
                                         .Filters = FiltersOfGroup(group, project->m_Compiler == "ASM"),
                                         .Kind = TFileQuestion::OpenFiles});
    if (files.isEmpty()) return;
    AddExistingFiles(files, group == project->m_OtherFiles.m_Caption);
    (void)m_Window.Current.SaveProject();
    m_Window.Functions->RefreshFunctionList();
}

void TProjectTreeCommands::AddExistingFiles(const QStringList &paths, bool asOtherFiles) {
    TProjectManager &project = *m_Window.Current.Project;
    const QStringList files = project.PathsOnDisk(project.AllFiles());
    const QSet<QString> listed(files.begin(), files.end());
    project.DrawTreeOnceAfter([&] {
        for (const QString &path : paths) {
            if (listed.contains(path)) continue;
            if (const QString refusal = m_Window.Current.FileRejectionReason(path); !refusal.isEmpty()) {
                ShowMessageWindow(refusal);
                continue;
            }
            const QString entry = project.EntryOf(path);
            if (asOtherFiles)
                project.AddOtherFile(entry);
            else
                project.AddFile(entry);
            if (TEditor *editor = m_Window.Pages.FindEditor(path)) m_Window.Pages.RegisterEditor(editor);
        }
    });
}

void TProjectTreeCommands::MainMenu_ProjectRemoveClick() {
    if (!m_Window.Current.Project) return;
    const QString entry = Form_RemoveFromProject->Ask(m_Window.Current.Project->AllFiles(), SelectedEntry());
    if (!entry.isEmpty()) RemoveEntry(entry);
}

void TProjectTreeCommands::PopupMenu_Project_RemoveClick() {
    const QString entry = SelectedEntry();
    if (!m_Window.Current.Project || entry.isEmpty()) return;
    const QStringList files = m_Window.Current.Project->AllFiles();
    const QString next = files.value(files.indexOf(entry) + 1, files.first());
    RemoveEntry(entry);
    SelectEntry(next);
}

void TProjectTreeCommands::RemoveEntry(const QString &entry) {
    TProjectManager &project = *m_Window.Current.Project;
    project.RemoveFile(entry);
    project.RemoveOtherFile(entry);
    if (SameFile(entry, project.m_MainFile)) project.m_MainFile = "NULL";
    m_Window.Source->RemoveBreakpoints(project.AbsolutePath(entry));
    m_Window.Functions->RefreshFunctionList();
}

bool TProjectTreeCommands::CanBeMainFile(const QString &entry) const {
    return m_Window.Current.Project->m_Compiler == "ASM" && ExtensionOf(entry).toUpper() == ".ASM";
}

void TProjectTreeCommands::PopupMenu_SetMainFileClick() {
    TProjectManager *project = m_Window.Current.Project.get();
    const QString entry = SelectedEntry();
    if (!project || !CanBeMainFile(entry)) return;
    project->m_MainFile = entry;
    MarkMainFile();
}
