#include "ide/board/IceBoard.h"
#include "ide/board/ui/CalibrationCommands.h"
#include "ide/board/ui/FormIRCF.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "platform/controls/ValueListEditor.h"
#include "tests/ide/BoardProjectTest.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>

#include <algorithm>

class Calibration : public BoardProjectTest {
protected:
    void OpenWithBoard(const QString &name, const QString &chip, int answer) {
        ConnectBoard(chip);
        const QDir sample(SOURCE_FOLDER "/sample/projects/" + name);
        for (const QString &file : sample.entryList(QDir::Files))
            Write(file, ReadFile(sample.filePath(file))
                            .value()
                            .replace("<SoftwareSimulate>1", "<SoftwareSimulate>0"));
        Dialogs.Answer("calculate the best IRCF", answer);
        if (answer == mrYes)
            Dialogs.OnForm("TFormIRCF", [](QObject &) {
                EXPECT_FALSE(IsPanelShown()) << "the IDE would cover the LCD panel";
                SavePicture(*FormIRCF, "FormIRCF");
                return mrOk;
            });
        ASSERT_TRUE(OpenProject(File(name + ".prj")));
    }
    static bool IsPanelShown() {
        const QWidgetList windows = QApplication::topLevelWidgets();
        return std::any_of(windows.begin(), windows.end(), [](const QWidget *window) {
            return window->isVisible() && window->windowTitle().startsWith("LCD Panel Editor");
        });
    }
    void Download() {
        Window->MainMenu_BuildBuildAndDownloadToICE->trigger();
        EXPECT_TRUE(TargetState.HasProgram()) << Output().join('\n').toStdString();
    }
};

// The software board reaches the desired frequency at 11/16 of the trim range: 0x58 of 0x80, or 0x16 of 0x20.
TEST_F(Calibration, FindsTheTrimForARegister) {
    OpenWithBoard("RunningLight", "Corvo01", mrYes);
    EXPECT_TRUE(Dialogs.Finished());
    EXPECT_EQ(Window->Current.Project->m_BestIrcfValue, 0x58);
    EXPECT_EQ(Content("DEBUGFILE/RunningLight_Trim.txt").count('\n'), 127);
    EXPECT_FALSE(TargetState.HasProgram()); // the board contains the trim program
    Window->Target->Board->WriteCalibration(0);
    Download();
    EXPECT_EQ(Window->Target->Board->ReadByte(TMemorySpace::FPlane, 0x1B), 0x58);
}

TEST_F(Calibration, LogDoesNotReplaceTheTargetOfALink) {
    const QString mine = Write("mine.txt", "mine");
    ASSERT_TRUE(QDir(File("")).mkdir("DEBUGFILE") &&
                QFile::link(mine, File("DEBUGFILE/RunningLight_Trim.txt")));
    OpenWithBoard("RunningLight", "Corvo01", mrYes);
    EXPECT_EQ(Content("mine.txt"), "mine");
    EXPECT_EQ(Content("DEBUGFILE/RunningLight_Trim.txt").count('\n'), 127);
}

TEST_F(Calibration, FindsTheTrimWhileTheChipRuns) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    Window->Current.Chip->Config->TrimIRCFMethod = 5;
    Board->BeRude();
    Dialogs.Answer("calculate the best IRCF", mrYes);
    Dialogs.OnForm("TFormIRCF", [](QObject &) { return mrOk; });
    Window->Calibration->OfferIrcfCalibration();
    EXPECT_EQ(Window->Current.Project->m_BestIrcfValue, 0x58);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(Calibration, ResultIsKeptIfTheRegisterLosesIt) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    TIceBoard &board = *Window->Target->Board;
    board.WhileBusy = [&] { // the register loses its highest bits after the last measurement
        int &highBit = Window->Current.Chip->Config->CalIrcf2Reg.HighBit;
        if (Form_ProjectSettingsWindowKelpA->ValueListEditor_TrimIRCF->rowCount() < 128 || highBit == 5)
            return;
        highBit = 5;
        board.SetChipProperty(*Window->Current.Chip, "Corvo01");
    };
    Dialogs.Answer("calculate the best IRCF", mrYes);
    Dialogs.Answer("write=88, read=24", mrOk);
    Dialogs.OnForm("TFormIRCF", [](QObject &) { return mrOk; });
    Window->Calibration->OfferIrcfCalibration();
    EXPECT_EQ(Window->Current.Project->m_BestIrcfValue, 0x58);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(Calibration, LcdPanelOpensAfterwards) {
    OpenWithBoard("TripMeter", "Corvo01", mrYes);
    EXPECT_TRUE(Dialogs.Finished());
    EXPECT_TRUE(IsPanelShown());
}

