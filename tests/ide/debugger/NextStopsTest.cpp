#include "tests/ide/DebugSession.h"

namespace {

class NextStops : public testing::Test {
protected:
    // Executes a step in the same way as the emulator board: runs to one of the stops. Returns the source
    // line that the program has reached.
    QString Step(bool into) {
        TStopList stops;
        if (FindStops(Session.PC(), into, stops))
            stops = {uint32_t(Session.Simulator.GetRegisterState().Stack[0])};
        return Session.RunTo(stops);
    }

    // Returns the stops of a step as text. "returns" means that the step may return from the function.
    QString StopsOf(int address, bool into) {
        TStopList stops;
        const bool returns = FindStops(address, into, stops);
        QStringList text;
        for (uint32_t stop : stops)
            text += QString::number(stop, 16).toUpper();
        if (returns) text += "returns";
        return text.join(' ');
    }

    TDebugSession Session{"DigitCounter", "Corvo01"};

private:
    bool FindStops(int address, bool into, TStopList &stops) {
        return into ? Session.NextStops().GetNextSourceCodeAddress(address, stops)
                    : Session.NextStops().GetNextSourceCodeAddressWithoutCall(address, stops);
    }
};

} // namespace

TEST_F(NextStops, StepsThroughCLines) {
    Session.SetCounterInC();
    EXPECT_EQ(Step(true), "PBD = segments(digit)");
    EXPECT_EQ(Step(true), "count()");
    EXPECT_EQ(Step(true), "++total");
    EXPECT_EQ(Step(true), "if (++digit == 10)");
    EXPECT_EQ(Step(true), "}");
    EXPECT_EQ(Step(true), "}");
    EXPECT_EQ(Session.PC(), 7);
    EXPECT_EQ(Step(false), "PBD = segments(digit)");
    EXPECT_EQ(Step(false), "count()");
    EXPECT_EQ(Step(false), "}");
    EXPECT_EQ(Session.PC(), 7);
}

TEST_F(NextStops, LineWithOneInstruction) {
    Session.LoadProgram({"CALL 0x5", "GOTO 0x0", "RETLW 0x1", "RET", "CALL 0x20", "NOP"});
    Session.SetCSource("", {"2 0 0", "3 1 1", "4 2 2", "5 3 3", "6 4 4", "8 5 5"});
    const struct {
        int Address;
        QString Into, Over;
    } cases[] = {
        {0, "5 1 0", "1 0"}, // 5: the called function, 1: the next line, 0: the target of its jump
        {1, "0 2", "0 2"},         {2, "3", "returns"},
        {3, "returns", "returns"}, {4, "5", "5"}, // calls a function without source
    };
    for (const auto &c : cases) {
        EXPECT_EQ(StopsOf(c.Address, true), c.Into) << c.Address;
        EXPECT_EQ(StopsOf(c.Address, false), c.Over) << c.Address;
    }
    EXPECT_TRUE(Session.Said.isEmpty());
    EXPECT_EQ(StopsOf(5, false), "6"); // the last line of the file
    EXPECT_EQ(Session.Said, QStringList("Step Over not support jump to others file, execute next PC now."));
}

// The first line of a loop has machine code before and after the loop's body.
TEST_F(NextStops, LineWithSeveralPieces) {
    Session.LoadProgram(
        {"CLRF 0x20", "GOTO 0x4", "INCF 0x21,0x1", "NOP", "DECFSZ 0x20,0x1", "GOTO 0x2", "NOP"});
    Session.SetCSource("", {"2 0 1", "3 2 3", "2 4 5", "4 6 6"});
    EXPECT_EQ(StopsOf(0, true), "4 2");
    EXPECT_EQ(StopsOf(0, false), "4 2");
    Session.Compiler = "PICC";
    EXPECT_EQ(StopsOf(0, true), "4 6 2");
    EXPECT_EQ(StopsOf(0, false), "4 6 2");
    Session.Compiler = "C";
    Session.LoadProgram({"CLRF 0x20", "GOTO 0x4", "INCF 0x21,0x1", "NOP", "CALL 0x6", "GOTO 0x2", "RET"});
    EXPECT_EQ(StopsOf(4, true), "6 2"); // the loop's condition calls the function at address 6

    // After the loop, the program jumps over an "else".
    Session.LoadProgram(
        {"CLRF 0x20", "GOTO 0x4", "INCF 0x21,0x1", "NOP", "DECFSZ 0x20,0x1", "GOTO 0x2", "GOTO 0x8"});
    Session.SetCSource("", {"2 0 1", "3 2 3", "2 4 6", "5 7 7", "6 8 8"});
    Session.Compiler = "PICC";
    EXPECT_EQ(StopsOf(4, true), "4 7 2 8");
}

