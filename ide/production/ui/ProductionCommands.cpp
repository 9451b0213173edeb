#include "ide/production/ui/ProductionCommands.h"
#include "ide/build/BuildVariant.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/ConfigObject.h"
#include "ide/chip/HexFile.h"
#include "ide/production/ImageOptions.h"
#include "ide/production/ui/ProgramRequestForm.h"
#include "ide/production/ui/QtpQueryDlg.h"
#include "ide/production/ui/QueryHexFile.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <QStandardPaths>

void TProductionCommands::BindCommands() {
    using T = TProductionCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_ProgramRequestForm, this, &T::MainMenu_ProgramRequestFormClick);
    w.Bind(w.MainMenu_ProgramRequestFormHex, this, &T::MainMenu_ProgramRequestFormHexClick);
    w.Bind(w.MainMenu_ToolsQTPCreater, this, &T::MainMenu_ToolsQTPCreaterClick);
    w.Bind(w.MainMenu_ToolsCorvo94ConvertToCorvo95, this, &T::MainMenu_ToolsCorvo94ConvertToCorvo95Click);
    w.Bind(w.MainMenu_ToolsCorvo95ConvertToCorvo96, this, &T::MainMenu_ToolsCorvo95ConvertToCorvo96Click);
    w.Bind(w.MainMenu_ToolsCorvo95ConvertToCorvo98, this, &T::MainMenu_ToolsCorvo95ConvertToCorvo98Click);
    w.Bind(w.MainMenu_ToolsCorvo67ConvertToCorvo68, this, &T::MainMenu_ToolsCorvo67ConvertToCorvo68Click);
    w.Bind(w.MainMenu_ToolsCorvo75ConvertToCorvo76, this, &T::MainMenu_ToolsCorvo75ConvertToCorvo76Click);
    w.Bind(w.Corvo03ConverttoCorvo04, this, &T::Corvo03ConverttoCorvo04Click);
}

void TProductionCommands::FillRequestFormConfig(const TConfigObject &chip, int configValue) {
    TForm_ProgramRequestForm &form = *Form_ProgramRequestForm;
    const int protect = ProtectField(chip, configValue);
    form.SetSystemConfigValues(protect >= 0 && HasLongDeviceId(chip) ? 1 - protect : protect,
                               ReuseField(chip, configValue));
    form.Memo_ConfigOptions->setPlainText(ChosenOptions(chip, configValue, "%1 = %2").join('\n'));
}

void TProductionCommands::ShowRequestForm(const QString &chip, const QString &hexFile,
                                          const QString &checkSum) {
    TForm_ProgramRequestForm &form = *Form_ProgramRequestForm;
    form.IsOwnBrand = m_Window.Brand.IsOwnBrand;
    form.HexFilePath = hexFile;
    form.Edit_ChipName->setText(chip);
    form.Edit_FileName->setText(FileNameOf(hexFile));
    form.Edit_Checksum->setText(checkSum);
    form.ShowModal();
}

bool TProductionCommands::ConfirmOrder(const QString &hexFile) {
    if (!m_Window.Build->DetectOutdatedImage(hexFile)) return true;
    const int answer = AskYesNo(txMustRebuild);
    if (answer == mrYes) m_Window.Build->MainMenu_BuildBuildClick();
    return answer == mrNo;
}

// Returns the configuration word of a project whose HEX file does not contain it. A program for the external
// compiler can replace the project's word with its own one. Then the word is only in the ".obj" file. If this
// file is missing or does not contain all settings of the chip, shows a message and returns nothing.
static std::optional<int> ConfigOfProject(const TProjectManager &project, const TConfigObject &chip,
                                          const QString &mappedChip) {
    if (!UsesExternalCompiler(project)) return project.m_ConfigValue;
    const QByteArray image = ReadFile(ProjectImage(project.ProjectFile(), ".obj")).value_or("");
    if (image.size() < 18) {
        ShowMessageBox({}, "Obj File Not Found, Please Build Project First !");
        return {};
    }
    const int stored = BuildVariantOf(project).ConfigMask(mappedChip, chip);
    const int config = quint8(image[17]) << 8 | quint8(image[16]);
    const auto affectsOrder = [&](int bits) { // orders do not contain the trim value of the oscillator
        return std::ranges::any_of(chip.ConfigBits, [bits](const _CfgNode &field) {
            return !IsTrimField(field) && field.ValueIn(bits) != 0;
        });
    };
    const int ofProject = project.m_ConfigValue | chip.SystemConfigOrValue; // as "generate" stores it
    if (!affectsOrder((config ^ ofProject) & stored)) return project.m_ConfigValue;
    if (!affectsOrder(~stored)) return config;
    ShowMessageBox(
        {},
        "This program cannot be ordered yet: its configuration word differs from the project settings, and "
        "its files do not contain all settings. Please choose the same settings in Project > Project "
        "Settings, and build it again.");
    return {};
}

