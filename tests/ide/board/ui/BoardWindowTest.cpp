#include "ide/board/IceBoard.h"
#include "ide/board/ui/BoardCommands.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "pixmira/Pixmira.h"
#include "platform/Paths.h"
#include "platform/controls/VirtualStringTree.h"
#include "probelink/Probelink.h"
#include "tests/ide/BoardProjectTest.h"

#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTest>

namespace {

class BoardWindow : public BoardProjectTest {
protected:
    void OpenOnBoard(const QString &project, const QString &chip) {
        ConnectBoard(chip);
        OpenSample(project);
        Window->UseSoftwareEmulator->trigger();
    }
    bool Download() {
        Window->MainMenu_BuildBuildAndDownloadToICE->trigger();
        return TargetState.HasProgram();
    }
    // Returns true if main.asm shows an arrow at the line where the program is stopped.
    bool HasArrow() {
        const auto lines = Window->Debugger->LinesOf(File("main.asm"));
        return std::any_of(
            lines->TrackedLines().begin(), lines->TrackedLines().end(),
            [&](const auto &tracked) { return bool(lines->GetLineInfos(tracked.Line) & dlCurrentLine); });
    }
    QString ShownConnection() const {
        return Window->StatusBar_Edit_Panels[spConnection]->text().section('>', -1);
    }
    QString Connection() {
        Window->BoardCommands->Timer_USBConnectionStatusTimer();
        return ShownConnection();
    }
};

} // namespace

TEST_F(BoardWindow, DownloadListsItsSteps) {
    EXPECT_EQ(Connection(), " Disconnected ...");
    OpenOnBoard("RunningLight", "Corvo01");
    EXPECT_EQ(Connection(), " Software board ...");
    ASSERT_TRUE(Download());
    const int start = Output().indexOf("Check Device Status ...");
    EXPECT_EQ(Output().mid(start),
              QStringList({"Check Device Status ...", "Initialize ICE Board Success.",
                           "Writing Config Value (0x3618)...", "Downloading ...", "Device Reset Success !",
                           "Corvo01  copy code to Evchip success!", "Download To ICE Success !"}));
    const QByteArray image = ReadFile(File("DEBUGFILE/RunningLight.BIN")).value();
    // The last 8 bytes are not downloaded, because they contain the device ID.
    EXPECT_EQ(ReadFile(File("DEBUGFILE/RunningLight_R.BIN")), image.left(0x2000 - 8));
    EXPECT_EQ(Dialogs.Said, QStringList());
}

// Another program has changed the project file, and has set bit 15 of the configuration word.
TEST_F(BoardWindow, ClearsBit15OfReloadedProject) {
    OpenOnBoard("RunningLight", "Corvo01");
    Write("RunningLight.prj",
          Content("RunningLight.prj").replace("<ConfigValue>13848", "<ConfigValue>46616"));
    Dialogs.Answer("Update This File?", mrYes);
    ASSERT_TRUE(Download()) << Output().join('\n').toStdString();
    EXPECT_EQ(Window->Current.Project->m_ConfigValue, 13848);
    EXPECT_TRUE(Output().contains("Writing Config Value (0x3618)..."));
    EXPECT_TRUE(Window->Build->IsProgramCurrent());
}

TEST_F(BoardWindow, ProgramIsCurrentWithA16BitConfigurationWord) {
    OpenOnBoard("RunningLight", "Corvo01");
    TConfigObject &config = *Window->Current.Chip->Config;
    config.ICType = 10329;
    config.SYSCFGSize = 16;
    config.ROMCompare16Bit = 1;
    Window->Current.Project->m_ConfigValue |= 0x8000;
    ASSERT_TRUE(Download()) << Output().join('\n').toStdString();
    EXPECT_TRUE(Window->Build->IsProgramCurrent());
}

