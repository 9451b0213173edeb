#include "ide/settings/ui/SettingsCommands.h"
#include "ide/board/ui/CalibrationCommands.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/editor/ui/CodeCompletion.h"
#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ConfigurationBlock.h"
#include "ide/settings/ui/KeyAssignmentsPage.h"
#include "ide/settings/ui/OptionsWindow.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpB.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/Notice.h"
#include "platform/FileVersion.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Process.h"

#include <QCheckBox>
#include <QCoreApplication>
#include <QDateTime>
#include <QFileInfo>

void TSettingsCommands::BindCommands() {
    using T = TSettingsCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_ProjectProjectSettings, this, &T::MainMenu_ProjectProjectSettingsClick);
    w.Bind(w.PopupMenu_Project_ProjectSettings, this, &T::MainMenu_ProjectProjectSettingsClick);
    w.Bind(w.MainMenu_ToolsOptions, this, &T::MainMenu_ToolsOptionsClick);
}

// ---- the project

void TSettingsCommands::ShowProjectInSettings() {
    TForm_MainWindow &w = m_Window;
    Form_ProjectSettingsWindowKelpA->SetProject({w.Current.Project.get(), w.Current.Chip.get(), &w.Brand,
                                                 &m_CompilerOptions, &w.Settings.m_ExternalCompilers});
}

void TSettingsCommands::MainMenu_ProjectProjectSettingsClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    if (!project) return;
    TForm_ProjectSettingsWindowKelpA &form = *Form_ProjectSettingsWindowKelpA;
    // These settings are written to the board during a download. If one of them changes, another download is
    // necessary, even if the images of the program do not contain the setting.
    const auto settingsOfBoard = [&] {
        return std::tuple(project->m_ConfigValue, project->m_TrimConfigValue, form.SupplyVoltage());
    };
    const auto before = settingsOfBoard();
    switch (project->m_ChipSeries) {
    case csCorvo:
    case csBrant:
    case csDorsa:
    case csHolt: {
        m_HasCalibratedAt5V = false;
        const bool isAccepted = form.ShowModal() == mrOk;
        if (m_HasCalibratedAt5V) m_Window.Calibration->RestoreSupplyVoltage();
        if (!isAccepted) return;
        m_Window.Current.IsModified = true;
        if (!SoftwareEmulatorMode && settingsOfBoard() != before) m_Window.Inputs.Forget();
        StoreCompilerOptions();
        if (form.UpgradeToCodeRequested) {
            form.UpgradeToCodeRequested = false;
            UpgradeConfigToMainFile();
        }
        break;
    }
    case csGyra:
        Form_ProjectSettingsWindowKelpB->ShowModal();
        break;
    default:
        ShowNotice("Unknown Chip Series");
    }
}

void TSettingsCommands::StoreCompilerOptions() {
    const QString path = SettingsPath("CompilerSetting.ini");
    if (!m_CompilerOptions.SaveToFile(path)) m_Window.ReportWriteError(path);
}

// ---- the configuration in the main source

QString TSettingsCommands::FindMainCFile() const {
    const TProjectManager &project = *m_Window.Current.Project;
    for (const QString &entry : project.m_CFiles) {
        const TEditor *page = m_Window.Pages.FindEditor(entry);
        const QString path = project.PathOnDisk(entry),
                      text = page ? page->Text()
                                  : ReadLines(path, g_iLanguage).value_or(QStringList()).join('\n');
        if (text.contains("main()") || text.contains("main(void)")) return path;
    }
    return {};
}

// Returns the path of the main source file, or "" if the project has none.
QString TSettingsCommands::FindMainFile() const {
    const TProjectManager &project = *m_Window.Current.Project;
    const bool isAssembler = project.m_Compiler == "ASM";
    QString path = FindFile(isAssembler ? project.AbsolutePath(project.m_MainFile) : FindMainCFile());
    if (path.isEmpty()) path = FindFile(project.AbsolutePath(isAssembler ? "main.asm" : "main.c"));
    return m_Window.Current.IsListedInProject(path) ? path : QString();
}