// The images of some chips do not contain the configuration word. For these chips, the function uses the word
// of the open project, but only for the project's own image. Any other file might contain a protected
// program, which would then be ordered without protection.
std::optional<int> TProductionCommands::ConfigOf(const QString &hexFile, const QString &chipName,
                                                 const TConfigObject &chip) {
    const TProjectManager *project = m_Window.Current.Project.get();
    const QString mappedChip = m_Window.Brand.EffectiveChipName(chipName);
    const bool isOwn = project && project->m_ChipType == chipName &&
                       SameFile(hexFile, ProjectImage(project->ProjectFile(), ".hex"));
    if (isOwn && !HoldsConfig(chip, mappedChip)) return ConfigOfProject(*project, chip, mappedChip);
    return ConfigOfHexFile(hexFile, chip, mappedChip);
}

void TProductionCommands::MainMenu_ProgramRequestFormClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    const QString image = project ? ProjectImage(project->ProjectFile(), ".obj") : QString(),
                  hexFile = project ? ProjectImage(project->ProjectFile(), ".hex") : QString();
    if (!project) return void(ShowMessageBox({}, "Project Must Be Opened First !"));
    if (!m_Window.Current.Chip) return void(ShowMessageBox({}, "Chip Property Must Be Loaded !"));
    if (hexFile.isEmpty())
        return void(ShowMessageBox({}, "Hex File Not Found, Please Build Project First !"));
    if (image.isEmpty()) return void(ShowMessageBox({}, "Obj File Not Found, Please Build Project First !"));
    if (!ConfirmOrder(hexFile)) return;
    THexFile program;
    if (!program.Open(hexFile, true)) return;
    const TConfigObject &chip = *m_Window.Current.Chip->Config;
    const QString mappedChip = m_Window.Brand.EffectiveChipName(project->m_ChipType);
    // Use the configuration word from the image, because the project's word may have changed since the build.
    auto config = ConfigOfOwnBuild(program, chip, mappedChip);
    if (!config && HoldsConfig(chip, mappedChip)) {
        ShowMessageBox({}, "IC ID number is not match in hex file");
        return;
    }
    if (!config) config = ConfigOfProject(*project, chip, mappedChip);
    if (!config) return;
    FillRequestFormConfig(chip, *config);
    const QString checkSum = CheckSumOfHexFile(hexFile, chip); // if this is "", the user has to enter it
    ShowRequestForm(project->m_ChipType, hexFile, checkSum.isEmpty() ? "" : checkSum + "H");
}

// Unlike MainMenu_ProgramRequestFormClick(), leaves the checksum empty, so that the user has to enter it.
void TProductionCommands::MainMenu_ProgramRequestFormHexClick() {
    if (Form_QueryHexFile->ShowModal() != mrOk) return;
    const QString hexFile = Form_QueryHexFile->GetHexFileName(), name = Form_QueryHexFile->GetChipName();
    const QString description = TChipProperty::FilePath(name);
    if (description.isEmpty()) return ShowMessageWindow(txCannotReadChipList);
    if (!ConfirmOrder(hexFile)) return;
    const TConfigObject chip(description);
    const auto config = ConfigOf(hexFile, name, chip);
    if (!config) return;
    FillRequestFormConfig(chip, *config);
    ShowRequestForm(name, hexFile, {});
}

void TProductionCommands::MainMenu_ToolsQTPCreaterClick() {
    const TProjectManager *project = m_Window.Current.Project.get();
    TQtpQueryForm &form = *QtpQueryForm;
    form.BuildBlank = [this](const QString &hexFile, int configValue, const QString &chip, bool isFilled) {
        return m_Window.Build->BuildBuildVelmor_QTP(hexFile, configValue, chip, isFilled);
    };
    form.ConfigOf = [this](const QString &hexFile, const QString &chipName, const TConfigObject &chip) {
        return ConfigOf(hexFile, chipName, chip);
    };
    // If the user has built the program again, the order can continue with the new program.
    form.ConfirmOrder = [this](const QString &hexFile) {
        return ConfirmOrder(hexFile) || !m_Window.Build->DetectOutdatedImage(hexFile);
    };
    form.BlankFolder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) + "/QTP_Form";
    form.ProgramFiles = project ? project->m_ProjectFolder : QString();
    form.SetChipName(project ? project->m_ChipType : QString());
    form.ShowModal();
}
