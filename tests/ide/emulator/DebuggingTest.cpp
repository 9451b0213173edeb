#include "tests/ide/DebugSession.h"

static constexpr int PBD = 6;

TEST(Debugging, StepsThroughAnAssemblerProgram) {
    for (bool listMode : {false, true}) {
        TDebugSession session("DigitCounter", "Corvo01");
        session.ListMode = listMode;
        session.BreakAt("call segments");
        EXPECT_EQ(session.Go(), "call segments");
        EXPECT_EQ(session.StepInto(), "addwf PCL,F");
        EXPECT_EQ(session.StepInto(), "retlw 0x3F");
        EXPECT_EQ(session.StepInto(), "movwf PBD");
        EXPECT_EQ(session.StepOver(), "call count");
        EXPECT_EQ(session.Register(PBD), 0x3F);
        EXPECT_EQ(session.StepOver(), "goto show");

        EXPECT_EQ(session.Go(), "call segments");
        EXPECT_EQ(session.StepOver(), "movwf PBD");
        EXPECT_EQ(session.Simulator.GetRegisterState().W, 0x06);

        EXPECT_EQ(session.RunToCursor("movlw 10"), "movlw 10");
        EXPECT_EQ(session.StepOut(), listMode ? "subwf digit,W" : "goto show");
    }
}

TEST(Debugging, ABreakpointInACalledRoutineDoesNotStopAStepOver) {
    TDebugSession session("DigitCounter", "Corvo01");
    EXPECT_EQ(session.RunToCursor("call count"), "call count");
    session.BreakAt("movlw 10");
    EXPECT_EQ(session.StepOver(), "goto show");
    EXPECT_EQ(session.Go(), "movlw 10");
}

TEST(Debugging, StepsFromOneCLineToTheNext) {
    TDebugSession session("DigitCounter", "Corvo01");
    session.SetCounterInC();
    EXPECT_EQ(session.Here(), "digit = total = 0");
    EXPECT_EQ(session.StepInto(), "PBD = segments(digit)");
    EXPECT_EQ(session.StepInto(), "count()");
    EXPECT_EQ(session.StepInto(), "++total");
    EXPECT_EQ(session.StepInto(), "if (++digit == 10)");
    EXPECT_EQ(session.StepOut(), "}");
    EXPECT_EQ(session.PC(), 7);
    EXPECT_EQ(session.StepOver(), "PBD = segments(digit)");
    EXPECT_EQ(session.StepOver(), "count()");
    EXPECT_EQ(session.StepOver(), "}");
    EXPECT_EQ(session.PC(), 7);
    EXPECT_EQ(session.RunToCursor("digit = 0"), "digit = 0");
    EXPECT_EQ(session.Register(0x20), 10);

    session.RunTo({0x11}); // in the library
    EXPECT_EQ(session.Here(), "no source");
    EXPECT_EQ(session.StepInto(), "PBD = segments(digit)");
    EXPECT_EQ(session.PC(), 5);
}

// For example, an interrupt can occur in a library function that has no source.
TEST(Debugging, AStepSkipsCallersWithoutSource) {
    TDebugSession session("DigitCounter", "Corvo01");
    session.LoadProgram({"CALL 0x3", "NOP", "GOTO 0x0", "CALL 0x6", "NOP", "RET", "NOP", "RET"});
    session.SetCSource("work();\nagain();\n\nvoid tick() {\n}\n", {"1 0 0", "2 1 2", "4 6 6", "5 7 7"});
    for (int step = 0; step < 2; ++step) {
        session.RunTo({7});
        EXPECT_EQ(step ? session.StepInto() : session.StepOver(), "again()");
    }
}

// The program waits in a loop until the user presses a key on the device.
TEST(Debugging, InputDuringARunContinuesTheProgram) {
    TDebugSession session("ReactionTimer", "Brant02");
    session.OnEvents = [&] { session.Simulator.WriteMemory(TMemorySpace::FPlane, 5, 1); };
    EXPECT_EQ(session.RunToCursor("bcf PBD,LAMP"), "bcf PBD,LAMP");
    EXPECT_EQ(session.Register(PBD), 0x80);
    EXPECT_EQ(session.Register(TCore::PCL), uint8_t(session.PC() + 1));
    EXPECT_EQ(session.StepInto(), "movfw best");
    EXPECT_EQ(session.Register(PBD), 0);
}

TEST(Debugging, PauseResetAndNewProgramEndARun) {
    TDebugSession session("RunningLight", "Corvo01");
    const std::pair<const char *, std::function<void()>> Commands[] = {
        {"pause", [&] { session.Simulator.Halt(); }},
        {"new listing", [&] { session.Simulator.UpdateDebugObjects(session.Listing, session.Correlation); }},
        {"new chip", [&] { session.Simulator.SetChipProperty(session.Chip, "Corvo01"); }},
        {"reset", [&] { session.Simulator.Reset(); }},
    };
    for (const auto &[name, command] : Commands) {
        SCOPED_TRACE(name);
        int calls = 0;
        session.OnEvents = [&] {
            EXPECT_FALSE(session.Simulator.IsStopped());
            if (++calls == 2) command();
        };
        session.Go();
        EXPECT_EQ(calls, 2);
        EXPECT_TRUE(session.Simulator.IsStopped());
    }
    EXPECT_EQ(session.PC(), 0); // the run did not change the registers after the reset
    EXPECT_EQ(session.Simulator.ReadMemory(TMemorySpace::FPlane), QByteArray(512, 0));
}

