#include "ide/build/ui/BuildCommands.h"

#include "ide/board/ui/BoardCommands.h"
#include "ide/build/BlankImage.h"
#include "ide/build/BuildEngine.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/Librarian.h"
#include "ide/build/MemoryOverlap.h"
#include "ide/build/ui/MakeLibrary.h"
#include "ide/build/ui/WindowBuildHost.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/ConfigurationBits.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/editor/OutputLocation.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FileCommands.h"
#include "ide/editor/ui/SearchCommands.h"
#include "ide/picc/PiccBuildEngine.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"

#include <QDir>
#include <QGuiApplication>
#include <QScopeGuard>
#include <QScreen>

void TBuildCommands::BindCommands() {
    using T = TBuildCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_BuildBuild, this, &T::MainMenu_BuildBuildClick);
    w.Bind(w.MainMenu_BuildRebuild, this, &T::MainMenu_BuildRebuildClick);
    w.Bind(w.MainMenu_BuildBuildAndDownloadToICE, this, &T::MainMenu_BuildBuildAndDownloadToICEClick);
    w.Bind(w.MainMenu_BuildCompileFile, this, &T::MainMenu_BuildCompileFileClick);
    w.Bind(w.MainMenu_BuildConfigurationDebug, this, &T::MainMenu_BuildConfigurationDebugClick);
    w.Bind(w.MainMenu_BuildConfigurationRelease, this, &T::MainMenu_BuildConfigurationReleaseClick);
    w.Bind(w.MainMenu_MakeLibrary, this, &T::MainMenu_MakeLibraryClick);
    w.BindOpening(w.ListBox_Output, &QListWidget::itemDoubleClicked, this, &T::ListBox_OutputDblClick);
}

void TBuildCommands::StopRunThen(const std::function<void()> &work) {
    m_Window.StopStepTimers();
    m_Window.Target->m_bStepBusy = false;
    m_Window.Target->StopThen([this, work] {
        m_Window.Current.OnBuild();
        if (m_Window.Current.Project) work();
    });
}

static std::unique_ptr<TBuildEngine> EngineFor(TForm_MainWindow &window, TBuildHost &host) {
    TProjectManager &project = *window.Current.Project;
    const TChipProperty &chip = *window.Current.Chip;
    const TUiProcess &ui = window.Brand;
    if (UsesExternalCompiler(project))
        return std::make_unique<TPiccBuildEngine>(host, project, chip, ui, window.Current.PiccSearch);
    return std::make_unique<TBuildEngine>(host, project, chip, ui, BuildVariantOf(project));
}

static TBuildInputs CurrentInputs(const TForm_MainWindow &window) {
    return InputsOf(*window.Current.Project, *window.Current.Chip, window.Brand);
}
void TBuildCommands::RecordInputs() { m_Window.Inputs.RecordBuild(CurrentInputs(m_Window)); }
void TBuildCommands::AcceptInputs() { m_Window.Inputs.Accept(CurrentInputs(m_Window)); }

bool TBuildCommands::IsProgramCurrent() {
    return m_Window.Current.Project && TargetState.HasProgram() && !m_Window.Pages.HasUnsavedSourceEdits() &&
           !m_Window.Inputs.HaveChanged(CurrentInputs(m_Window));
}

// Compares files by their real paths, because the project may list symbolic links.
bool TBuildCommands::DetectOutdatedImage(const QString &image) {
    if (!m_Window.Current.Project || !m_Window.Current.Chip) return false;
    const QString own = ProjectImage(m_Window.Current.Project->ProjectFile(), ".hex");
    if (QFileInfo(image) != QFileInfo(own)) return false;
    return !m_Window.Inputs.IsBuiltOf(own, CurrentInputs(m_Window)) ||
           std::ranges::any_of(m_Window.Pages.Editors(), [&](TEditor *page) {
               return (page->HasUnsavedEdits() || page->DetectFileChange()) &&
                      m_Window.Inputs.IsBuildInput(page->GetRealFile());
           });
}

bool TBuildCommands::BuildBuildVelmor() {
    TWindowBuildHost host(m_Window);
    if (UsesExternalCompiler(*m_Window.Current.Project)) // this compiler may take a long time
        QGuiApplication::setOverrideCursor(Qt::BusyCursor);
    const auto readyAgain = qScopeGuard(&QGuiApplication::restoreOverrideCursor);
    const auto engine = EngineFor(m_Window, host);
    const bool isBuilt = engine->BuildProject();
    m_Window.LastBuild = engine->Result;
    if (isBuilt && !engine->Result.CheckSum.isEmpty())
        m_Window.Inputs.Seal(ProjectImage(m_Window.Current.Project->ProjectFile(), ".hex"));
    return isBuilt;
}