TEST_F(Calibration, FindsTheTrimForTheConfigurationWord) {
    OpenWithBoard("ReactionTimer", "Brant02", mrNo);
    Download();
    Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [&](QObject &) {
        auto &form = *Form_ProjectSettingsWindowKelpA;
        form.show();
        form.PageControl_ProjectSetting->setCurrentWidget(form.TabSheet_EVOptions);
        Dialogs.Answer("Debug mode will be terminate !", mrOk);
        form.Button_CalculateBestIRCFValue->click();
        EXPECT_EQ(form.Label_BestIRCF->text(), "Best IRCF : 0x0116");
        SavePicture(form, "Calibration");
        form.Button_OK->click();
        return mrOk;
    });
    Window->MainMenu_ProjectProjectSettings->trigger();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
    EXPECT_EQ(Window->Current.Project->m_ConfigValue & 0x1F, 0x16);
    Download();
    EXPECT_EQ(Window->Target->Board->ReadConfig() & 0x1F, 0x16);
}

// The circuit on the board may not tolerate the voltage that the user has only selected for the calibration.
TEST_F(Calibration, CancelledSettingsRestoreTheSupplyVoltage) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    for (const int result : {mrOk, mrCancel}) {
        Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [&](QObject &) {
            auto &form = *Form_ProjectSettingsWindowKelpA;
            (result == mrOk ? form.RadioButton_3V : form.RadioButton_5V)->click();
            form.Button_CalculateBestIRCFValue->click();
            EXPECT_EQ(Board->Supply(), result == mrOk ? "3V" : "5V");
            (result == mrOk ? form.Button_OK : form.Button_Cancel)->click();
            return result;
        });
        Window->MainMenu_ProjectProjectSettings->trigger();
        EXPECT_EQ(Board->Supply(), "3V");
    }
    Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [](QObject &) {
        Form_ProjectSettingsWindowKelpA->Button_CalculateBestIRCFValue->click();
        Form_ProjectSettingsWindowKelpA->RadioButton_5V->click();
        Form_ProjectSettingsWindowKelpA->Button_OK->click();
        return mrOk;
    });
    Window->MainMenu_ProjectProjectSettings->trigger();
    EXPECT_EQ(Board->Supply(), "3V") << "only a download may raise the voltage";
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

// Otherwise, the chip would run with the last value that has been tried, even after the next download.
TEST_F(Calibration, FailureRestoresTheRegister) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    Download();
    TIceBoard &board = *Window->Target->Board;
    board.WriteCalibration(0x42);
    ASSERT_TRUE(QDir().mkdir(File("DEBUGFILE/RunningLight_Trim.txt"))); // so that the log cannot be written
    Dialogs.Answer("calculate the best IRCF", mrYes);
    Dialogs.Answer("Debug mode will be terminate !", mrOk);
    Dialogs.Answer("Can not create", mrOk);
    Window->Calibration->OfferIrcfCalibration();
    EXPECT_EQ(board.ReadByte(TMemorySpace::FPlane, 0x1B), 0x42);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(Calibration, DisconnectedBoardGivesNoResult) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    const int trim = Window->Current.Project->m_BestIrcfValue;
    Dialogs.Answer("calculate the best IRCF", mrYes);
    Dialogs.Answer("does not answer", mrOk);
    Window->Target->Board->WhileBusy = [&] { // disconnects the board after the first measurement
        if (Form_ProjectSettingsWindowKelpA->ValueListEditor_TrimIRCF->rowCount()) Board->Vanish();
    };
    Window->Calibration->OfferIrcfCalibration();
    EXPECT_FALSE(FormIRCF->isVisible());
    EXPECT_EQ(Window->Current.Project->m_BestIrcfValue, trim);
    EXPECT_FALSE(TargetState.HasProgram());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(Calibration, StopsSoonIfMeasurementsFail) {
    OpenWithBoard("RunningLight", "Corvo01", mrNo);
    Window->Current.Chip->Config->TrimIRCFMethod = 5; // the chip runs during the measurements
    Board->IgnoreTrim();
    Board->BeRude();
    Dialogs.Answer("calculate the best IRCF", mrYes);
    Dialogs.Answer("Fail to Get Trim Value !", mrOk);
    QElapsedTimer clock;
    clock.start();
    Window->Calibration->OfferIrcfCalibration();
    EXPECT_LT(clock.elapsed(), 60'000);
    Download(); // must work even though the chip is still running
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}
