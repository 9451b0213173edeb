#include "ide/editor/ui/EditorPages.h"

#include "ide/build/BuildInputTracker.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/OpenProject.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/IdeSettings.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Paths.h"

#include <QApplication>
#include <QFileInfo>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QTabBar>
#include <QTabWidget>

#include <algorithm>
#include <utility>

TEditor *TEditorPages::GetEditor(int page) const {
    QTabWidget &pages = m_Pages;
    return static_cast<TEditor *>(page < 0 ? pages.currentWidget() : pages.widget(page));
}

QList<TEditor *> TEditorPages::Editors() const {
    QList<TEditor *> editors;
    for (int i = 0; i < m_Pages.count(); ++i)
        editors << GetEditor(i);
    return editors;
}

TEditor *TEditorPages::FindEditor(const QString &file) const {
    const TProjectManager *project = m_Open.Project.get();
    const QString path = project ? project->AbsolutePath(file) : file;
    const QString realFile = QFileInfo(FindFile(path)).canonicalFilePath();
    for (TEditor *editor : Editors()) {
        const QString name = editor->GetFileName(), shown = editor->GetRealFile();
        const bool bothExist = !shown.isEmpty() && !realFile.isEmpty();
        const bool isFound = bothExist ? shown == realFile : SameFile(name, path) || SameFile(name, file);
        if (isFound) return editor;
    }
    return nullptr;
}

QString TEditorPages::BuildPathOf(const QString &name) const {
    const TProjectManager *project = m_Open.Project.get();
    return project ? project->AbsolutePath(project->EntryOf(name)) : name;
}

// Returns true if the file is empty and has a provisional name, such as "Unit1". If a project lists such a
// file, the command Project > Add > New has probably created it.
static bool IsPlaceholder(const TEditor &editor) {
    static const QRegularExpression madeUp("/Unit\\d+$");
    return editor.length() == 0 && madeUp.match(editor.GetFileName()).hasMatch();
}

TEditor *TEditorPages::OpenFileInPage(const QString &name) {
    if (TEditor *editor = FindEditor(name)) {
        m_Pages.setCurrentWidget(editor);
        if (TakesFocus) editor->setFocus();
        return editor;
    }
    const QString wanted = BuildPathOf(name);
    const QString path = FindFile(wanted);
    if (!QFileInfo(path).isFile()) {
        ShowFileNotFoundMessage(wanted);
        return nullptr;
    }
    TEditor *editor =
        TEditor::Create(&m_Pages, path, path, true, g_asEditorFontName, g_iEditorFontSize, g_iEditorTabStop);
    if (!editor) {
        ShowMessageWindow(txCannotOpenFile);
        return nullptr;
    }
    if (m_Open.IsListedInProject(path) && IsPlaceholder(*editor)) editor->AdoptAsPlaceholder();
    AttachEditor(editor);
    return editor;
}

bool TEditorPages::OpenFileAtLine(const QString &file, int line) {
    TEditor *editor = OpenFileInPage(file);
    if (!editor) return false;
    if (line != -1) editor->GotoLine(line);
    editor->activateWindow(); // the command may come from a floating panel, which is a window of its own
    return true;
}

TEditor *TEditorPages::NewPage(const QString &fileName) {
    TEditor *editor = TEditor::Create(&m_Pages, FileNameOf(fileName), fileName, false, g_asEditorFontName,
                                      g_iEditorFontSize, g_iEditorTabStop);
    AttachEditor(editor);
    return editor;
}

QString TEditorPages::GetNewUnitName() const {
    const TProjectManager *project = m_Open.Project.get();
    auto isTaken = [&](const QString &name) {
        for (TEditor *editor : Editors())
            if (FileNameOf(editor->GetFileName()).compare(name, Qt::CaseInsensitive) == 0) return true;
        if (!project) return false;
        QString path = project->AbsolutePath(name);
        return m_Open.IsListedInProject(path) || !FindFile(path).isEmpty();
    };
    int number = 1;
    while (isTaken("Unit" + QString::number(number)))
        ++number;
    return QString::number(number);
}

