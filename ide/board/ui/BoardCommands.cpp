#include "ide/board/ui/BoardCommands.h"

#include "ide/board/BoardLoader.h"
#include "ide/board/IceBoard.h"
#include "ide/build/ui/WindowBuildHost.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/Dialogs.h"
#include "platform/controls/QuietWait.h"

#include <QFileInfo>

TBoardCommands::TBoardCommands(TForm_MainWindow &window) : m_Window(window), m_Board(*window.Target->Board) {
    m_Board.WhileBusy = PaintWindows;
    m_Board.OnError = [this](const QString &reason) { BoardHasFailed(reason); };
    m_Board.OnConnected = [this] { BoardWasConnected(); };
}

void TBoardCommands::BindCommands() {
    using T = TBoardCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_DebugInitializeICEBoard, this, &T::MainMenu_DebugInitializeICEBoardClick);
    w.Bind(w.Timer_USBConnectionStatus, &QTimer::timeout, this, &T::Timer_USBConnectionStatusTimer);
    w.Timer_USBConnectionStatus->SetEnabled(true);
    BindPowerEvents();
}

TBoardLoader TBoardCommands::Loader(TBuildHost &host) {
    return {m_Board,
            host,
            *m_Window.Current.Project,
            *m_Window.Current.Chip,
            m_Window.Brand,
            Form_ProjectSettingsWindowKelpA->SupplyVoltage()};
}

// After an error, the state of the board is unknown, so its program can no longer be debugged.
void TBoardCommands::BoardHasFailed(const QString &reason) {
    m_Window.StopStepTimers();
    TargetState.SetProgram(false);
    m_Window.Source->ClearExecutionLine();
    m_Window.Views->ClearRunStatus();
    m_Window.ShowOutput();
    m_Window.ShowOutputLine(reason);
}

// ---- Download

bool TBoardCommands::DownloadToBoard() {
    const TProjectManager &project = *m_Window.Current.Project;
    TWindowBuildHost host(m_Window);
    TBoardLoader loader = Loader(host);
    TargetState.SetProgram(false); // until the download has succeeded
    if (!loader.Load(ProjectProduct(project.ProjectFile(), ".BIN"))) return false;
    m_Window.Views->ShowProgram();
    if (!loader.FinishLoad()) return false;
    m_Window.Views->ShowDebugStatusMessage(dsStopped);
    if (m_Window.Target->Registers.PC != 0) {
        ShowMessageBox({}, "ICE board has error, please check: \n"
                           "  1. Check external crystal if external crystal of config be selected.\n"
                           "  2. Check external power supply if EV board use external power.");
        return false;
    }
    TargetState.SetProgram(true);
    if (project.m_Compiler == "PICC") ResetBoard(false);
    return true;
}

// ---- Reset

void TBoardCommands::ResetBoard(bool goToLine) {
    TWindowBuildHost host(m_Window);
    if (!Loader(host).Reset()) {
        TargetState.SetProgram(false);
        return;
    }
    if (TargetState.HasProgram()) RunToFirstSourceLine();
    m_Window.Views->GetDeviceStatus(goToLine && TargetState.HasProgram());
    m_Window.Views->ClearRunStatus();
    TargetState.LastCommand = dsStopped;
}

void TBoardCommands::ResetWithoutProject() {
    if (m_Board.Status() != 1) return;
    TWindowBuildHost host(m_Window);
    RunGuarded("TForm_MainWindow::SaveProjectBeforeClose",
               [&] { ::ResetBoard(m_Board, host, m_Window.Brand); });
}

// Runs a C program through its startup code until it reaches the user's code.
void TBoardCommands::RunToFirstSourceLine() {
    constexpr int timeLimit = 5000;
    const TProjectManager &project = *m_Window.Current.Project;
    if (project.m_Compiler == "ASM" || project.m_CFiles.isEmpty() || !m_Window.Debugger) return;
    TDebuggerManager &debugger = *m_Window.Debugger;
    const TSCDObject &lines = debugger.GetSCDObject();
    const auto isInC = [&](int address) {
        const SCD *line = lines.FindAddress(address);
        return line && ExtensionOf(line->strFullName).toUpper() == ".C" &&
               QFileInfo::exists(line->strFullName);
    };
    const int start = m_Board.GetRegisterState().PC;
    if (!lines.FindAddress(start) || isInC(start)) return;
    if (lines.GetCount() == 1)
        return m_Window.ShowOutputLine("Note:\n SCD is Empty ! Please check your project, again.\n");

    TStopList stops;
    if (project.m_Compiler == "PICC" && start == 0 && lines.GetMainAddress() > 0)
        stops.push_back(lines.GetMainAddress());
    else
        debugger.NextStops().GetNextCSourceCodeAddressBySimulator(start, stops);
    if (!stops.empty()) {
        QTimer limit;
        limit.setSingleShot(true);
        QObject::connect(&limit, &QTimer::timeout, [this] { m_Board.Halt(); });
        limit.start(timeLimit);
        m_Board.Run({stops[0]});
    }
    if (!isInC(m_Board.GetRegisterState().PC))
        m_Window.ShowOutputLine("The program has not reached a line of C source code.");
}

// ---- Start

void TBoardCommands::MainMenu_DebugInitializeICEBoardClick() {
    if (m_Window.Debugger) m_Window.Target->StopThen([this] { InitializeBoard(); });
}

void TBoardCommands::InitializeBoard() {
    if (!m_Window.Debugger) return;
    TWindowBuildHost host(m_Window);
    m_Window.StopStepTimers();
    TargetState.SetProgram(false);
    host.ClearOutput();
    if (!Loader(host).Initialize()) return;
    m_Window.Views->ClearRunStatus();
}
