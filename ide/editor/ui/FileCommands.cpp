#include "ide/editor/ui/FileCommands.h"

#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/shell/ui/RecentMenu.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <Qsci/qsciprinter.h>

#include <QPageSetupDialog>
#include <QPrintDialog>

TFileCommands::TFileCommands(TForm_MainWindow &window) : m_Window(window) {}
TFileCommands::~TFileCommands() = default;

void TFileCommands::BindCommands() {
    using T = TFileCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_FileNewFile, this, &T::MainMenu_FileNewFileClick);
    w.Bind(w.MainMenu_FileOpenFile, this, &T::MainMenu_FileOpenFileClick);
    w.Bind(w.MainMenu_FileSave, this, &T::MainMenu_FileSaveClick);
    w.Bind(w.MainMenu_FileSaveAs, this, &T::MainMenu_FileSaveAsClick);
    w.Bind(w.MainMenu_FileSaveAll, this, &T::MainMenu_FileSaveAllClick);
    w.Bind(w.MainMenu_FileClose, this, &T::MainMenu_FileCloseClick);
    w.Bind(w.PopupMenu_PageControl_Edit_Close, this, &T::MainMenu_FileCloseClick);
    w.Bind(w.PopupMenu_PageControl_Edit_CloseAll, this, &T::PopupMenu_PageControl_Edit_CloseAllClick);
    w.Bind(w.MainMenu_FilePageSetup, this, &T::MainMenu_FilePageSetupClick);
    w.Bind(w.MainMenu_FilePrint, this, &T::MainMenu_FilePrintClick);
    w.Bind(w.MainMenu_FileExit, this, &T::MainMenu_FileExitClick);
    BindTabs();
}

void TFileCommands::MainMenu_FileNewFileClick() {
    m_Window.Pages.NewPage("Unit" + m_Window.Pages.GetNewUnitName());
}

void TFileCommands::MainMenu_FileOpenFileClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    TFileQuestion question{.Caption = GetLangFileMenu(g_iLanguage, 5)};
    if (project) question.Folder = project->m_ProjectFolder;
    question.Filters = project && project->m_Compiler == "ASM"
                           ? "assembly files (*.asm);;include files for assembly (*.inc);;All files (*.*)"
                           : "source files (*.c);;header files(*.h);;assembly files (*.asm);;include files "
                             "for assembly (*.inc)";
    if (QString path = AskForFile(question); !path.isEmpty()) m_Window.Pages.OpenFileInPage(path);
}

void TFileCommands::MainMenu_FileSaveClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) (void)SaveEditorPage(editor);
}

void TFileCommands::MainMenu_FileSaveAsClick() {
    TEditor *editor = m_Window.Pages.GetEditor();
    const TProjectManager *project = m_Window.Current.Project.get();
    if (!editor) return;
    // The project may list a new page under a provisional name, such as "Unit1". SaveEditorPage() also
    // replaces this name in the project.
    if (editor->IsNeverSaved() && project) return void(SaveEditorPage(editor));

    static const QStringList extensions{".c", ".h", ".asm", ".inc", ".prj", ".txt"};
    QString path = AskForFile(
        {.Caption = GetLangFileMenu(g_iLanguage, 10),
         .Folder = project ? project->m_ProjectFolder : FolderOf(editor->GetFileName()),
         .Filters = "source files (*.c);;header files (*.h);;assembly files (*.asm);;include files for "
                    "assembly (*.inc);;project files (*.prj);;text files (*.txt)",
         .Kind = TFileQuestion::SaveFile,
         .Filter = std::max(0, int(extensions.indexOf(ExtensionOf(editor->GetFileName()).toLower())))});
    if (path.isEmpty() || AskOverwriteFile(path) != mrYes || !WritePage(editor, path)) return;
    m_Window.Pages.RegisterEditor(editor);
    RememberRecentFile(editor->GetFileName());
}

void TFileCommands::MainMenu_FileSaveAllClick() {
    (void)SavePaused(m_Window.Pages.HasUnsavedSourceEdits(), [this] {
        const bool saved = SaveAllPages();
        return m_Window.Current.SaveProject() && saved;
    });
}

bool TFileCommands::CloseWithQuestion(TEditor *editor) {
    // A QPointer, because saving can start a build, and the user may close the page during the build.
    const QPointer<TEditor> page = editor;
    if (editor->IsModified()) {
        m_Window.PageControl_Edit->setCurrentWidget(editor); // shows which page the question is about
        int answer = AskSaveBeforeClose();
        if (answer != mrYes && answer != mrNo) return false;
        if (answer == mrYes && !SaveEditorPage(editor)) return false;
        if (answer == mrYes) m_Window.SaveIDESettingFile();
    }
    return m_Window.Pages.CloseEditor(page);
}

void TFileCommands::MainMenu_FileCloseClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) CloseWithQuestion(editor);
}

void TFileCommands::PopupMenu_PageControl_Edit_CloseAllClick() {
    m_Window.StopStepTimers();
    (void)SavePaused(m_Window.Pages.HasUnsavedSourceEdits(), [this] { return SaveAndCloseAllEditors(true); });
}

// Shows one of Qt's own dialogs, and returns true if the user has pressed OK. With TDialogs::RunForm(), a
// test can answer instead of the user.
static bool RunDialog(QDialog &dialog) {
    return TDialogs::Current().RunForm(dialog, [&] { return dialog.exec() ? mrOk : mrCancel; }) == mrOk;
}

QsciPrinter &TFileCommands::Printer() {
    if (!m_pPrinter) m_pPrinter = std::make_unique<QsciPrinter>();
    return *m_pPrinter;
}

void TFileCommands::MainMenu_FilePageSetupClick() {
    QPageSetupDialog dialog(&Printer(), &m_Window);
    RunDialog(dialog);
}

void TFileCommands::MainMenu_FilePrintClick() {
    QPrintDialog dialog(&Printer(), &m_Window);
    if (TEditor *editor = m_Window.Pages.GetEditor(); editor && RunDialog(dialog)) editor->Print(Printer());
}

void TFileCommands::MainMenu_FileExitClick() { m_Window.close(); }

// ---- Recent files
void TFileCommands::RememberRecentFile(const QString &path) {
    if (AddRecent(m_Window.Settings.m_asRecentFiles, path)) BuildRecentFileMenu();
}

void TFileCommands::BuildRecentFileMenu() {
    BuildRecentMenu(
        *m_Window.MainMenu_FileRecentFile->menu(), m_Window.Settings.m_asRecentFiles,
        [this](const QString &path) { m_Window.Pages.OpenFileInPage(JoinPath(ProgramFolder(), path)); });
}
