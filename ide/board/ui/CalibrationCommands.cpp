#include "ide/board/ui/CalibrationCommands.h"

#include "ide/board/BoardLoader.h"
#include "ide/board/IceBoard.h"
#include "ide/board/TrimCalibration.h"
#include "ide/board/TrimProgram.h"
#include "ide/board/ui/BoardCommands.h"
#include "ide/board/ui/FormIRCF.h"
#include "ide/build/BuildEngine.h"
#include "ide/build/ui/WindowBuildHost.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/Notice.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/controls/ValueListEditor.h"

#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QLabel>
#include <QScopeGuard>

// The library disconnects from the board after an error. Connects again if the board is still there. Returns
// false if it is not.
static bool Reconnect(TIceBoard &board) {
    board.CheckConnection();
    return board.Status() == 1;
}

TCalibrationCommands::TCalibrationCommands(TForm_MainWindow &window)
    : m_Window(window), m_Board(*window.Target->Board) {}

void TCalibrationCommands::OfferIrcfCalibration() {
    if (m_Window.Current.IsLibrary || SoftwareEmulatorMode ||
        m_Window.Current.Chip->Config->TrimIRCFMethod == tmNone ||
        m_Board.CheckConnection() == TIceBoard::NoBoard || AskWithDefaultNo(txCalculateIrcf) != mrYes)
        return;
    FormIRCF->CalculateBestIRCF([this] { return CalibrateProject(); });
}

bool TCalibrationCommands::CalibrateProject() {
    TProjectManager &project = *m_Window.Current.Project;
    TForm_ProjectSettingsWindowKelpA &settings = *Form_ProjectSettingsWindowKelpA;
    settings.m_Word.ConfigValue = project.m_ConfigValue;
    settings.m_Word.SecondConfigValue = project.m_TrimConfigValue;
    if (!CalculateBestIRCF(project.m_IRCFSelectionValue)) return false;
    project.m_ConfigValue = settings.m_Word.ConfigValue;
    project.m_TrimConfigValue = settings.m_Word.SecondConfigValue;
    project.m_BestIrcfValue = settings.m_Word.BestIrcfOffset;
    m_Window.Current.IsModified = true;
    return true;
}

bool TCalibrationCommands::CalculateBestIRCF(int frequency) {
    if (TargetState.HasProgram()) ShowNotice("Debug mode will be terminate !");
    TargetState.SetProgram(false); // the trim program replaces the user's program
    Form_ProjectSettingsWindowKelpA->CalibrationDone = false;
    QString error;
    QApplication::setOverrideCursor(Qt::WaitCursor);
    try {
        error = Calibrate(frequency);
    } catch (const TTargetError &caught) {
        error = caught.Reason;
    }
    QApplication::restoreOverrideCursor();
    if (!error.isEmpty()) ShowNotice(error);
    return Form_ProjectSettingsWindowKelpA->CalibrationDone;
}

void TCalibrationCommands::RestoreSupplyVoltage() {
    if (Form_ProjectSettingsWindowKelpA->SupplyVoltage() != sv3V || !Reconnect(m_Board)) return;
    TWindowBuildHost host(m_Window);
    m_Window.BoardCommands->Loader(host).SetOscillatorOutput();
}

QString TCalibrationCommands::StartTrimProgram() {
    const TProjectManager &project = *m_Window.Current.Project;
    const TChipProperty &chip = *m_Window.Current.Chip;
    const QTemporaryDir folder;
    const auto program =
        MakeTrimProgram(folder.path(), project, chip, m_Window.Brand.EffectiveChipName(project.m_ChipType));
    if (!program) return "Can not create " + folder.filePath("Trim.asm") + " file !";
    TWindowBuildHost host(m_Window);
    host.ClearOutput();
    TBuildEngine engine(host, *program, chip, m_Window.Brand, FileBuild);
    const QString image = ProjectProduct(program->ProjectFile(), ".BIN");
    const bool isStarted =
        engine.BuildMinimalProgram() && m_Window.BoardCommands->Loader(host).StartTrimProgram(image);
    return isStarted ? QString() : "Fail to call BuildBuildVelmor_NoPrj !";
}

// Returns an error message, or "" if there was no error. Sets CalibrationDone if the calibration has a
// result, which is possible even if there was an error.
QString TCalibrationCommands::Calibrate(int frequency) {
    const TProjectManager &project = *m_Window.Current.Project;
    const QString chip = m_Window.Brand.EffectiveChipName(project.m_ChipType);
    TForm_ProjectSettingsWindowKelpA &settings = *Form_ProjectSettingsWindowKelpA;
    if (const QString error = StartTrimProgram(); !error.isEmpty()) return error;
    // If the calibration fails, restore the trim value in the chip's register. Otherwise, the chip would keep
    // the last value that has been tried, because resets preserve this register, and so do downloads if the
    // project has no trim value.
    const auto previous = m_Board.ReadCalibration();
    const auto restore = qScopeGuard([&] {
        if (!previous || settings.CalibrationDone || !Reconnect(m_Board)) return;
        RunGuarded("TCalibrationCommands::Calibrate", [&] { m_Board.WriteCalibration(*previous); });
    });
    settings.SetIrcOutputByVoltage(m_Board);
    settings.ClearTrimIRCF();

    TTrimCalibration calibration(m_Board, *m_Window.Current.Chip->Config, chip, project.m_ChipSeries,
                                 frequency);
    calibration.OnMeasured = [&](const QString &key, const QString &value) {
        settings.ValueListEditor_TrimIRCF->SetValue(key, value);
    };
    if (!calibration.FindBestTrim()) return calibration.Error;
    const QString log = ProjectProduct(project.ProjectFile(), "_Trim.txt");
    // In a project from another person, the log could be a link to any of the user's files.
    const bool isLink = QFileInfo(log).isSymLink();
    if ((isLink && !QFile::remove(log)) || !WriteFile(log, calibration.Log.toUtf8()))
        return "Can not create " + QDir::toNativeSeparators(log) + " file !";
    settings.Label_BestIRCF->setText(GetLangProjectSettingsDialog(g_iLanguage, 16) + " 0x" +
                                     HexText(calibration.Best, 4));
    if (calibration.HasSlowOscillator()) {
        if (!calibration.FindBestSlowTrim()) return calibration.Error;
        settings.Label_BestSIRC->setText("Best SIRC : 0x" + HexText(calibration.BestSlow, 4));
        settings.m_Word.ConfigValue = calibration.WithSlowTrim(settings.m_Word.ConfigValue);
    }
    calibration.StoreBestTrim(); // if this fails, the result is still valid: each download writes it again
    settings.m_Word.SetBestIrcf(calibration.BestOffset);
    settings.RefreshConfigGrid();
    m_Board.ResetOrFail();
    settings.CalibrationDone = true;
    return calibration.Error;
}
