#pragma once

#include "ide/debugger/DebugState.h"
#include "ide/debugger/StepPlan.h"

class TForm_MainWindow;
class TTarget;
class TTimer;

// The commands that let the program run: Go, Free Run, Run to Cursor, Pause and the steps. They return when
// the program has stopped and the views have been updated. TDebugTarget describes what can happen while
// they wait.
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
    // Returns false if the step could not start, if another command has interrupted it, or if the program
    // cannot continue. isAutomatic: true if a timer has started the step instead of the user.
    bool Step(TDebugState command, bool isAutomatic);
    void StepByTimer(TTimer &timer, TDebugState command);
    void StartSteps(TTimer &timer, TDebugState command);
    void RunToCursor();

    // ---- Conditions of every run. If one of these returns false, the run must not start.

    // Offers a build if the source files or the project settings have changed since the last build. The user
    // can also choose to run the old program. If the target has no program, all commands need a build: Single
    // Step asks before it starts one (mayDecline is true), and the other commands only announce it.
    // isAutomatic: true if the question may appear while the user is typing.
    bool EnsureProgramToRun(bool mayDecline, bool isAutomatic = false);
    // If the address is outside of the program, shows a message and resets the target.
    bool CheckAddressOrReset(int address);
    // If there are more stops than the chip supports, shows a message.
    bool CheckBreakpointLimit(const TStopList &stops);

    int MaxStops() const;          // the number of addresses at which the chip can stop in one run
    TStopList Breakpoints() const; // the addresses of the user's breakpoints
    int ProgramCounter();
    // Calls "run", which waits until the program stops, and then updates all views. Returns false if the user
    // has paused the program at an address outside of its code. In this case, the target has been reset.
    bool Run(TDebugState command, const std::function<void(TTarget &target)> &run, bool isAutomatic = false);
    // Offers a reset after a stack error. Returns false if the program cannot continue without a reset.
    bool AskAboutStack();

    TForm_MainWindow &m_Window;
};
