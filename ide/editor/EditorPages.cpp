#include "ide/editor/Editor.h"
#include "ide/settings/OptionsWindow.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"

#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>
#include <utility>

TEditor *TFileCommands::GetEditor(int page) const {
    QTabWidget &pages = *m_Window.PageControl_Edit;
    return static_cast<TEditor *>(page < 0 ? pages.currentWidget() : pages.widget(page));
}

QList<TEditor *> TFileCommands::Editors() const {
    QList<TEditor *> editors;
    for (int i = 0; i < m_Window.PageControl_Edit->count(); ++i)
        editors << GetEditor(i);
    return editors;
}

TEditor *TFileCommands::FindEditor(const QString &file) const {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    const QString path = project ? project->FullPath(file) : file,
                  realFile = QFileInfo(FindFile(path)).canonicalFilePath();
    for (TEditor *editor : Editors()) {
        const QString name = editor->GetFileName(), shown = editor->GetRealFile();
        const bool exist = !shown.isEmpty() && !realFile.isEmpty();
        if (exist ? shown == realFile : SameFile(name, path) || SameFile(name, file)) return editor;
    }
    return nullptr;
}

bool TFileCommands::IsListedInProject(const QString &path) const {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    return project && (project->IsFileInProject(path) || project->IsOtherFileInProject(path));
}

// What Add > New made, when the project was closed before the user named it.
static bool IsPlaceholder(const TEditor &editor) {
    static const QRegularExpression madeUp("/Unit\\d+$");
    return editor.GetInProject() && editor.length() == 0 && madeUp.match(editor.GetFileName()).hasMatch();
}

TEditor *TFileCommands::OpenFileInPage(const QString &name) {
    if (TEditor *editor = FindEditor(name)) {
        m_Window.PageControl_Edit->setCurrentWidget(editor);
        editor->setFocus();
        return editor;
    }
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    const QString wanted = project ? project->FullPath(name) : name, path = FindFile(wanted);
    if (!QFileInfo(path).isFile()) {
        m_Window.ShowFileNotFoundMessage(wanted);
        return nullptr;
    }
    TEditor *editor = TEditor::Create(m_Window.PageControl_Edit, IsListedInProject(path), path, path, true,
                                      g_asEditorFontName, g_iEditorFontSize, g_iEditorTabStop);
    if (!editor) {
        m_Window.ShowMessageWindow(txCannotOpenFile);
        return nullptr;
    }
    if (IsPlaceholder(*editor)) editor->TakeAsPlaceholder();
    AttachEditor(editor);
    return editor;
}

bool TFileCommands::OpenFileAtLine(const QString &file, int line) {
    TEditor *editor = OpenFileInPage(file);
    if (!editor) return false;
    if (line != -1) editor->GotoLine(line);
    editor->activateWindow(); // the place may have been chosen in a floating panel
    return true;
}

TEditor *TFileCommands::NewPage(bool inProject, const QString &fileName) {
    TEditor *editor = TEditor::Create(m_Window.PageControl_Edit, inProject, FileNameOf(fileName), fileName,
                                      false, g_asEditorFontName, g_iEditorFontSize, g_iEditorTabStop);
    AttachEditor(editor);
    return editor;
}

QString TFileCommands::GetNewUnitName() const {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    auto isTaken = [&](const QString &name) {
        for (TEditor *editor : Editors())
            if (FileNameOf(editor->GetFileName()).compare(name, Qt::CaseInsensitive) == 0) return true;
        if (!project) return false;
        QString path = project->FullPath(name);
        return IsListedInProject(path) || !FindFile(path).isEmpty();
    };
    int number = 1;
    while (isTaken("Unit" + QString::number(number)))
        ++number;
    return QString::number(number);
}

void TFileCommands::AttachEditor(TEditor *editor) {
    QObject::connect(editor, &TEditor::StatusChanged, &m_Window, [this, editor] {
        if (editor == GetEditor()) m_Window.UpdateCommandItems();
    });
    editor->SetPopupMenu(m_Window.PopupMenu_MainMenu_Edit);
    RegisterEditor(editor);
    editor->setFocus();
    m_Window.UpdateMenuState();
}

void TFileCommands::SetEditorHighlighter(TEditor *editor) {
    const QString extension = ExtensionOf(editor->GetFileName()).toUpper();
    const bool isOwn = m_Window.m_Settings.m_bUseUserDefineEditorStyle;
    TForm_OptionsWindow &options = *Form_OptionsWindow;
    if (extension == ".ASM" || extension == ".INC")
        editor->SetHighlighter(isOwn ? &options.SynGeneralSyn_EditorKeywordForASM
                                     : m_Window.SynGeneralSyn_mainWindow);
    else if (extension == ".C" || extension == ".H")
        editor->SetHighlighter(isOwn ? &options.SynCppSyn_EditorKeywordForC : m_Window.SynCppSyn_mainWindow);
}

void TFileCommands::RegisterEditor(TEditor *editor) {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    editor->SetCaption(project ? project->EntryOf(editor->GetFileName()) : editor->GetFileName());
    SetEditorHighlighter(editor);
    m_Window.TSourceCommands::AttachEditor(*editor);
    m_Window.AttachCodeCompletion();
    m_Window.RefreshBookmarkMarks();
}

bool TFileCommands::CloseEditor(TEditor *editor) {
    if (!editor) return false;
    m_Window.DetachEditor(*editor);
    m_Window.PageControl_Edit->removeTab(m_Window.PageControl_Edit->indexOf(editor));
    editor->deleteLater(); // the command may come from the editor's own event
    m_Window.UpdateMenuState();
    return true;
}

void TFileCommands::SetEditorInProject(const QString &file, bool inProject) {
    if (TEditor *editor = FindEditor(file)) editor->SetInProject(inProject);
}

void TFileCommands::ReloadProjectFileEditor() {
    if (!m_Window.m_pProjectManager) return;
    QString path = m_Window.m_pProjectManager->ProjectFile();
    if (TEditor *editor = FindEditor(path); editor && !editor->IsModified()) (void)editor->LoadFromFile(path);
}

bool TFileCommands::IsAnyPageModified() const {
    for (const TEditor *editor : Editors())
        if (editor->IsModified()) return true;
    return false;
}

bool TFileCommands::CheckEditorsInProjectModified() const {
    for (const TEditor *editor : Editors())
        if (editor->GetInProject() && editor->IsModified()) return true;
    return false;
}