TEST_F(BoardWindow, DownloadAndResetUse3V) {
    OpenOnBoard("RunningLight", "Corvo01");
    Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [](QObject &) {
        Form_ProjectSettingsWindowKelpA->RadioButton_3V->click();
        Form_ProjectSettingsWindowKelpA->Button_OK->click();
        return mrOk;
    });
    Window->MainMenu_ProjectProjectSettings->trigger();
    ASSERT_TRUE(Download());
    EXPECT_EQ(Board->Supply(), "3V");
    Window->MainMenu_DebugResetICE->trigger();
    EXPECT_EQ(Board->Supply(), "3V");
}

// The project file contains no supply voltage, but its configuration word selects 3V.
TEST_F(BoardWindow, ConfigurationWordSelects3V) {
    OpenOnBoard("RunningLight", "Corvo01");
    Write("RunningLight.prj",
          Content("RunningLight.prj").replace("<ConfigValue>13848", "<ConfigValue>13880"));
    Dialogs.Answer("Update This File?", mrYes);
    ASSERT_TRUE(Download());
    EXPECT_EQ(Board->Supply(), "3V");
    Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [](QObject &) {
        Form_ProjectSettingsWindowKelpA->Button_Cancel->click();
        return mrCancel;
    });
    Window->MainMenu_ProjectProjectSettings->trigger();
    ASSERT_TRUE(Download());
    EXPECT_EQ(Board->Supply(), "3V");
}

TEST_F(BoardWindow, BankedChipKeepsTheBytesOfAllBanks) {
    OpenOnBoard("ReactionTimer", "Brant02");
    ASSERT_TRUE(Download());
    const std::pair<TMemorySpace, int> locations[] = {
        {TMemorySpace::FPlane, 0x25},  {TMemorySpace::FPlane, 0xA5}, {TMemorySpace::FPlane, 0x125},
        {TMemorySpace::FPlane, 0x1A5}, {TMemorySpace::RPlane, 0x01}, {TMemorySpace::Eeprom, 0x25}};
    uint8_t value = 0x50;
    for (const auto &[space, address] : locations)
        Window->Target->Board->WriteMemory(space, address, ++value);
    value = 0x50;
    for (const auto &[space, address] : locations)
        EXPECT_EQ(Window->Target->Board->ReadMemory(space)[address], ++value) << int(space) << " " << address;
}

TEST_F(BoardWindow, ProtectsSmallFPlaneAndUsesEepromRegisters) {
    OpenOnBoard("RunningLight", "Corvo01");
    ASSERT_TRUE(Download());
    TIceBoard &board = *Window->Target->Board;
    const QByteArray before = board.ReadMemory(TMemorySpace::FPlane);
    board.WriteMemory(TMemorySpace::FPlane, 0x125, uint8_t(~before[0x25])); // this address does not exist
    EXPECT_EQ(board.ReadMemory(TMemorySpace::FPlane), before);

    board.SetChipProperty(*Window->Current.Chip, "Corvo25"); // this chip has registers for the EEPROM
    const QByteArray eeprom = board.ReadMemory(TMemorySpace::Eeprom);
    board.WriteMemory(TMemorySpace::Eeprom, 0x25, 0x5A);
    EXPECT_EQ(board.ReadMemory(TMemorySpace::RPlane).mid(0x1A, 2), "\x5A\x25");
    EXPECT_EQ(board.ReadMemory(TMemorySpace::Eeprom), eeprom);
}

TEST_F(BoardWindow, DownloadFailsForAnotherChip) {
    OpenOnBoard("ReactionTimer", "Corvo01");
    Connection();
    Window->Target->Board->SetOscillatorOutput(SupplyVoltageBit(sv3V));
    EXPECT_FALSE(Download());
    EXPECT_EQ(Output().last(), "ERROR : ID from EV Board does not match project's!");
    EXPECT_EQ(Board->Supply(), "3V") << "5V can destroy the circuit of the other chip";
    EXPECT_FALSE(TargetState.HasProgram());
}