void TEditorPages::AttachEditor(TEditor *editor) {
    QObject::connect(editor, &TEditor::LinesMoved, editor, [this, editor](const TLineChange &change) {
        LineHistory.Add(editor->GetFileName(), change);
    });
    QObject::connect(editor, &TEditor::SCN_CHARADDED, editor, [this] { TimeSinceTyping.start(); });
    QObject::connect(editor, &TEditor::KeyPressed, editor, [this](int key) {
        if (key == Qt::Key_Backspace || key == Qt::Key_Delete || key == Qt::Key_Tab) TimeSinceTyping.start();
    });
    QObject::connect(editor, &TEditor::FileLeft, editor, [this, editor] { LeaveFile(*editor); });
    OnOpened(*editor);
    RegisterEditor(editor);
    if (TakesFocus) editor->setFocus();
}

void TEditorPages::RegisterEditor(TEditor *editor) {
    const TProjectManager *project = m_Open.Project.get();
    editor->SetCaption(project ? project->EntryOf(editor->GetFileName()) : editor->GetFileName());
    OnRegistered(*editor);
}

void TEditorPages::LeaveFile(TEditor &editor) {
    const TLineChanges changes = editor.ChangesToFile();
    for (const TLineChange &change : changes)
        LineHistory.Add(editor.GetFileName(), change);
    OnFileLeft(editor, changes);
}

void TEditorPages::ChangeWithHiddenTabs(const std::function<void()> &changes) {
    m_Pages.tabBar()->hide();
    const auto showAgain = qScopeGuard([this] { m_Pages.tabBar()->show(); });
    changes();
}

bool TEditorPages::CloseEditor(TEditor *editor) {
    if (!editor) return false;
    LeaveFile(*editor);
    m_Pages.removeTab(m_Pages.indexOf(editor));
    editor->deleteLater(); // the editor may still be handling the event that has led to this call
    return true;
}

bool TEditorPages::Reload(TEditor &editor) {
    if (!editor.LoadFromFile(editor.GetFileName())) return false;
    OnReloaded(editor);
    return true;
}

// Returns true for files that a build writes: .as, .lst, and all files in the folder DEBUGFILE.
static bool IsBuildProduct(const QString &path) {
    return FileNameOf(FolderOf(path)) == "DEBUGFILE" ||
           QStringList{".as", ".lst"}.contains(ExtensionOf(path).toLower());
}

void TEditorPages::ReloadBuildProducts() {
    for (TEditor *editor : Editors())
        ReloadBuildProduct(*editor);
}

void TEditorPages::ReloadBuildProduct(TEditor &page) {
    if (IsBuildProduct(page.GetFileName()) && !page.IsModified() && page.TakeFileChange()) page.Refresh();
}

void TEditorPages::ReloadProjectFileEditor() {
    if (!m_Open.Project) return;
    if (TEditor *editor = FindEditor(m_Open.Project->ProjectFile())) editor->Refresh();
}

bool TEditorPages::IsTyping() const {
    const TEditor *editor = GetEditor();
    return (editor && editor->IsComposing()) ||
           (TimeSinceTyping.isValid() && !TimeSinceTyping.hasExpired(1000));
}

bool TEditorPages::CanInterruptUser() const {
    // A question would take the focus from the input field, which would then accept an incomplete value.
    const bool isInCell = qobject_cast<QLineEdit *>(QApplication::focusWidget());
    // A question would also close an open menu.
    return !IsTyping() && !isInCell && !QApplication::activePopupWidget() &&
           QApplication::applicationState() == Qt::ApplicationActive && !QApplication::activeModalWidget();
}

bool TEditorPages::IsAnyPageModified() const {
    for (const TEditor *editor : Editors())
        if (editor->IsModified()) return true;
    return false;
}

bool TEditorPages::IsSource(const TEditor &page) const {
    return m_Open.IsListedInProject(page.GetFileName()) ||
           (m_Open.Project && m_Inputs.IsBuildInput(page.GetRealFile()));
}

bool TEditorPages::HasUnsavedSourceEdits() const {
    for (const TEditor *editor : Editors())
        if (editor->HasUnsavedEdits() && IsSource(*editor)) return true;
    return false;
}
