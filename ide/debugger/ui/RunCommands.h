#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/debugger/StepPlan.h"

class TForm_MainWindow;
class TTarget;
class TTimer;

// The commands that let the program run: Go, Pause and the steps. Each returns when the program stands again
// and the views show it; events are processed meanwhile. A command that arrives during a run ends that first.
class TRunCommands {
public:
    explicit TRunCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void MainMenu_DebugGoClick() { StartRun(dsGo, &TRunCommands::Go); }
    void MainMenu_DebugFreeRunClick() { StartRun(dsFreeRun, &TRunCommands::FreeRun); }
    void MainMenu_DebugPauseClick();
    void MainMenu_BuildBuildAndDebugRunClick();

    // ---- StepCommands.cpp
    void MainMenu_DebugRunToCursorClick();
    void MainMenu_DebugSingleStepClick() { StartStep(dsSingleStep); }
    void MainMenu_DebugStepOverClick() { StartStep(dsStepOver); }
    void MainMenu_DebugStepOutClick() { StartStep(dsStepOut); }
    void MainMenu_DebugAutoSingleStepClick();
    void MainMenu_DebugAutoStepOverClick();
    void Timer_AutoSingleStepTimer();
    void Timer_AutoStepOverTimer();

private:
    void StartRun(TDebugState command, void (TRunCommands::*run)());
    void Go();
    void FreeRun();

    void StartStep(TDebugState command);
    bool Step(TDebugState command, bool isAutomatic); // false: refused, or ended by another command
    void StepByTimer(TTimer &timer, TDebugState command);
    void StartSteps(TTimer &timer, TDebugState command);
    void RunToCursor();

    // What every run needs. False: it must not begin, which was told or asked.
    bool EnsureProgramToRun(bool mayDecline, bool isAutomatic = false); // else it is built, if the user likes
    bool CheckAddressOrReset(int address);                              // else the target is reset
    bool CheckBreakpointLimit(const TStopList &stops);

    int MaxStops() const;
    TStopList Breakpoints() const; // the user's
    int ProgramCounter();
    // Shows afterwards where the target stands. False: the user has paused outside the program.
    bool Run(TDebugState command, const std::function<void(TTarget &target)> &run, bool isAutomatic = false);
    // Offers a reset after a stack error. Returns false if the program cannot continue without a reset.
    bool AskAboutStack();

    TForm_MainWindow &m_Window;
};
