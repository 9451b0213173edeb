#include "ide/debugger/DebugCommands.h"
#include "ide/board/BoardCommands.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/PanelCommands.h"
#include "ide/debugger/RunCommands.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"
#include "ide/tools/LcdCommands.h"
#include "ide/variables/VariableCommands.h"

#include <QScrollBar>
#include <QTabWidget>

TDebugCommands::TDebugCommands(TForm_MainWindow &window)
    : m_Window(window), m_Host(window), m_EmulateManager(m_Host), m_LookAhead(m_Host) {}
TDebugCommands::~TDebugCommands() = default;

void TDebugCommands::BindCommands() {
    using T = TDebugCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.UseSoftwareEmulator, this, &T::UseSoftwareEmulatorClick);
    w.Bind(w.MainMenu_DebugResetICE, this, &T::MainMenu_DebugResetICEClick);
    w.Bind(w.MainMenu_DebugDebugWithListFile, this, &T::MainMenu_DebugDebugWithListFileClick);
    w.Bind(w.MainMenu_DebugDebugWithSourceFile, this, &T::MainMenu_DebugDebugWithSourceFileClick);
}

// ---- The open project

void TDebugCommands::OpenDebugger() {
    TProjectManager &project = *m_Window.Open.Project;
    const TChipProperty &chip = *m_Window.Open.Chip;
    const QString mappedChip = m_Window.Brand.EffectiveChipName(project.m_ChipType);
    project.m_BestIrcfValue =
        TrimField(*chip.Config) ? OscillatorTrim(*chip.Config, project.m_ConfigValue) : -1;
    m_Window.Board->m_Board.SetChipProperty(chip, mappedChip);
    m_LookAhead.SetChipProperty(chip, mappedChip);
    m_Window.Debugger = std::make_unique<TDebuggerManager>(m_Host, m_LookAhead, project, chip, mappedChip);
    m_Window.Run->m_bRebuildRequired = true;
    m_Window.Panels->SetTarget(&GetTarget());
}

void TDebugCommands::CloseDebugger() {
    m_Window.Panels->SetTarget(nullptr);
    m_Window.Variables->ClearVariables();
    m_Window.Debugger.reset();
    m_Window.Source->UpdateBreakpoint(false);
}

// ---- The target

TTarget &TDebugCommands::GetTarget() {
    if (SoftwareEmulatorMode) return m_EmulateManager;
    return m_Window.Board->m_Board;
}

void TDebugCommands::EndRun(const std::function<void()> &work) {
    ++m_nLastCommand;
    GetTarget().EndRun([work] { Guarded("TForm_MainWindow::EndRun", work); });
}

void TDebugCommands::EndRunForNext(const std::function<void()> &run) {
    EndRun([=, this, command = m_nLastCommand + 1] {
        if (command == m_nLastCommand) run();
    });
}

void TDebugCommands::UseSoftwareEmulatorClick() {
    const bool toSimulator = m_Window.UseSoftwareEmulator->isChecked();
    EndRun([=, this] { SwitchTarget(toSimulator); });
}

void TDebugCommands::SwitchTarget(bool toSimulator) {
    SoftwareEmulatorMode = toSimulator;
    m_Window.Run->m_bRebuildRequired = true;
    m_Window.Panels->SetTarget(&GetTarget());
    if (toSimulator) {
        ResetTarget();
        DebugState = dsStopped;
    }
    if (m_Window.Open.Project) m_Window.Open.Project->m_SoftwareSimulate = toSimulator;
    m_Window.UpdateMenuState();
}

// ---- Reset

void TDebugCommands::MainMenu_DebugResetICEClick() {
    if (m_Window.Open.Chip) EndRun([this] { ResetTarget(); });
}

void TDebugCommands::ResetTarget() {
    m_Window.Run->StopStepTimers();
    SoftwareEmulatorMode ? SimulDeviceReset() : m_Window.Board->ResetBoard();
}

void TDebugCommands::SimulDeviceReset() {
    m_EmulateManager.Reset();
    GetDeviceStatus(true);
    m_Window.Lcd->EndLcdDebugDisplay();
    ShowDebugStatusMessage(dsStopped);
    const bool isOutOfDate = DebugState == dsOutOfDate;
    if (!isOutOfDate) DebugState = dsStopped;
    m_Window.ShowOutputLine(isOutOfDate ? "Device Reset Fail !" : "Device Reset Success !");
}

// ---- Load

void TDebugCommands::BuildAndDownloadToSimulator() {
    if (m_Window.LastBuild.Messages.Errors > 0 || !m_Window.Debugger) return;
    DebugState = dsOutOfDate; // until all has gone well
    Guarded("TForm_MainWindow::MainMenu_BuildBuildAndDownloadToICEClick", [this] {
        LoadProgram();
        DebugState = dsStopped;
        m_Window.Run->m_bRebuildRequired = false;
    });
    ShowDebugStatusMessage(dsStopped);
}