TEST(Debugging, StopThenDoesItsWorkAfterTheRun) {
    int argc = 0;
    QCoreApplication application(argc, nullptr);
    TDebugSession session("RunningLight", "Corvo01");
    bool done = false;
    const auto work = [&] {
        EXPECT_TRUE(session.Simulator.IsStopped());
        done = true;
    };
    session.OnEvents = [&] { session.Simulator.StopThen(work); };
    session.Go();
    EXPECT_FALSE(done); // the command that started the run has to return first
    QCoreApplication::processEvents();
    EXPECT_TRUE(done);

    done = false;
    session.Simulator.StopThen(work);
    EXPECT_TRUE(done);
}

TEST(Debugging, ErrorsAndTheProgramEndStopARun) {
    const struct {
        QStringList Program;
        int StopsAt;
        bool Overflow = false, Underflow = false, Warnings = true;
    } cases[] = {
        {{"NOP", "NOP"}, 2},
        {{"NOP", "nop"}, 1}, // mnemonics must be in upper case
        {{"NOP", "RET"}, 1, false, true},
        {{"NOP", "RET"}, 1, false, true, false},
        {{"GOTO 0x2", "NOP", "CALL 0x2"}, 2, true},
        {{"GOTO 0x2", "NOP", "CALL 0x2"}, 2, true, false, false}, // runs until the user pauses it
    };
    TDebugSession session("DigitCounter", "Corvo01");
    bool isPaused = false;
    session.OnEvents = [&] {
        isPaused = true;
        session.Simulator.Halt();
    };
    for (const auto &c : cases) {
        session.LoadProgram(c.Program);
        session.Simulator.Reset();
        session.StackWarnings = c.Warnings;
        isPaused = false;
        session.Go();
        EXPECT_EQ(session.PC(), c.StopsAt) << qPrintable(c.Program.join(", "));
        const SimRegisterState state = session.Simulator.GetRegisterState();
        EXPECT_EQ(state.StackOverflow, c.Overflow) << qPrintable(c.Program.join(", "));
        EXPECT_EQ(state.StackUnderflow, c.Underflow) << qPrintable(c.Program.join(", "));
        EXPECT_EQ(isPaused, c.Overflow && !c.Warnings) << qPrintable(c.Program.join(", "));
    }
}

TEST(Debugging, TheBankBitIsIgnoredIfThereIsOnlyOneBank) {
    TDebugSession session("DigitCounter", "Corvo01");
    session.LoadProgram({"BSF 0x3,0x5", "MOVLW 0x5A", "MOVWF 0x30"});
    for (const bool hasSecondBank : {true, false}) {
        if (!hasSecondBank) session.Chip.FPlane2->Size = 0;
        session.Simulator.SetChipProperty(session.Chip, "Corvo01");
        session.Simulator.Reset();
        session.Go();
        EXPECT_EQ(session.Register(hasSecondBank ? 0xB0 : 0x30), 0x5A);
        EXPECT_EQ(session.Simulator.GetRegisterState().BankSelect, hasSecondBank);
    }
}

TEST(Debugging, TablesAreReadThroughThePointerRegisters) {
    TDebugSession session("DigitCounter", "Corvo01");
    session.LoadProgram({"MOVLW 0x4", "MOVWF 0x31", "TABRL", "NOP", "dt 3A5C"});
    session.Symbols = {{"DPH", 0x30}, {"DPL", 0x31}};
    session.Go();
    EXPECT_EQ(session.Simulator.GetRegisterState().W, 0x5C);

    // If the program has no such symbols, the chip's own pointer registers are used.
    session.LoadProgram({"MOVLW 0x4", "MOVWF 0x0B", "TABRL", "NOP", "dt 3A5D"});
    session.Symbols.clear();
    session.Simulator.Reset();
    session.Go();
    EXPECT_EQ(session.Simulator.GetRegisterState().W, 0x5D);
}

TEST(Debugging, AStepSkipsStartUpCodeWithoutSourceFile) {
    for (const bool into : {true, false}) {
        TDebugSession session("DigitCounter", "Corvo01");
        session.LoadProgram({"GOTO 0x1", "CALL 0x3", "GOTO 0x5", "NOP", "RET", "NOP", "NOP", "GOTO 0x5"});
        session.SetCSource("void main(void) {\nwork();\nagain();\n",
                           {"2 5 5", "3 6 7\n}\nASM FILE 1 {\n/elsewhere/startup.asm", "7 0 0", "8 1 1",
                            "9 2 2", "C 3 3", "D 4 4"});
        EXPECT_EQ(into ? session.StepInto() : session.StepOver(), "work()");
        EXPECT_EQ(into ? session.StepInto() : session.StepOver(), "again()");
    }
}
