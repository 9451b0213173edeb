#include "ide/editor/FileCommands.h"

#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <Qsci/qsciprinter.h>

#include <QPageSetupDialog>
#include <QPrintDialog>

TFileCommands::TFileCommands(TForm_MainWindow &window) : m_Window(window) {}
TFileCommands::~TFileCommands() = default;

void TFileCommands::BindCommands() {
    using T = TForm_MainWindow;
    T &w = m_Window;
    w.Bind(w.MainMenu_FileNewFile, &T::MainMenu_FileNewFileClick);
    w.Bind(w.MainMenu_FileNewLibrary, &T::MainMenu_FileNewLibraryClick);
    w.Bind(w.MainMenu_FileNewProject, &T::MainMenu_FileNewProjectClick);
    w.Bind(w.MainMenu_FileOpenFile, &T::MainMenu_FileOpenFileClick);
    w.Bind(w.MainMenu_FileOpenProject, &T::MainMenu_FileOpenProjectClick);
    w.Bind(w.MainMenu_FileSave, &T::MainMenu_FileSaveClick);
    w.Bind(w.MainMenu_FileSaveAs, &T::MainMenu_FileSaveAsClick);
    w.Bind(w.MainMenu_FileSaveProject, &T::MainMenu_FileSaveProjectClick);
    w.Bind(w.MainMenu_FileSaveProjectAs, &T::MainMenu_FileSaveProjectAsClick);
    w.Bind(w.MainMenu_FileSaveAll, &T::MainMenu_FileSaveAllClick);
    w.Bind(w.MainMenu_FileClose, &T::MainMenu_FileCloseClick);
    w.Bind(w.PopupMenu_PageControl_Edit_Close, &T::MainMenu_FileCloseClick);
    w.Bind(w.MainMenu_FileCloseAll, &T::MainMenu_FileCloseAllClick);
    w.Bind(w.PopupMenu_PageControl_Edit_CloseAll, &T::PopupMenu_PageControl_Edit_CloseAllClick);
    w.Bind(w.MainMenu_FilePageSetup, &T::MainMenu_FilePageSetupClick);
    w.Bind(w.MainMenu_FilePrint, &T::MainMenu_FilePrintClick);
    w.Bind(w.MainMenu_FileExit, &T::MainMenu_FileExitClick);
    w.BindOpening(w.ListBox_FunctionList, &QListWidget::itemDoubleClicked, &T::ListBox_FunctionListDblClick);
    w.BindOpening(w.ListBox_SearchResult, &QListWidget::itemDoubleClicked, &T::ListBox_SearchResultDblClick);
    w.BindOpening(w.ListBox_Output, &QListWidget::itemDoubleClicked, &T::ListBox_OutputDblClick);
    BindTabs();
}

void TFileCommands::MainMenu_FileNewFileClick() { NewPage(false, "Unit" + GetNewUnitName()); }

void TFileCommands::MainMenu_FileOpenFileClick() {
    const TProjectManager *project = m_Window.m_pProjectManager.get();
    TFileQuestion question{.Caption = GetLangFileMenu(g_iLanguage, 5)};
    if (project) question.Folder = project->m_ProjectFolder;
    question.Filters = project && project->m_Compiler == "ASM"
                           ? "assembly files (*.asm);;include files for assembly (*.inc);;All files (*.*)"
                           : "source files (*.c);;header files(*.h);;assembly files (*.asm);;include files "
                             "for assembly (*.inc)";
    if (QString path = AskForFile(question); !path.isEmpty()) OpenFileInPage(path);
}

void TFileCommands::MainMenu_FileSaveClick() {
    if (TEditor *editor = GetEditor()) (void)SaveEditorPage(editor);
}

void TFileCommands::MainMenu_FileSaveAsClick() {
    TEditor *editor = GetEditor();
    if (!editor) return;
    if (editor->IsNeverSaved()) return void(SaveEditorPage(editor));

    const TProjectManager *project = m_Window.m_pProjectManager.get();
    static const QStringList extensions{".c", ".h", ".asm", ".inc", ".prj", ".txt"};
    QString path = AskForFile(
        {.Caption = GetLangFileMenu(g_iLanguage, 10),
         .Folder = project ? project->m_ProjectFolder : FolderOf(editor->GetFileName()),
         .Filters = "source files (*.c);;header files (*.h);;assembly files (*.asm);;include files for "
                    "assembly (*.inc);;project files (*.prj);;text files (*.txt)",
         .Kind = TFileQuestion::SaveFile,
         .Filter = std::max(0, int(extensions.indexOf(ExtensionOf(editor->GetFileName()).toLower())))});
    if (path.isEmpty() || m_Window.AskOverwriteFile(path) != mrYes || !WritePage(editor, path)) return;
    editor->SetInProject(IsListedInProject(path));
    RegisterEditor(editor);
}

void TFileCommands::MainMenu_FileSaveAllClick() {
    (void)SavePaused(CheckEditorsInProjectModified(), [this] {
        const bool saved = m_Window.SaveAllPages();
        return m_Window.SaveProject() && saved;
    });
}

bool TFileCommands::CloseWithQuestion(TEditor *editor) {
    const QPointer<TEditor> page = editor; // a build after the saving takes its time
    if (editor->IsModified()) {
        m_Window.PageControl_Edit->setCurrentWidget(editor); // the user sees what the question is about
        int answer = AskSaveBeforeClose();
        if (answer != mrYes && answer != mrNo) return false;
        if (answer == mrYes && !SaveEditorPage(editor)) return false;
        if (answer == mrYes) m_Window.SaveIDESettingFile();
    }
    return CloseEditor(page);
}

void TFileCommands::MainMenu_FileCloseClick() {
    if (TEditor *editor = GetEditor()) CloseWithQuestion(editor);
}

void TFileCommands::PopupMenu_PageControl_Edit_CloseAllClick() {
    m_Window.StopStepTimers();
    (void)SavePaused(CheckEditorsInProjectModified(), [this] { return SaveAndCloseAllEditors(true); });
}

// Both stand behind the one door for everything modal.
static bool IsConfirmed(QDialog &dialog) {
    return TDialogs::Current().RunForm(dialog, [&] { return dialog.exec() ? mrOk : mrCancel; }) == mrOk;
}

QsciPrinter &TFileCommands::Printer() {
    if (!m_pPrinter) m_pPrinter = std::make_unique<QsciPrinter>();
    return *m_pPrinter;
}

void TFileCommands::MainMenu_FilePageSetupClick() {
    QPageSetupDialog dialog(&Printer(), &m_Window);
    IsConfirmed(dialog);
}

void TFileCommands::MainMenu_FilePrintClick() {
    QPrintDialog dialog(&Printer(), &m_Window);
    if (TEditor *editor = GetEditor(); editor && IsConfirmed(dialog)) editor->Print(Printer());
}

void TFileCommands::MainMenu_FileExitClick() { m_Window.close(); }
