#pragma once

#include "ide/chip/CompilerOptions.h"
#include "ide/settings/ConfigurationWord.h"
#include "platform/controls/Form.h"

#include <array>
#include <functional>

class QComboBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QCheckBox;
class QListWidget;
class QPushButton;
class QRadioButton;
class QTabWidget;
class TChipProperty;
class TDataList;
class TProjectManager;
class TRadioGroup;
class TStringGrid;
class TTarget;
class TUiProcess;
class TValueListEditor;

// The objects that the project settings window shows and edits. It does not own them.
struct TSettingsContext {
    TProjectManager *Project = nullptr; // null if no project is open
    const TChipProperty *Chip = nullptr;
    const TUiProcess *Ui = nullptr;
    TCompilerOptions *Options = nullptr;
    QStringList *ExternalCompilers = nullptr; // all external compilers that the user has ever chosen
};

// The window for the settings of the open project. OK stores the settings in the project and in the tool
// options. The folder lists, the tool suite and the path of the external compiler are stored immediately.
class TForm_ProjectSettingsWindowKelpA : public TForm {
    Q_OBJECT
public:
    TForm_ProjectSettingsWindowKelpA();

    // Call this after a project has been opened or closed.
    void SetProject(const TSettingsContext &target);

    TSupplyVoltage SupplyVoltage() const { return m_Word.SupplyVoltage; }

    // ---- for the calibration
    void SetIrcOutputByVoltage(TTarget &target);
    void ClearTrimIRCF();
    void RefreshConfigGrid();

    bool UpgradeToCodeRequested = false; // write the configuration to the main source file after OK
    bool CalibrationDone = false;        // the oscillator has been calibrated since the window was opened
    // Calibrates the oscillator. "frequency" is the index of the selected entry in IRCFSelections, or -1 if
    // no entry is selected. The button for the calibration is disabled if this callback is not set.
    std::function<void(int frequency)> OnCalculateBestIRCF;
    TConfigurationWord m_Word;

    QTabWidget *PageControl_ProjectSetting;
    QWidget *TabSheet_Config, *TabSheet_Directories, *TabSheet_Compiler, *TabSheet_EVOptions,
        *TabSheet_Project, *TabSheet_BuildTools;
    QPushButton *btnDefault, *Button_UpgradeToCode, *Button_OK, *Button_Cancel;

    // ---- the page "Configuration"
    TStringGrid *ConfigGrid;
    QComboBox *ComboBox_Selection(int field) const; // returns null for a field that the user cannot change
    QLabel *Label_ConfigValue, *Label_STKL_XCK, *Lab_ItemDes;

    // ---- the page "Directories"
    QGroupBox *GroupBox_Directories;
    QLabel *Label_IncludePath, *Label_LibraryPath;
    QLineEdit *Edit_IncludePath, *Edit_LibraryPath;
    QPushButton *Button_IncludePathBrowser, *Button_LibraryPathBrowser;

    // ---- the page "Compiler"
    // This page is hidden, so its options only change if the user presses Default. The exception is MCUType,
    // which is always the project's chip.
    TStringGrid *ICC_Option, *IAS_Option, *ILINK_Option;

    // ---- the page "EV Options"
    QGroupBox *RadioGroup_EVPower;
    QRadioButton *RadioButton_3V, *RadioButton_5V;
    TRadioGroup *RadioGroup_IrcfSelection;
    QPushButton *Button_CalculateBestIRCFValue;
    TValueListEditor *ValueListEditor_TrimIRCF;
    QLabel *Label_BestIRCF, *Label_BestSIRC;
    QPushButton *Button1;

    // ---- the page "Project"
    TRadioGroup *StkPtrGroup, *DataRomSize;
    QCheckBox *cb_ShowStackMsg;

    // ---- the page "Build Tools"
    QGroupBox *GroupBox_BuildTools;
    QLabel *Label_SelecteToolsuite, *Label_ToolLocatin;
    QComboBox *ComboBox_SelectToolsuite;
    QListWidget *CheckListBox1_ToolsuiteContents;
    QLineEdit *Edit_PICCToolPath, *Edit_PICC_Parameter;
    QPushButton *Button_PathBrowser;
    QRadioButton *RadioButton_OPT_NONE, *RadioButton_OPT_Default, *RadioButton_OPT_Default_WOasm,
        *RadioButton_OPT_All, *RadioButton_OPT_Speed, *RadioButton_OPT_Space, *RadioButton_OTP_Debug,
        *RadioButton_OPT_Asmfile, *RadioButton_OTP_Other;
    TRadioGroup *RadioGroup_double;

protected:
    void FormShow() override;
    void reject() override;

private:
    void ApplyLanguage();
    QString Caption() const;
    const TConfigObject &Chip() const;
    void Button_OKClick();
    void Button_CancelClick();
    void btnDefaultClick();
    void Button_UpgradeToCodeClick();
    void ShowReminders();
    void StoreSettings();

    // ---- ConfigurationPage.cpp
    void CreateConfigurationPage();
    void CreateConfigRows();
    void ShowDescription(int field);
    int m_DescribedField = 0;
    void ShowMessagesAndRefresh(const QStringList &messages);

    // ---- DirectoriesPage.cpp
    void CreateDirectoriesPage();
    void TabSheet_DirectoriesShow();
    void EditFolders(TDataList &folders);

    // ---- CompilerPage.cpp
    void CreateCompilerPage();
    void ShowCompilerOptions(const TCompilerOptions &options);
    void StoreCompilerOptions();

    // ---- EvOptionsPage.cpp
    void CreateEvOptionsPage();
    void LoadSupplyVoltageSetting();
    // Chooses the voltage for downloads while this window is closed: 3V if the window would show 3V, because
    // the configuration word or the chip requires it. 5V could damage a circuit for 3V.
    void ChooseDownloadVoltage();
    void ShowEvOptions();
    void StoreEvOptions();
    void Button1Click();

    // ---- ProjectPage.cpp
    void CreateProjectPage();
    void ShowProjectOptions();
    void StoreProjectOptions();

    // ---- BuildToolsPage.cpp
    void CreateBuildToolsPage();
    bool HasBuildTools() const;
    void LoadBuildToolSettings();
    void StoreBuildToolSettings();
    void SelecteToolsuiteChangeItem();
    void EnableBuildTools();
    void Button_PathBrowserClick();

    TSettingsContext m_Context;
};
extern TForm_ProjectSettingsWindowKelpA *Form_ProjectSettingsWindowKelpA;
