#include "ide/debugger/ui/DebugCommands.h"

#include "ide/board/IceBoard.h"
#include "ide/board/ui/BoardCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/emulator/EmulateManager.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/ui/VariableCommands.h"

TDebugCommands::TDebugCommands(TForm_MainWindow &window)
    : m_Window(window), m_LookAhead(new TSimulator(*window.Target->Host)) {}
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
    TProjectManager &project = *m_Window.Current.Project;
    const TChipProperty &chip = *m_Window.Current.Chip;
    const QString mappedChip = m_Window.Brand.EffectiveChipName(project.m_ChipType);
    project.m_BestIrcfValue =
        TrimField(*chip.Config) ? OscillatorTrim(*chip.Config, project.m_ConfigValue) : -1;
    m_Window.Target->Board->SetChipProperty(chip, mappedChip);
    m_LookAhead->SetChipProperty(chip, mappedChip);
    // The user can select symbols and edit memory before the first build. Remove the values of the previous
    // project, because the views would show them as values of this project.
    m_Window.Target->Simulator->SetChipProperty(chip, mappedChip);
    m_Window.Target->Simulator->Reset();
    m_Window.Target->Registers = {};
    m_Window.Target->Images = {};
    m_Window.Debugger =
        std::make_unique<TDebuggerManager>(*m_Window.Target->Host, *m_LookAhead, project, chip, mappedChip);
    TargetState.SetProgram(false);
    m_Window.Source->UpdateBreakpoint(false);
}

void TDebugCommands::CloseDebugger() {
    m_Window.Variables->ClearVariables();
    m_Window.Debugger.reset();
    m_Window.Source->UpdateBreakpoint(false);
    m_Window.Views->ShowDebugStatusMessage(dsStopped);
}

// ---- The target

void TDebugCommands::UseSoftwareEmulatorClick() {
    const bool toSimulator = m_Window.UseSoftwareEmulator->isChecked();
    m_Window.Target->StopThen([=, this] { SwitchTarget(toSimulator); });
}

void TDebugCommands::SwitchTarget(bool toSimulator) {
    SoftwareEmulatorMode = toSimulator;
    TargetState.SetProgram(false);
    m_Window.Source->ClearExecutionLine();
    m_Window.Views->ShowDebugStatusMessage(dsStopped);
    if (toSimulator) ResetTarget();
    if (m_Window.Current.Project) m_Window.Current.Project->m_SoftwareSimulate = toSimulator;
    m_Window.UpdateMenuState();
}

// ---- Reset

void TDebugCommands::MainMenu_DebugResetICEClick() {
    m_Window.Target->StopThen([this] {
        if (m_Window.Current.Project) ResetTarget();
    });
}

void TDebugCommands::ResetTarget() {
    m_Window.Target->m_bStackWarningDeclined = false;
    m_Window.StopStepTimers();
    if (SoftwareEmulatorMode)
        SimulDeviceReset();
    else
        m_Window.BoardCommands->ResetBoard();
}

void TDebugCommands::SimulDeviceReset() {
    m_Window.Target->Simulator->Reset();
    m_Window.Views->GetDeviceStatus(TargetState.HasProgram());
    m_Window.Views->ClearRunStatus();
    TargetState.LastCommand = dsStopped;
    m_Window.ShowOutputLine("Device Reset Success !");
}

// ---- Load

void TDebugCommands::BuildAndDownloadToSimulator() {
    if (m_Window.LastBuild.Messages.Errors > 0 || !m_Window.Debugger) return;
    TargetState.SetProgram(false); // until the program has been loaded without an error
    RunGuarded("TForm_MainWindow::MainMenu_BuildBuildAndDownloadToICEClick", [this] {
        LoadProgram();
        TargetState.SetProgram(true);
    });
    m_Window.Views->ShowDebugStatusMessage(dsStopped);
}

void TDebugCommands::LoadProgram() {
    m_Window.Target->Simulator->SetChipProperty(
        *m_Window.Current.Chip, m_Window.Brand.EffectiveChipName(m_Window.Current.Project->m_ChipType));
    m_Window.Target->Simulator->UpdateDebugObjects(m_Window.Debugger->GetLSTObject(),
                                                   m_Window.Debugger->GetSCDObject());
    m_Window.Views->ShowProgram();
}

// ---- Debug with source lines or with the listing

// If the user clicks the menu item that is already checked, switches to the other mode.
void TDebugCommands::SetSourceMode(bool on) {
    TProjectManager *project = m_Window.Current.Project.get();
    if (project && bool(project->m_DebugWithSourceCode) == on) on = !on;
    if (!on) m_Window.Timer_SearchSourceCode->SetEnabled(false);
    m_Window.MainMenu_DebugDebugWithSourceFile->setChecked(on);
    m_Window.MainMenu_DebugDebugWithListFile->setChecked(!on);
    if (project) project->m_DebugWithSourceCode = on;
}