// If the condition is false, the program jumps back to the first line of the loop.
TEST_F(NextStops, IfAtEndOfLoop) {
    for (const char *jump : {"GOTO 0x4", "LGOTO 0x4"}) {
        Session.LoadProgram({"BTFSS 0x20,0x0", jump, "INCF 0x21,0x1", "NOP", "GOTO 0x0"});
        Session.SetCSource("", {"3 0 1", "4 2 3", "2 4 4"});
        EXPECT_EQ(StopsOf(0, true), "4 2") << jump;
        EXPECT_EQ(StopsOf(0, false), "4 2") << jump;
    }
}

TEST_F(NextStops, LineThatReturns) {
    Session.LoadProgram({"BTFSC 0x20,0x0", "RET", "CLRF 0x20", "RETI", "NOP"});
    Session.SetCSource("", {"2 0 1", "3 2 3", "5 4 4"}); // if (busy) return; ... return 0;
    for (bool into : {true, false}) {
        EXPECT_EQ(StopsOf(0, into), "2 returns");
        EXPECT_EQ(StopsOf(2, into), "returns");
    }
}

// While the program selects the case of a switch, the target of each jump is a stop.
TEST_F(NextStops, EachCaseOfSwitchIsAStop) {
    Session.LoadProgram({"GOTO 0x1", "NOP", "GOTO 0x20", "NOP"});
    Session.SetCSource("\nswitch (key)\n{\ncase 1:\n", {"3 0 0", "4 1 2", "5 3 3"});
    EXPECT_EQ(StopsOf(1, true), "3");
    EXPECT_EQ(StopsOf(0, true), "1");
    EXPECT_EQ(StopsOf(1, true), "20 3");
    StopsOf(3, true);
    EXPECT_EQ(StopsOf(1, true), "3");

    Session.LoadProgram({"GOTO 0x1", "DECFSZ 0x20,0x1", "GOTO 0x1", "NOP"});
    StopsOf(0, true);
    EXPECT_EQ(StopsOf(1, true), "3"); // a loop in one line is not a switch
}

TEST_F(NextStops, JumpReachesUpperRomPage) {
    const struct {
        const char *Chip, *PageBit, *Before, *Jump;
        int PageRegister, Target;
    } cases[] = {
        {"Corvo01", "03:7", "BSF 0x3,0x7", "GOTO 0x12", 0, 0x1012},
        {"Corvo01", "03:7", "BCF 0x3,0x7", "GOTO 0x12", 0, 0x12},
        {"Corvo01", "", "BSF 0x3,0x7", "GOTO 0x12", 0, 0x12},
        {"Corvo01", "03:7", "BSF 0x3,0x7", "GOTO 0x7FFFFFFF", 0, int(0x80000FFF)},
        {"Brant02", "0A:4", "BSX 0xA,0x4", "GOTO 0x100", 0, 0x900},
        {"Brant02", "0A:4", "BCX 0xA,0x4", "GOTO 0x100", 0x10, 0x100},
        {"Brant02", "0A:4", "NOP", "GOTO 0x100", 0x10, 0x900},
        {"Brant02", "0A:4", "NOP", "LCALL 0x100", 0x10, 0x100},
    };
    TSimulator lookAhead(Session);
    for (const auto &c : cases) {
        Session.LoadProgram({c.Before, c.Jump});
        Session.Chip.Config->ROMPageSet = c.PageBit;
        Session.Chip.FPlane1->ValueImage[10] = c.PageRegister;
        const TNextStops stops(Session, lookAhead, Session.Listing, Session.Correlation, Session.Chip,
                               c.Chip);
        const int operand = Session.Listing.GetSubCode(1);
        EXPECT_EQ(stops.ApplyRomPageSelect(1, operand), c.Target) << c.Chip << ' ' << c.Before;
    }

    Session.LoadProgram({"BSF 0x3,0x7", "GOTO 0x12"});
    Session.Chip.Config->ROMPageSet = "03:7";
    Session.SetCSource("", {"2 0 1", "3 2 2", "5 1012 1012"}); // "if" and "else"
    EXPECT_EQ(StopsOf(0, true), "1012 2");
}

