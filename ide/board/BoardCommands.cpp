#include "ide/board/BoardLoader.h"
#include "ide/build/BuildPaths.h"
#include "ide/build/WindowBuildHost.h"
#include "ide/chip/ChipProperty.h"
#include "ide/settings/ProjectSettingsWindowKelpA.h"
#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"
#include "platform/controls/QuietWait.h"

#include <QFileInfo>

TBoardCommands::TBoardCommands(TForm_MainWindow &window) : m_Board(window.DebugHost()), m_Window(window) {
    m_Board.WhileBusy = PaintWindows;
    m_Board.OnFault = [this](const QString &reason) { BoardHasFailed(reason); };
}

void TBoardCommands::BindCommands() {
    using T = TForm_MainWindow;
    T &w = m_Window;
    w.Bind(w.MainMenu_DebugInitializeICEBoard, &T::MainMenu_DebugInitializeICEBoardClick);
    w.Bind(w.Timer_USBConnectionStatus, &QTimer::timeout, &T::Timer_USBConnectionStatusTimer);
    w.Timer_USBConnectionStatus->SetEnabled(true);
    BindPowerEvents();
}

TBoardLoader TBoardCommands::Loader(TBuildHost &host) {
    return {m_Board,
            host,
            *m_Window.m_pProjectManager,
            *m_Window.m_pChipProperty,
            m_Window.m_UiProcess,
            Form_ProjectSettingsWindowKelpA->SupplyVoltage()};
}

// Nobody knows what it holds now.
void TBoardCommands::BoardHasFailed(const QString &reason) {
    m_Window.StopStepTimers();
    DebugState = dsOutOfDate;
    m_Window.ShowDebugStatusMessage(dsStopped);
    m_Window.PageControl_OS->setCurrentWidget(m_Window.TabSheet_Output);
    m_Window.ShowOutputLine(reason);
}

// ---- Download

bool TBoardCommands::DownloadToBoard() {
    const TProjectManager &project = *m_Window.m_pProjectManager;
    TWindowBuildHost host(m_Window);
    TBoardLoader loader = Loader(host);
    DebugState = dsOutOfDate; // until all has gone well
    if (!loader.Load(ProjectProduct(project.ProjectFile(), ".BIN"))) return false;
    m_Window.ShowProgram();
    if (!loader.FinishLoad()) return false;
    m_Window.ShowDebugStatusMessage(dsStopped);
    if (m_Window.m_IceStatus.PC != 0) {
        ShowMessageBox({}, "ICE board has error, please check: \n"
                           "  1. Check external crystal if external crystal of config be selected.\n"
                           "  2. Check external power supply if EV board use external power.");
        return false;
    }
    DebugState = dsStopped;
    m_Window.m_bRebuildRequired = false;
    if (project.m_Compiler == "PICC") ResetBoard();
    return true;
}

// ---- Reset

void TBoardCommands::ResetBoard() {
    TWindowBuildHost host(m_Window);
    if (!Loader(host).Reset()) {
        DebugState = dsOutOfDate;
        return;
    }
    RunToFirstSourceLine();
    m_Window.GetDeviceStatus(true);
    m_Window.EndLcdDebugDisplay();
    m_Window.ShowDebugStatusMessage(dsStopped);
    if (DebugState != dsOutOfDate) DebugState = dsStopped;
}

// A C program begins with code that the user has not written.
void TBoardCommands::RunToFirstSourceLine() {
    constexpr int timeLimit = 5000;
    const TProjectManager &project = *m_Window.m_pProjectManager;
    if (project.m_Compiler == "ASM" || project.m_CFiles.isEmpty() || !m_Window.m_pDebuggerManager) return;
    TDebuggerManager &debugger = *m_Window.m_pDebuggerManager;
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
        m_Board.ClearBreakpoints();
        m_Board.AddBreakpoint(int(stops[0]));
        QTimer limit;
        limit.setSingleShot(true);
        QObject::connect(&limit, &QTimer::timeout, [this] { m_Board.Halt(); });
        limit.start(timeLimit);
        m_Board.Run();
    }
    if (!isInC(m_Board.GetRegisterState().PC))
        m_Window.ShowOutputLine("The program has not come to a line of a C source.");
}

// ---- Start

void TBoardCommands::MainMenu_DebugInitializeICEBoardClick() {
    if (m_Window.m_pDebuggerManager) m_Window.EndRun([this] { InitializeBoard(); });
}

void TBoardCommands::InitializeBoard() {
    if (!m_Window.m_pDebuggerManager) return;
    TWindowBuildHost host(m_Window);
    m_Window.StopStepTimers();
    m_Window.m_bRebuildRequired = true;
    host.ClearOutput();
    DebugState = dsOutOfDate;
    if (!Loader(host).Initialize()) return;
    m_Window.EndLcdDebugDisplay();
    m_Window.ShowDebugStatusMessage(dsStopped);
    DebugState = dsStopped;
}