static QStringList ToolVersions(const QString &ide) {
    const QString tools = ProgramFolder() + "Library/CHIPLIB";
    QStringList versions;
    auto add = [&](const QString &title, const QString &program) {
        if (const auto version = FileVersionOf(program))
            versions << title + " Version : " + VersionText(*version);
    };
    add(ide, QCoreApplication::applicationFilePath());
    for (const char *tool : {"fennasm", "fenncc", "fennlink"})
        add(QString(tool) + ".exe", FindProgram(tools, tool));
    return versions;
}

static void Refuse(const QString &reason) { ShowMessageBox({}, reason); }

void TSettingsCommands::UpgradeConfigToMainFile() {
    const QString path = FindMainFile();
    TEditor *page =
        !path.isEmpty() && m_Window.Pages.OpenFileAtLine(path, 1) ? m_Window.Pages.GetEditor() : nullptr;
    if (!page) return Refuse("Main File is not exists, please check.");

    QStringList source;
    for (int line = 1; line <= page->LineCount(); ++line)
        source << page->LineText(line);
    const auto old = LengthOfConfigurationBlock(source);
    if (!old) return Refuse("Configuration information format is modified, please check.");

    QStringList block =
        ConfigurationBlock(*m_Window.Current.Chip->Config, m_Window.Current.Project->m_ConfigValue,
                           ToolVersions(m_Window.Brand.ApTitle), QDateTime::currentDateTime());
    if (!source.value(*old).isEmpty()) block << QString();
    const QString lineEnd = page->eolMode() == QsciScintilla::EolWindows ? "\r\n" : "\n";
    page->setSelection(0, 0, *old, 0);
    page->replaceSelectedText(block.join(lineEnd) + lineEnd);
    page->GotoLine(1);
}

// ---- the IDE

void TSettingsCommands::SetUserStyle(bool on) {
    m_Window.Settings.m_bUseUserDefineEditorStyle = on;
    for (TEditor *editor : m_Window.Pages.Editors())
        m_Window.Edit->SetEditorHighlighter(editor);
}

void TSettingsCommands::InitOptions() {
    QObject::connect(Form_OptionsWindow, &TForm_OptionsWindow::UserStyleChanged, &m_Window,
                     [this](bool on) { SetUserStyle(on); });
    if (m_Window.Settings.m_bUseUserDefineEditorStyle) Form_OptionsWindow->GetUserDefineColorFont();
    Form_ProjectSettingsWindowKelpA->OnCalculateBestIRCF = [this](int frequency) {
        if (Form_ProjectSettingsWindowKelpA->SupplyVoltage() == sv5V) m_HasCalibratedAt5V = true;
        RunGuarded("TForm_ProjectSettingsWindowKelpA::Button_CalculateBestIRCFValueClick",
                   [&] { m_Window.Calibration->CalculateBestIRCF(frequency); });
    };
}

QStringList TSettingsCommands::SaveUserColors() { return Form_OptionsWindow->SetUserDefineColorFont(); }

void TSettingsCommands::MainMenu_ToolsOptionsClick() {
    TIdeSettings &settings = m_Window.Settings;
    TForm_OptionsWindow &form = *Form_OptionsWindow;
    form.CheckBox_AutoOpenProject->setChecked(settings.m_bAutoOpenProject);
    form.CheckBox_CodeCompletion->setChecked(settings.m_bCodeCompletion);
    form.TabSheet_KeyAssignments->LoadMainMenu(m_Window.CommandItems());
    if (form.ShowModal() != mrOk) return;
    settings.m_bAutoOpenProject = form.CheckBox_AutoOpenProject->isChecked();
    settings.m_bCodeCompletion = form.CheckBox_CodeCompletion->isChecked();
    ApplyOptions();
    m_Window.SaveIDESettingFile();
}

void TSettingsCommands::ApplyOptions() {
    for (TEditor *editor : m_Window.Pages.Editors()) {
        editor->SetFontName(g_asEditorFontName);
        editor->SetFontSize(g_iEditorFontSize);
        editor->setTabWidth(g_iEditorTabStop);
    }
    if (m_Window.Settings.m_bCodeCompletion)
        m_Window.Completion->AttachCodeCompletion();
    else
        m_Window.Completion->DetachCodeCompletion();
}