QString TBuildCommands::BuildBuildVelmor_QTP(const QString &target, int configValue, const QString &chip,
                                             bool isFilled) {
    QString checkSum;
    m_Window.Current.RunExclusively([&] {
        TWindowBuildHost host(m_Window);
        RunGuarded("TForm_MainWindow::BuildBuildVelmor_QTP", [&] {
            checkSum = BuildBlankImage(host, m_Window.Brand, {chip, configValue, isFilled}, target);
        });
        return true;
    });
    return checkSum;
}

// Builds the project. Updates the breakpoints even if the build has failed, because the build may have
// deleted the debugger's tables.
bool TBuildCommands::Build() {
    return m_Window.Current.RunExclusively([this] {
        m_Window.PageControl_OS->setCurrentWidget(m_Window.TabSheet_Output);
        m_Window.Views->ShowDebugStatusMessage(dsStopped);
        m_Window.LastBuild.Messages.Errors = 1; // stays 1 if an exception ends the build
        bool isBuilt = false;
        RunGuarded("TForm_MainWindow::BuildBuildVelmor 6", [&] { isBuilt = BuildBuildVelmor(); });
        TargetState.SetProgram(false); // the target still has the program of an earlier build
        m_Window.Source->UpdateBreakpoint();
        m_Window.Source->ClearExecutionLine();
        if (isBuilt)
            UseBuildResult();
        else
            ShowFirstError();
        return isBuilt;
    });
}

void TBuildCommands::UseBuildResult() {
    const TProjectManager &project = *m_Window.Current.Project;
    m_Window.Symbols->RefreshEquWatchViews();
    if (m_Window.Current.IsLibrary) {
        TWindowBuildHost host(m_Window);
        host.AddOutput({"Making library...."});
        // The external compiler has already created the library during the build.
        const bool isMade = UsesExternalCompiler(project) || MakeProjectLibrary(host, project);
        host.AddOutput({isMade ? "Make library success !" : "Error! make library fail."});
        if (!isMade) m_Window.ShowOutput();
    } else if (SoftwareEmulatorMode) {
        m_Window.Debug->SimulDeviceReset();
        m_Window.Debug->BuildAndDownloadToSimulator();
    }
}

void TBuildCommands::MainMenu_BuildBuildClick() {
    StopRunThen([this] {
        if (Build()) RepeatWarnings();
    });
}

void TBuildCommands::MainMenu_BuildBuildAndDownloadToICEClick() {
    StopRunThen([this] { BuildAndDownload(); });
}

void TBuildCommands::RebuildProgram() {
    if (SoftwareEmulatorMode)
        MainMenu_BuildBuildClick();
    else
        MainMenu_BuildBuildAndDownloadToICEClick();
}

bool TBuildCommands::BuildAndDownload() {
    // For some chips, the board itself uses bit 15 of the configuration word, so the project must leave this
    // bit clear. The bit is cleared before the build, because a later change would make the new program out
    // of date.
    int &configValue = m_Window.Current.Project->m_ConfigValue;
    if (LeavesBit15ToBoard(m_Window.Current.Chip->ChipName)) configValue = Off(15).PutInto(configValue);
    const bool isLoaded = Build() && m_Window.Current.RunExclusively(
                                         [this] { return m_Window.BoardCommands->DownloadToBoard(); });
    if (isLoaded)
        RepeatWarnings();
    else
        m_Window.ShowOutput();
    return isLoaded;
}

// Shows the warnings again at the end of the output list. The other lines of a successful build follow the
// warnings, so the user would have to scroll up to see them.
void TBuildCommands::RepeatWarnings() {
    constexpr int most = 5; // enough, because the summary shows how many there are
    QStringList output;
    for (int row = 0; row < m_Window.ListBox_Output->count(); ++row)
        output << m_Window.ListBox_Output->item(row)->text();
    const QStringList warnings = WarningsAmong(output).mid(0, most);
    if (!warnings.isEmpty())
        TWindowBuildHost(m_Window).AddOutput(warnings + QStringList(m_Window.LastBuild.Messages.Summary()));
}