TEST_F(BoardWindow, ErrorsAreReportedAndTheNextDownloadWorks) {
    unsigned lastLcdMessage = 0;
    TProgramWindowServer editor({}, LcdEditorTitle,
                                [&](unsigned message, auto, auto &) { lastLcdMessage = message; });
    Window->MainMenu_ViewLCDEditor->setChecked(true);
    OpenOnBoard("RunningLight", "Corvo01");
    auto &w = *Window;
    const auto run = [&](const std::function<void()> &act) {
        QTimer::singleShot(30, qApp, act);
        w.MainMenu_DebugGo->trigger();
        QCoreApplication::processEvents();
    };
    const struct {
        const char *What;
        std::function<void()> Act;
        const char *Error;
    } cases[] = {
        {"unplugged during a run", [&] { run([&] { Board->Vanish(); }); }, "does not answer"},
        {"unplugged and back during a run",
         [&] {
             run([&] {
                 Board->Vanish(), Board->Return(), w.BoardCommands->Timer_USBConnectionStatusTimer();
             });
         },
         "has lost its program"},
        // If the board has its own power supply, it still works after the interruption, but it may contain
        // another user's program.
        {"out for a moment", [&] { Board->Replug(), w.BoardCommands->Timer_USBConnectionStatusTimer(); },
         "was interrupted"},
        {"out for a moment during a run",
         [&] { run([&] { Board->Replug(), w.BoardCommands->Timer_USBConnectionStatusTimer(); }); },
         "was interrupted"},
        {"unplugged before a read", [&] { Board->Vanish(), w.Views->GetDeviceStatus(); }, "does not answer"},
        {"unplugged while the user was typing a value",
         [&] {
             TVirtualStringTree &registers = *w.VirtualStringTree_Registers_F0;
             registers.Edit(registers.Nodes.First()->Next(), 2);
             QTest::keyClicks(QApplication::focusWidget(), "5A");
             Board->Vanish();
             w.MainMenu_DebugGo->trigger();
         },
         "does not answer"},
        {"unplugged during a download",
         [&] {
             w.Target->Board->NeedsPauses = true;
             bool isOut = false;
             const auto paint = std::exchange(w.Target->Board->WhileBusy, [&] {
                 const bool isLoading =
                     w.ListBox_Output->findItems("Downloading ...", Qt::MatchExactly).size();
                 if (isLoading && !std::exchange(isOut, true)) Board->Vanish();
             });
             EXPECT_FALSE(Download());
             w.Target->Board->WhileBusy = paint;
             w.Target->Board->NeedsPauses = false;
         },
         "Fail to Download To ICE !"},
        {"no halt",
         [&] {
             Board->IgnoreHalt();
             run([&] { w.MainMenu_DebugPause->trigger(); });
         },
         "could not be stopped"},
    };
    for (const auto &[what, act, error] : cases) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(Download());
        w.MainMenu_DebugSingleStep->trigger();
        EXPECT_EQ(w.Target->Registers.PC, 1);
        EXPECT_TRUE(HasArrow());
        RunGuarded(what, act);
        EXPECT_TRUE(Output().last().contains(error)) << Output().last().toStdString();
        EXPECT_FALSE(TargetState.HasProgram());
        EXPECT_FALSE(TargetState.IsInRun());
        EXPECT_FALSE(HasArrow());
        EXPECT_TRUE(QTest::qWaitFor([&] { return lastLcdMessage == LcdMessage::EndDebug; }))
            << "the LCD editor was not informed about the end";
        Board->Vanish();
        Board->Return();
    }
    ASSERT_TRUE(Download());
    w.UseSoftwareEmulator->trigger();
    EXPECT_FALSE(HasArrow()) << "the simulator has no program yet";
    EXPECT_EQ(Dialogs.Said, QStringList());
}

// If the USB connection is interrupted during a run, the program on the board continues.
TEST_F(BoardWindow, PauseStopsAProgramAfterAnInterruption) {
    OpenOnBoard("RunningLight", "Corvo01");
    ASSERT_TRUE(Download());
    QTimer::singleShot(30, qApp, [&] { Board->Replug(); });
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(Connection(), " Software board ...");
    EXPECT_FALSE(FalxDLLIsBreak());
    Window->MainMenu_DebugPause->trigger();
    EXPECT_TRUE(FalxDLLIsBreak());
}