void TDebugCommands::LoadProgram() {
    m_EmulateManager.SetChipProperty(*m_Window.Open.Chip,
                                     m_Window.Brand.EffectiveChipName(m_Window.Open.Project->m_ChipType));
    m_EmulateManager.UpdateDebugObjects(m_Window.Debugger->GetLSTObject(), m_Window.Debugger->GetSCDObject());
    ShowProgram();
}

void TDebugCommands::ShowProgram() {
    TProjectManager &project = *m_Window.Open.Project;
    const TChipProperty &chip = *m_Window.Open.Chip;
    if (project.m_ChipSize <= 0 || project.m_ChipSize > 0x8001) project.m_ChipSize = chip.RomSize;
    if (chip.RomSize <= 16384)
        m_Window.Variables->InitialVariables();
    else
        m_Window.ShowOutputLine("C variables are not shown for chips with more than 16384 words of ROM.");
    GetDeviceStatus(true);
    m_Window.Lcd->EndLcdDebugDisplay();
    ShowVariables();
}

void TDebugCommands::ShowVariables() {
    const TProjectManager &project = *m_Window.Open.Project;
    const bool isAssembler = project.m_Compiler == "ASM";
    const QStringList report = isAssembler ? QStringList() : m_Window.Variables->RamUsageReport();
    if (!report.isEmpty()) {
        const QString border(42, '=');
        m_Window.ListBox_Output->addItems(QStringList(border) + report);
        m_Window.ShowOutputLine(border);
    }
    m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Memory);
    QTabWidget &symbols = *m_Window.PageControl_CVAV; // programs of banked chips name nothing in the R-plane
    symbols.setTabVisible(symbols.indexOf(m_Window.TabSheet_ASM_R_Plane),
                          !IsBankedChip(m_Window.Brand.EffectiveChipName(project.m_ChipType)));
    symbols.setCurrentWidget(isAssembler ? m_Window.TabSheet_ASM_F_Plane1 : m_Window.TabSheet_CVariables);
}

// ---- The views

template <size_t Size> static void Copy(const QByteArray &memory, std::array<uint8_t, Size> &image) {
    image.fill(0);
    std::copy_n(memory.begin(), std::min<size_t>(memory.size(), Size), image.begin());
}

void TDebugCommands::GetDeviceStatus(bool goToLine) {
    if (!m_Window.Debugger) return;
    TTarget &target = GetTarget();
    const SimRegisterState state = target.GetRegisterState();
    const QByteArray fPlane = target.ReadMemory(TMemorySpace::FPlane),
                     rPlane = target.ReadMemory(TMemorySpace::RPlane),
                     third = target.ReadMemory(TMemorySpace::Third);
    Copy(fPlane, m_RamImages.FPlane);
    Copy(rPlane, m_RamImages.RPlane);
    Copy(third, m_RamImages.Eeprom);
    m_Window.Panels->ShowMemory();
    m_Window.Source->ShowExecutionLine(state.PC, goToLine);
    m_Window.Variables->UpdateVariables(state.PC);
    m_Window.Panels->ShowRegisterState(state);
    m_Window.Lcd->ShowLcdMemory();
}

void TDebugCommands::ShowDebugStatusMessage(TDebugState state, bool isAutomatic) {
    static const struct {
        TDebugState State;
        const char *Text, *AutomaticText = Text;
    } texts[] = {
        {dsGo, "Go ..."},
        {dsFreeRun, "Free Run ..."},
        {dsSingleStep, "Single Step ...", "Auto Single Step ..."},
        {dsPause, "Pause"},
        {dsStepOver, "Step Over ...", "Auto Step Over ..."},
        {dsStepOut, "Step Out ..."},
    };
    QString text;
    for (const auto &row : texts)
        if (row.State == state) text = isAutomatic ? row.AutomaticText : row.Text;
    const bool isRun = state == dsGo || state == dsFreeRun;
    QLabel &panel = *m_Window.StatusBar_Edit_Panels[spDebugStatus];
    QPalette colors;
    if (isRun) {
        colors.setColor(QPalette::Window, Qt::blue);
        colors.setColor(QPalette::WindowText, Qt::white);
    }
    panel.setPalette(colors);
    panel.setAutoFillBackground(isRun);
    panel.setText(text);
    m_Window.Timer_DebugStatusDisplay->SetEnabled(isRun);
}

// ---- Source lines or the listing

// A click on the item that is checked already chooses the other one.
void TDebugCommands::SetSourceMode(bool on) {
    TProjectManager *project = m_Window.Open.Project.get();
    if (project && bool(project->m_DebugWithSourceCode) == on) on = !on;
    if (!on) m_Window.Timer_SearchSourceCode->SetEnabled(false);
    m_Window.MainMenu_DebugDebugWithSourceFile->setChecked(on);
    m_Window.MainMenu_DebugDebugWithListFile->setChecked(!on);
    if (project) project->m_DebugWithSourceCode = on;
}