// The look-ahead begins with the target's current address and memory.
TEST_F(NextStops, LookAheadFindsNextLine) {
    const auto next = [&] {
        TStopList stops;
        Session.NextStops().GetNextSourceCodeAddressBySimulator(Session.PC(), stops);
        return stops.empty() ? -1 : int(stops[0]);
    };
    constexpr int Digit = 0x20;
    Session.SetCounterInC();
    Session.RunTo({5}); // inside a line, after its call
    EXPECT_EQ(next(), 6);
    Session.RunToCursor("PBD = segments(digit)");
    EXPECT_EQ(next(), 6);
    Session.RunTo({0x11}); // in the library
    EXPECT_EQ(next(), 5);
    Session.RunToCursor("if (++digit == 10)");
    EXPECT_EQ(next(), 0x10);
    Session.Simulator.WriteMemory(TMemorySpace::FPlane, Digit, 9);
    EXPECT_EQ(next(), 0xF);

    const auto nextInC = [&] {
        TStopList stops;
        Session.NextStops().GetNextCSourceCodeAddressBySimulator(Session.PC(), stops);
        return stops;
    };
    EXPECT_EQ(nextInC(), TStopList{0xB}); // the program is already stopped at a C line
    QFile::remove(Session.Correlation.Records()[0].strFullName);
    EXPECT_EQ(nextInC(), TStopList()); // a C line whose source file is missing is not a stop

    Session.LoadProgram({"GOTO 0x0"});
    Session.Simulator.Reset();
    EXPECT_EQ(next(), -1); // the look-ahead gives up in an endless loop
}

// All projects use the same simulator for the look-ahead.
TEST_F(NextStops, TablesOfPreviousProjectAreNotUsed) {
    TSimulator lookAhead(Session);
    const auto isFound = [&](const TLSTObject &listing, const TSCDObject &correlation) {
        TStopList stops;
        TNextStops(Session, lookAhead, listing, correlation, Session.Chip, "Corvo01")
            .GetNextSourceCodeAddressBySimulator(0x11, stops);
        return !stops.empty();
    };
    Session.SetCounterInC();
    Session.RunTo({0x11}); // in the library
    EXPECT_TRUE(isFound(Session.Listing, Session.Correlation));
    EXPECT_FALSE(isFound({}, {}));
}

// The first instruction of a switch is a step of its own. The next step then has to stop at each case.
TEST_F(NextStops, StepIntoSwitchStopsAtEachCase) {
    Session.LoadProgram({"GOTO 0x1", "NOP", "GOTO 0x20", "NOP"});
    Session.SetCSource("\nswitch (key)\n{\ncase 1:\n", {"3 0 0", "4 1 2", "5 3 3"});
    const auto stops = [this](int address) {
        return TStepPlan(Session.Manager(), Session, address, {}, 8).StepInto(false).Stops;
    };
    EXPECT_EQ(stops(0), TStopList());
    EXPECT_EQ(stops(1), (TStopList{0x20, 3}));
}