TEST_F(BoardWindow, DownloadFailsIfTheBoardHasOtherData) {
    OpenOnBoard("RunningLight", "Corvo01");
    Board->SpoilRom();
    Dialogs.Answer("Download Program ROM Fail !", mrOk);
    EXPECT_FALSE(Download());
    EXPECT_EQ(Output().last(), "Fail to Download To ICE !");
    EXPECT_TRUE(Dialogs.Finished());

    Board->Vanish();
    Board->Return();
    ASSERT_TRUE(Download());
    Board->IgnoreConfigWord();
    Window->Current.Project->m_ConfigValue ^= 0x0200;
    Window->Panel_OS->hide();
    Dialogs.Answer("Config values do not match", mrOk);
    EXPECT_FALSE(Download());
    EXPECT_FALSE(Window->Panel_OS->isHidden()) << "the output list with the error is hidden";
    EXPECT_TRUE(Dialogs.Finished());
}

// A real chip does not stop after a stack overflow, so the IDE has to stop it.
TEST_F(BoardWindow, StackOverflowEndsTheRun) {
    OpenOnBoard("RunningLight", "Corvo01");
    Window->Pages.GetEditor()->insertAt("        call    main\n", 13, 0);
    ASSERT_TRUE(Download());
    const auto go = [this](int after, QAction *command) {
        QTimer::singleShot(after, command, &QAction::trigger);
        Window->MainMenu_DebugGo->trigger();
        QCoreApplication::processEvents();
    };
    Dialogs.Answer("Stack UnderFlow or OverFlow!!", mrNo);
    go(60000, Window->MainMenu_DebugPause); // a timeout in case the overflow does not end the run
    EXPECT_EQ(TargetState.LastCommand, dsGo);
    go(50, Window->MainMenu_DebugPause); // after the answer No, the overflow does not end the next run
    EXPECT_EQ(TargetState.LastCommand, dsPause);

    // If another command ends the run, there is no message about the stack.
    Window->MainMenu_DebugResetICE->trigger();
    go(0, Window->MainMenu_FileCloseAll);
    EXPECT_FALSE(Window->Current.Project);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

// The step over the call should end at "next". But the routine itself also reaches this address, 256 times.
// The board stops there each time, and the step has to continue because the call has not returned.
TEST_F(BoardWindow, PauseEndsAStepThatStopsInsideItsCall) {
    OpenOnBoard("RunningLight", "Corvo01");
    Window->Pages.GetEditor()->selectAll();
    Window->Pages.GetEditor()->replaceSelectedText(".data\nturns: .ds 1\n.code\n.org 0\n"
                                                   "main:  call routine\n"
                                                   "next:  decfsz turns,F\n goto next\n ret\n"
                                                   "routine: clrf turns\n goto next\n");
    ASSERT_TRUE(Download());
    QTimer::singleShot(0, Window->MainMenu_DebugPause, &QAction::trigger);
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_EQ(Window->Target->Registers.OpenCalls(), 1);
    EXPECT_EQ(TargetState.LastCommand, dsPause);
}

TEST_F(BoardWindow, WorksWithABoardThatBehavesBadly) {
    OpenOnBoard("RunningLight", "Corvo01");
    ASSERT_TRUE(Download());
    Board->BeRude();
    TIceBoard &board = *Window->Target->Board;
    EXPECT_EQ(board.WriteCalibration(0x58), 0x58);
    board.StartFreeRun(); // as if the IDE had been killed while the program was running
    ASSERT_TRUE(Download());
    EXPECT_EQ(board.ReadByte(TMemorySpace::FPlane, 0x1B) & 0x7F, 0x58);

    board.Run({0x0B}); // stops in the routine that is called by the instruction at address 4
    QTimer::singleShot(20'000, Window->MainMenu_DebugPause, &QAction::trigger);
    Window->MainMenu_DebugStepOut->trigger();
    EXPECT_EQ(Window->Target->Registers.PC, 5);
    EXPECT_EQ(TargetState.LastCommand, dsStepOut) << "only the timeout has ended the step";

    board.Run({4});
    Board->PressReset();
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_EQ(Window->Target->Registers.PC, 1);

    // Closing the project resets the chip, because its pins may control a device.
    Dialogs.Answer("Save Before You Close", mrNo);
    ASSERT_TRUE(OpenProject(File("RunningLight.prj")));
    EXPECT_EQ(board.GetRegisterState().PC, 0);
}

TEST_F(BoardWindow, ReportsWhyNoBoardWasFound) {
    OpenSample("RunningLight");
    Window->UseSoftwareEmulator->trigger();
    EXPECT_FALSE(Download());
    EXPECT_EQ(Output().filter("To use an emulator board, enter").size(), 1);
}

// If the board does not answer, each check blocks the windows for seconds.
TEST_F(BoardWindow, SilentBoardIsCheckedLessOften) {
    ConnectBoard("Corvo01");
    EXPECT_EQ(Connection(), " Software board ...");
    const int interval = Window->Timer_USBConnectionStatus->Interval();
    Board->FallSilent(1);
    EXPECT_EQ(Connection(), " Disconnected ...");
    EXPECT_EQ(Window->Timer_USBConnectionStatus->Interval(), interval); // the board may soon be back
    EXPECT_EQ(Connection(), " Disconnected ...");
    EXPECT_GT(Window->Timer_USBConnectionStatus->Interval(), 10 * interval);
    Board->Vanish();
    Board->Return();
    uint8_t chip = 0;
    // If a command finds the board again, the status bar is updated immediately.
    ASSERT_EQ(Window->Target->Board->Initialize(chip), 1);
    EXPECT_TRUE(QTest::qWaitFor([&] { return ShownConnection() == " Software board ..."; }, 1000));
    EXPECT_LT(Window->Timer_USBConnectionStatus->Interval(), 10 * interval);
}

TEST_F(BoardWindow, ResumeDoesNotDisturbATransfer) {
    OpenOnBoard("RunningLight", "Corvo01");
    Board->FallSilent(7); // the board stops answering while it is being configured
    int calls = 0;
    Window->Target->Board->WhileBusy = [&] {
        if (++calls == 5) Board->Vanish();
        Window->Target->Board->Resume();
    };
    Window->MainMenu_DebugInitializeICEBoard->trigger();
    EXPECT_GE(calls, 5);
    EXPECT_EQ(Output(), QStringList("Zentra_IDE_NO_DEVICE!"));
}

TEST_F(BoardWindow, ProgramSurvivesSleepUnlessBoardWasUnplugged) {
    OpenOnBoard("RunningLight", "Corvo01");
    ASSERT_TRUE(Download());
    TIceBoard &board = *Window->Target->Board;
    QTimer::singleShot(30, qApp, [&] {
        board.Suspend();
        board.Resume();
        Window->MainMenu_DebugPause->trigger();
    });
    Window->MainMenu_DebugGo->trigger();
    EXPECT_EQ(TargetState.LastCommand, dsPause);
    EXPECT_TRUE(TargetState.HasProgram());

    board.Suspend();
    Board->Replug(); // in the meantime, another computer may have downloaded a program
    board.Resume();
    EXPECT_FALSE(TargetState.HasProgram());
}

TEST_F(BoardWindow, ResetCProgramStopsAtItsFirstLine) {
    OpenOnBoard("TrafficLight", "Corvo01");
    ASSERT_TRUE(Download());
    // Pretend that there is also a source file for the startup code, where the program begins.
    QString table = ReadFile(File("DEBUGFILE/TrafficLight.scd")).value();
    table.remove(QRegularExpression("0 \\w+ 0000 0000\n"));
    Write("start.asm");
    Write("DEBUGFILE/TrafficLight.scd",
          table.toUtf8() + "ASM FILE 1 {\n" + File("start.asm").toUtf8() + "\n0 00000001 0000 0000\n}\n");
    Window->Debugger->LoadDebugFiles();
    Window->MainMenu_DebugResetICE->trigger();
    EXPECT_EQ(Output().last(), "Device Reset Success !");
    EXPECT_TRUE(TargetState.HasProgram());
    EXPECT_GT(Window->Target->Registers.PC, 0);
    EXPECT_EQ(FileNameOf(Window->Pages.GetEditor()->GetFileName()), "main.c");
    const auto location = Window->Debugger->LocationOfAddress(Window->Target->Registers.PC);
    EXPECT_EQ(FileNameOf(location.File), "main.c");
}

// After a failed transfer, the IDE has to repeat the transfer or report an error. If a download succeeds, the
// board must contain the complete program.
TEST_F(BoardWindow, FailedTransfersAreNeverIgnored) {
    OpenOnBoard("RunningLight", "Corvo01");
    ASSERT_TRUE(Download());
    const QByteArray program = ReadFile(File("DEBUGFILE/RunningLight_R.BIN")).value();
    const int before = Board->Transfers();
    ASSERT_TRUE(Window->BoardCommands->DownloadToBoard());
    const int count = Board->Transfers() - before;
    EXPECT_LT(count, 150);
    constexpr int copyTransfers = 8; // the last transfers, which make the board copy the program
    int failures = 0;
    for (int number = 1; number <= count; ++number) {
        SCOPED_TRACE(number);
        Connection(); // connects again after the previous failure
        Board->FailTransfer(number);
        RunGuarded("a download", [&] { (void)Window->BoardCommands->DownloadToBoard(); });
        if (!TargetState.HasProgram()) {
            ++failures;
            EXPECT_FALSE(Output().last().contains("success")) << Output().last().toStdString();
            continue;
        }
        EXPECT_LE(number, count - copyTransfers);
        ASSERT_EQ(Window->Target->Board->ReadConfig(), 0x3600);
        ASSERT_EQ(Window->Target->Registers.PC, 0);
        ASSERT_EQ(ReadFile(File("DEBUGFILE/RunningLight_R.BIN")), program);
    }
    EXPECT_GT(failures, count / 2);

    // Test the same for the transfers during a run to a breakpoint.
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(File("main.asm"), 19));
    int transfers = 1;
    for (int number = 0; number <= transfers; ++number) {
        SCOPED_TRACE(number);
        ASSERT_TRUE(Window->BoardCommands->DownloadToBoard());
        const int start = Board->Transfers();
        if (number) Board->FailTransfer(number);
        Window->MainMenu_DebugGo->trigger();
        if (!number) transfers = Board->Transfers() - start;
        if (!TargetState.HasProgram())
            ASSERT_FALSE(Output().last().contains("Occurred Break"));
        else
            ASSERT_EQ(Window->Target->Board->GetRegisterState().PC, 4);
    }
    EXPECT_GT(transfers, 40);
}

TEST_F(BoardWindow, OutdatedProgramDoesNotRun) {
    OpenOnBoard("RunningLight", "Corvo01");
    for (QAction *command : {Window->MainMenu_DebugInitializeICEBoard, Window->MainMenu_BuildBuild}) {
        ASSERT_TRUE(Download());
        command->trigger();
        Dialogs.Answer("Must Be Rebuild", mrNo);
        Window->MainMenu_DebugSingleStep->trigger();
        EXPECT_EQ(Window->Target->Registers.PC, 0) << command->text().toStdString();
        EXPECT_TRUE(Dialogs.Finished());
    }
    Window->MainMenu_DebugResetICE->trigger();
    const int first = Window->Debugger->LocationOfAddress(0).Line;
    EXPECT_FALSE(Window->Debugger->LinesOf(File("main.asm"))->GetLineInfos(first) & dlCurrentLine)
        << "the old program does not match the new lines";
}