// Scrolls the output list to the first error, which may be far above the end.
void TBuildCommands::ShowFirstError() {
    m_Window.ShowOutput();
    QListWidget &output = *m_Window.ListBox_Output;
    TMessageCount count;
    for (int row = 0; row < output.count() && !count.Errors; ++row) {
        count.Add({output.item(row)->text()});
        if (count.Errors) output.scrollToItem(output.item(row));
    }
}

// Compiles the active page. This does not change the program on the board or in the simulator.
void TBuildCommands::MainMenu_BuildCompileFileClick() {
    TEditor *editor = m_Window.Pages.GetEditor();
    if (!m_Window.Current.Project || !editor || !m_Window.Files->SaveEditorPage(editor)) return;
    CompileActiveFile();
}

void TBuildCommands::CompileActiveFile() {
    m_Window.Current.RunExclusively([this] {
        TWindowBuildHost host(m_Window);
        TProjectManager &project = *m_Window.Current.Project;
        TBuildEngine engine(host, project, *m_Window.Current.Chip, m_Window.Brand,
                            project.m_Compiler == "PICC" ? PiccFileBuild : FileBuild);
        const bool isGood = engine.CompileFile(m_Window.Pages.GetEditor()->GetFileName());
        m_Window.LastBuild.Messages = engine.Result.Messages;
        if (!isGood) ShowFirstError();
        return isGood;
    });
}

// Only changes which of the two menu items is checked. Builds do not depend on this setting.
void TBuildCommands::FlipConfiguration() {
    m_bReleaseConfiguration = !m_bReleaseConfiguration;
    QAction *chosen = m_bReleaseConfiguration ? m_Window.MainMenu_BuildConfigurationRelease
                                              : m_Window.MainMenu_BuildConfigurationDebug;
    chosen->setChecked(true);
}

void TBuildCommands::ListBox_OutputDblClick() {
    const QListWidget &list = *m_Window.ListBox_Output;
    if (!m_Window.Current.Project || list.currentRow() < 1) return; // line 0 is "Compiling ..."
    QString line = list.currentItem()->text();
    if (auto location = LocationOfOutputLine(line)) {
        if (m_Window.Search->OpenLocation(list, location->File, location->Line))
            m_Window.Source->SetHighlightLine(location->File, m_Window.Pages.GetEditor()->CaretY());
    } else if (line.contains("LINK: Error: Program Address Conflict") || line.contains("or Overlap")) {
        ShowMemoryOverlapList(line);
    }
}

void TBuildCommands::ShowMemoryOverlapList(const QString &outputLine) {
    const std::vector<OverLapNode> nodes = ReadConflictFile(ConflictFileOf(outputLine));
    if (nodes.empty()) return;
    // The OK button must remain on the screen. So the message only contains as many source locations as fit,
    // and then their total number. Message boxes wrap long paths at half the width of the screen, or at 500
    // pixels.
    const QSize screen = m_Window.screen()->availableSize();
    const QRect room(0, 0, std::min(screen.width() / 2, 500) - 100, screen.height() - 150);
    const int flags = Qt::TextWordWrap | Qt::TextExpandTabs;
    QString text;
    for (const OverLapNode &node : nodes) {
        const QString location =
            QString("0x%1 : \n\tFile : %2\n\tLine : %3\n")
                .arg(node.Address, QDir::toNativeSeparators(node.FileName), node.Lines.join(", "));
        const QRect needed = m_Window.fontMetrics().boundingRect(room, flags, text + location);
        if (!text.isEmpty() && needed.height() > room.height()) {
            text += QString("... (%1)\n").arg(nodes.size());
            break;
        }
        text += location;
    }
    ShowMessageBox("Memory Overlap List", text);
    const QString file = WithSlashes(nodes.front().FileName);
    const int line = nodes.front().Lines.last().toInt();
    if (m_Window.Pages.OpenFileAtLine(file, line)) m_Window.Source->SetHighlightLine(file, line);
}

// Opens the window for libraries. If the project's library does not exist yet, creates it first.
void TBuildCommands::MainMenu_MakeLibraryClick() {
    TWindowBuildHost host(m_Window);
    const TProjectManager *project = m_Window.Current.Project.get();
    if (project && !QFileInfo::exists(LibraryOf(*project)))
        (void)LibrarianOf(host, *project)
            .CreateLibrary(LibraryOf(*project), ObjectsOf(*project), SourcesOf(*project));
    Form_MakeLibrary->ShowLibrary(host, project);
}
