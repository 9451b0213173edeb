// Part of TProductionCommands: converts HEX files for the successor of the chip that they were built for.

#include "ide/chip/HexFile.h"
#include "ide/production/HexConversion.h"
#include "ide/production/ui/ProductionCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/MessageWindow.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/FileVersion.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QFileInfo>

struct TConversionCommand {
    TChipRevision Revision;
    const char *Caption; // title of the question whether to convert the file
    QString (*Success)();
    int Picture = -1; // a TForm_MessageWindow::TStyle for the result; -1: an ordinary message box
    const char *FailCaption = "Notice";
};

static QString Converted() { return "Convert succees !\n"; }
static QString Verify() { return "Convert succees ! Please re-verify the program.\n"; }
static QString CheckSumChanges() { return "Convert succees ! Checksum will be recalculated.\n"; }

static QString VerifyClock() {
    return Verify() + "1. Fast Internal Clock Frequency is 4MHz.\n"
                      "2. PA (except PA7) pull high resistance status after reset is disable.\n"
                      "3. Whether WKT / WDT can stop oscillating under SLEEP mode.\n"
                      "4. LVR voltage is  \"2.0V/2.9V\".";
}

static QString VerifyPower() {
    static const char *const texts[][3] = {
        {"Convert succees ! Please re-verify the program.\n\n", "1. Power on reset time:\n",
         "2. Sleep electric current when LVR is enable:\n"},
        {"转换成功 ! 请重新确认程序.\n\n", "1. Power on reset时间:\n", "2. 当LVR=Enable时,Sleep电流:\n"},
        {"轉換成功 ! 請重新確認程式.\n\n", "1. Power on reset 時間:\n", "2. 當LVR=Enable時,Sleep電流:\n"}};
    const auto &[done, resetTime, current] = texts[g_iLanguage < std::size(texts) ? g_iLanguage : 0];
    return QString(done) + resetTime + "\tCorvo95--4mS\n\tCorvo98--16mS\n\n" + current +
           "\tVDD=5V\n\t\tCorvo95--IDD=0.9uA\n\t\tCorvo98--IDD=3.0uA\n"
           "\tVDD=3V\n\t\tCorvo95--IDD=0.6uA\n\t\tCorvo98--IDD=0.8uA\n";
}

static QString Version() {
    return "V" +
           VersionText(FileVersionOf(QCoreApplication::applicationFilePath()).value_or(TFileVersion()), 3);
}

void TProductionCommands::ConvertHexFile(const TConversionCommand &command) {
    const auto showResult = [&](const QString &caption, int picture, const QString &text) {
        WhileAsking([&] {
            if (command.Picture < 0) return ShowMessageBox(caption, text);
            Form_MessageWindow->ShowModalMessage(g_iLanguage, caption, picture, text);
            return int(mrOk);
        });
    };

    const QString source = AskForFile({.Filters = "hex files (*.hex)"});
    if (source.isEmpty()) return;
    if (!QFileInfo::exists(source)) return ShowFileNotFoundMessage(source);
    if (!ConfirmOrder(source)) return;
    const QString target = command.Revision.OutputPath(source),
                  question = QString("Convert \"%1\" to \"%2\"?").arg(FileNameOf(source), FileNameOf(target));
    if (WhileAsking([&] { return ShowMessageBox(command.Caption, question, {mrOk, mrCancel}); }) != mrOk)
        return;

    if (AskOverwriteFile(target) != mrYes) return;
    // Check the file first. Otherwise, the conversion would give damaged lines a correct checksum.
    if (THexFile program; !program.LoadIntelHex(source)) return;
    const auto lines = ReadLines(source, g_iLanguage);
    if (!lines) return ShowMessageWindow(txCannotOpenFile);
    const TConvertedHex converted = ConvertHex(command.Revision, *lines, Version(),
                                               QDateTime::currentDateTime().toString("yyyyMMddhhmmss"));
    if (converted.IsBlockInUse)
        showResult(command.FailCaption, TForm_MessageWindow::Plain,
                   "Hex address 7FCH~7FFH had data, please check.");
    else if (converted.Lines.isEmpty())
        showResult(command.FailCaption, TForm_MessageWindow::Plain,
                   QString("It's not %1's hex file, please check.").arg(command.Revision.From));
    else if (!RemoveDanglingLink(target) ||
             !WriteFile(target, (converted.Lines.join("\r\n") + "\r\n").toLatin1()))
        ShowCannotWriteMessage(target);
    else
        showResult("Notice", command.Picture, command.Success());
}

using R = TChipRevision;

void TProductionCommands::MainMenu_ToolsCorvo94ConvertToCorvo95Click() {
    ConvertHexFile({{R::FirstRecord, "Corvo94", "Corvo95", 0x3FE, 0x201, 0x211},
                    "Convert Corvo94 To Corvo95",
                    VerifyClock});
}
void TProductionCommands::MainMenu_ToolsCorvo67ConvertToCorvo68Click() {
    ConvertHexFile({{R::FirstRecord, "Corvo67", "Corvo68", 0x3FE, 0x212, 0x312},
                    "Convert Corvo67 To Corvo68",
                    Converted});
}
void TProductionCommands::Corvo03ConverttoCorvo04Click() {
    ConvertHexFile({{R::EachRecord, "Corvo03", "Corvo04", 0x100A, 0x205, 0x305},
                    "Convert Corvo03 to Corvo04",
                    Converted});
}
void TProductionCommands::MainMenu_ToolsCorvo95ConvertToCorvo96Click() {
    ConvertHexFile({{R::Block, "Corvo95", "Corvo96", 0x3FE, 0x211, 0x240},
                    "Convert Corvo95 To Corvo96",
                    Verify,
                    TForm_MessageWindow::Corvo95ToCorvo96});
}
void TProductionCommands::MainMenu_ToolsCorvo95ConvertToCorvo98Click() {
    ConvertHexFile(
        {{R::Block, "Corvo95", "Corvo98", 0x3FE, 0x211, 0x340}, "Convert Corvo95 To Corvo98", VerifyPower});
}
void TProductionCommands::MainMenu_ToolsCorvo75ConvertToCorvo76Click() {
    ConvertHexFile({{R::MovedBlock, "Corvo75", "Corvo76", 0x7FE, 0x109, 0x246},
                    "Convert Corvo75 To Corvo76",
                    CheckSumChanges,
                    TForm_MessageWindow::Corvo75ToCorvo76,
                    "Convert Fail !!"});
}
