// Part of TBoardCommands: the connection to the emulator board, and the timers while the system sleeps.

#include "ide/board/IceBoard.h"
#include "ide/board/ui/BoardCommands.h"
#include "ide/debugger/DebugState.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/Paths.h"
#include "platform/controls/PowerEvents.h"

#include <QElapsedTimer>
#include <QFileInfo>

#include <algorithm>

void TBoardCommands::Timer_USBConnectionStatusTimer() {
    static const struct {
        const char *Picture, *Text;
    } views[] = {{"usb-disconnect.ico", " Disconnected ..."},
                 {"usb-connect.ico", " Connecting ..."},
                 {"usb-connect.ico", " Software board ..."}};
    // If a board is plugged in but does not answer, each check blocks the IDE for seconds. So the pause after
    // a check is at least 15 times as long as the check itself. But if the board has only just been
    // disconnected, the pause is short, because the board may soon be back.
    constexpr qint64 interval = 2000, pause = 15;
    QElapsedTimer check;
    check.start();
    const TIceBoard::TConnection connection = m_Board.CheckConnection();
    const bool hadBoard = m_HasBoard;
    m_HasBoard = connection != TIceBoard::NoBoard;
    const bool isNewlyMissing = hadBoard && !m_HasBoard;
    m_Window.Timer_USBConnectionStatus->SetInterval(
        int(isNewlyMissing ? interval : std::max(interval, pause * check.elapsed())));
    const auto &view = views[connection];
    const QString picture = ProgramFolder() + view.Picture;
    const QString image = QFileInfo::exists(picture)
                              ? QString("<img src='%1' height='16' style='vertical-align: top'>").arg(picture)
                              : QString();
    m_Window.SetStatusText(spConnection, image + view.Text);
}

// The board may now contain a different program, so the previous program can no longer be debugged. If it was
// running, WaitForStop() reports the error.
void TBoardCommands::BoardWasConnected() {
    if (!SoftwareEmulatorMode && TargetState.HasProgram() && m_Board.IsStopped())
        BoardHasFailed(TIceBoard::ConnectionLost);
    m_Window.Timer_USBConnectionStatus->SetInterval(1); // updates the status bar immediately
}

void TBoardCommands::BindPowerEvents() {
    auto *power = new TPowerEvents(&m_Window);
    m_Window.Bind(power, &TPowerEvents::Suspending, this, &TBoardCommands::Suspend);
    m_Window.Bind(power, &TPowerEvents::Resumed, this, &TBoardCommands::Resume);
}

void TBoardCommands::Suspend() {
    m_Board.Suspend();
    SaveAndStopTimers();
}

void TBoardCommands::Resume() {
    RestoreTimers();
    m_Board.Resume();
}

static const struct {
    TTimer *TMainWindowControls::*Timer;
    void (TAutoSave::*Set)(bool enabled, quint32 interval);
    void (TAutoSave::*Get)(bool &enabled, quint32 &interval);
} Timers[] = {
#define TIMER(name)                                                                                          \
    { &TMainWindowControls::Timer_##name, &TAutoSave::Set##name, &TAutoSave::Get##name }
    TIMER(AutoSingleStep),      TIMER(AutoStepOver), TIMER(DebugStatusDisplay),
    TIMER(USBConnectionStatus), TIMER(ReloadFile),   TIMER(KillHint),
#undef TIMER
};

void TBoardCommands::SaveAndStopTimers() {
    for (const auto &row : Timers) {
        TTimer &timer = *(m_Window.*row.Timer);
        (m_AutoSave.*row.Set)(timer.Enabled(), timer.Interval());
        timer.SetEnabled(false);
    }
}

void TBoardCommands::RestoreTimers() {
    for (const auto &row : Timers) {
        bool enabled = false;
        quint32 interval = 0;
        (m_AutoSave.*row.Get)(enabled, interval);
        if (!interval) continue; // this timer was not saved
        TTimer &timer = *(m_Window.*row.Timer);
        timer.SetInterval(int(interval));
        timer.SetEnabled(enabled);
    }
}
