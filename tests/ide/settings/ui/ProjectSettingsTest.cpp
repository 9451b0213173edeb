#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/Directories.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/texts/Multilanguage.h"
#include "platform/controls/RadioGroup.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/ValueListEditor.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>

namespace {

class ProjectSettings : public IdeTest {
protected:
    ProjectSettings() { Window->show(); }

    void Open(const QString &chip, const QString &compiler,
              std::function<void(TProjectManager &)> change = {}) {
        if (Window->Current.Project) CloseProject();
        const QString source = compiler == "ASM" ? "main.asm" : "main.c";
        Write(source, compiler == "ASM" ? "; text\n" : "void main(void) {}\n");
        TProjectManager project = NewProject({source}, compiler);
        TChipProperty description;
        ASSERT_TRUE(description.Load(TChipProperty::FilePath(chip)));
        project.m_ChipType = chip;
        project.m_MainFile = compiler == "ASM" ? source : "NULL";
        project.m_ConfigValue = description.Config->DefaultConfigValue;
        if (change) change(project);
        ASSERT_TRUE(project.SaveToFile(File("Demo.prj"), 0, 0));
        ASSERT_TRUE(OpenProject(File("Demo.prj")));
    }

    // Opens the window, calls act(), and presses OK or Cancel unless act() has closed the window.
    void Change(std::function<void(TForm_ProjectSettingsWindowKelpA &)> act, int result = mrOk) {
        Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [=](QObject &) {
            TForm_ProjectSettingsWindowKelpA &form = *Form_ProjectSettingsWindowKelpA;
            form.setResult(0);
            act(form);
            if (form.result() == 0) (result == mrOk ? form.Button_OK : form.Button_Cancel)->click();
            return form.result();
        });
        Window->MainMenu_ProjectProjectSettings->trigger();
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
    }
    static void Choose(TForm_ProjectSettingsWindowKelpA &form, const char *field, const char *option) {
        for (int i = 0; i < form.ConfigGrid->rowCount(); ++i)
            if (form.ConfigGrid->Cell(i, 0) == field) {
                QComboBox &choice = *form.ComboBox_Selection(i);
                choice.setCurrentText(option);
                emit choice.activated(choice.currentIndex());
                return;
            }
        ADD_FAILURE() << field;
    }
    TProjectManager &Project() const { return *Window->Current.Project; }
};

const struct {
    const char *Chip, *Compiler;
} Kinds[] = {{"Corvo01", "ASM"}, {"Corvo07", "C"}, {"Brant02", "PICC"}};

} // namespace

TEST_F(ProjectSettings, OkWithoutInputChangesNothing) {
    const QByteArray options = *ReadFile(Home.filePath("CompilerSetting.ini"));
    for (const auto &[chip, compiler] : Kinds)
        for (const auto &[voltage, opt, width, suite] :
             {std::tuple("3V", "speed", "24", "Fenncc"), std::tuple("5V", "--opt=default,9", "32", "PICC")}) {
            SCOPED_TRACE(QString("%1 %2").arg(chip, voltage).toStdString());
            Open(chip, compiler, [&](TProjectManager &project) {
                project.m_MainBoardSupplyVoltage = voltage;
                project.m_PiccOPT = opt;
                project.m_PiccDOUBLE = width;
                project.m_ToolSuite = suite;
                project.m_IRCFSelectionValue = 2;
                project.m_IRCFSelectionName = "7.3728 MHz, for serial ports";
                project.m_DataROMSize = 3;
                project.m_StkPtrSize = 4;
                project.m_StackWarnMsg = 0;
                const int bit = QString(chip) == "Brant02" ? 6 : 5; // selects 3 V in the configuration word
                if (QString(voltage) == "3V") project.m_ConfigValue |= 1 << bit;
            });
            const QByteArray before = Project().FileContent(1, 1);
            Project().m_BestIrcfValue = 0x58; // result of an earlier calibration
            Change([](auto &) {});
            EXPECT_EQ(Project().FileContent(1, 1), before);
            EXPECT_EQ(Project().m_BestIrcfValue, 0x58);
            EXPECT_TRUE(Window->Current.IsModified);
        }
    EXPECT_EQ(ReadFile(Home.filePath("CompilerSetting.ini"))->replace("Brant02", "Corvo01"), options);
}

// OK must even keep values that are missing from the list of options.
TEST_F(ProjectSettings, OkKeepsEveryValueOfEveryField) {
    for (const auto &[chip, compiler] : Kinds) {
        Open(chip, compiler);
        const TConfigObject &config = *Window->Current.Chip->Config;
        TConfigurationWord rules(config, chip, chip, false);
        for (const _CfgNode &field : config.ConfigBits)
            for (int value = 0; value < 1 << field.BitCount; ++value) {
                const int word = field.PutInto(config.DefaultConfigValue, value);
                if (!rules.Open(word).isEmpty()) continue; // this word breaks a rule
                Project().m_ConfigValue = word;
                Change([](auto &) {});
                EXPECT_EQ(Project().m_ConfigValue, word) << chip << " " << field.Name.toStdString();
            }
    }
}

TEST_F(ProjectSettings, ChoicesAreStoredInTheProjectFile) {
    Open("Corvo01", "ASM");
    Change([](auto &form) {
        EXPECT_EQ(form.windowTitle(), "Corvo Setting");
        Choose(form, "WDTE", "Always Enable");
        Choose(form, "3V/5V Selection", "3V");
        EXPECT_TRUE(form.RadioButton_3V->isChecked());
        EXPECT_EQ(form.Label_ConfigValue->text(), "Value : 0x36F8");
        form.RadioButton_5V->click();
        EXPECT_EQ(form.Label_ConfigValue->text(), "Value : 0x36D8");
        form.RadioButton_3V->click();
        form.cb_ShowStackMsg->click();
    });
    Window->MainMenu_FileCloseAll->trigger();
    ASSERT_TRUE(OpenProject(File("Demo.prj")));
    EXPECT_EQ(Project().m_ConfigValue, 0x36F8);
    EXPECT_EQ(Project().m_MainBoardSupplyVoltage, "3V");
    Change(
        [](auto &form) {
            EXPECT_EQ(form.ComboBox_Selection(4)->currentText(), "Always Enable");
            EXPECT_TRUE(form.RadioButton_3V->isChecked());
            EXPECT_FALSE(form.cb_ShowStackMsg->isChecked());
            form.btnDefault->click();
            EXPECT_EQ(form.Label_ConfigValue->text(), "Value : 0x3618");
            Choose(form, "PROTECT", "Enable");
        },
        mrCancel);
    EXPECT_EQ(Project().m_ConfigValue, 0x36F8);
    EXPECT_EQ(Form_ProjectSettingsWindowKelpA->SupplyVoltage(), sv3V);
}

TEST_F(ProjectSettings, DefaultKeepsTheConfigurationWhileItIsNotVisible) {
    Open("Corvo01", "ASM");
    Change([](auto &form) {
        Choose(form, "3V/5V Selection", "3V");
        form.btnDefault->setFocus();
        form.PageControl_ProjectSetting->setCurrentWidget(form.TabSheet_Directories);
        EXPECT_NE(form.focusWidget(), form.Button_UpgradeToCode) << "Space would press this button";
        form.btnDefault->click();
    });
    EXPECT_EQ(Project().m_MainBoardSupplyVoltage, "3V");
}

TEST_F(ProjectSettings, TabMovesThroughTheOptions) {
    Open("Corvo01", "ASM");
    Change([](auto &form) {
        form.show();
        QCoreApplication::processEvents(); // the project may still open other windows
        form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&form));
        form.PageControl_ProjectSetting->setFocus();
        for (int row = 0; row < form.ConfigGrid->rowCount(); ++row) {
            QTest::keyClick(form.focusWidget(), Qt::Key_Tab);
            ASSERT_EQ(form.focusWidget(), form.ComboBox_Selection(row)) << row;
        }
        QTest::keyClick(form.focusWidget(), Qt::Key_Tab);
        EXPECT_EQ(form.focusWidget(), form.btnDefault);
        form.ComboBox_Selection(1)->setFocus();
        QTest::keyClick(form.focusWidget(), Qt::Key_Down);
        EXPECT_TRUE(form.Lab_ItemDes->text().startsWith("Name: XRSTE\n"));
        EXPECT_TRUE(form.Lab_ItemDes->text().endsWith("[0x00]")) << form.Lab_ItemDes->text().toStdString();
        form.hide();
    });
}

TEST_F(ProjectSettings, ArrowKeysSkipTheHiddenPage) {
    Open("Corvo01", "ASM");
    Change([](auto &form) {
        QTabWidget &pages = *form.PageControl_ProjectSetting;
        pages.setCurrentWidget(form.TabSheet_Directories);
        QTest::keyClick(pages.tabBar(), Qt::Key_Right);
        EXPECT_EQ(pages.currentWidget(), form.TabSheet_EVOptions);
    });
}

TEST_F(ProjectSettings, ChangedConfigurationNeedsAnotherDownload) {
    Open("Corvo07", "ASM");
    const struct {
        bool IsSimulator;
        const char *Field, *Choice;
        bool IsCurrent;
    } cases[] = {
        {false, "WDTE", "Disable", true},  {true, "WDTE", "Always Enable", false},
        {false, "WDTE", "Disable", false}, {true, "EVTMR", "Run", true}, // images do not contain EVTMR
        {false, "EVTMR", "Stop", false},
    };
    for (const auto &c : cases) {
        SoftwareEmulatorMode = c.IsSimulator;
        TargetState.SetProgram(true);
        Window->Build->RecordInputs();
        Change([&](auto &form) { Choose(form, c.Field, c.Choice); });
        EXPECT_EQ(Window->Build->IsProgramCurrent(), c.IsCurrent) << c.Field << " " << c.Choice;
    }
}

TEST_F(ProjectSettings, InvalidCombinationIsReportedAndCorrected) {
    Open("Corvo01", "ASM");
    Change([&](auto &form) {
        Choose(form, "FIRC", "8 MHz");
        Dialogs.Answer("can't use 2.1V", mrOk);
        Choose(form, "LVR", "2.1V, Always Enable");
        EXPECT_EQ(form.ComboBox_Selection(2)->currentText(), "3.1V, Always Enable");
    });
    EXPECT_EQ(Project().m_ConfigValue, 0x3518);
}

TEST_F(ProjectSettings, OtherPagesStoreTheirChoices) {
    Open("Brant02", "PICC");
    const QString compiler = Write("picc.exe", "");
    Change([&](auto &form) {
        Dialogs.AnswerFiles({compiler});
        Dialogs.OnForm("TForm_Directories", [](QObject &) {
            Form_Directories->Button_PathBrowser->click();
            Form_Directories->Button_Add->click();
            return mrOk;
        });
        Dialogs.AnswerFiles({File("inc")});
        EXPECT_EQ(form.windowTitle(), "Brant Setting");
        form.RadioGroup_IrcfSelection->SetItemIndex(1);
        form.RadioButton_OTP_Other->click();
        form.Edit_PICC_Parameter->setText(" --opt=all,3 ");
        form.RadioGroup_double->SetItemIndex(0);
        form.Button_PathBrowser->click();
        EXPECT_EQ(form.Edit_PICCToolPath->text(), compiler);
        form.Button_IncludePathBrowser->click();
    });
    EXPECT_EQ(Project().m_HeaderPath.last(), "inc");
    EXPECT_EQ(Project().m_IRCFSelectionName, "4 MHz");
    EXPECT_EQ(Project().m_PiccOPT, "--opt=all,3");
    EXPECT_EQ(Project().m_PiccDOUBLE, "24");
    EXPECT_EQ(Project().m_PiccPath.first(), compiler);
    EXPECT_EQ(Window->Settings.m_ExternalCompilers, QStringList(compiler));

    Open("Corvo07", "C");
    Change([&](auto &form) {
        form.StkPtrGroup->SetItemIndex(3);
        EXPECT_EQ(form.DataRomSize->ItemIndex(), 0);
        form.DataRomSize->SetItemIndex(2);
        EXPECT_EQ(form.DataRomSize->ItemText(), "07E0~07FF");
    });
    EXPECT_EQ(Project().m_StkPtrSize, 4);
    EXPECT_EQ(Project().m_DataROMSize, 2);
}

TEST_F(ProjectSettings, WritesTheConfigurationIntoTheMainSource) {
    const char begin[] = ";/*Information\n";
    for (const auto &[chip, compiler] : Kinds) {
        Open(chip, compiler);
        for (const char *option : {"Disable", "Enable"}) {
            Change([&](auto &form) {
                Choose(form, "PROTECT", option);
                Dialogs.Answer("This will upgrade", mrYes);
                form.Button_UpgradeToCode->click();
            });
        }
        const QString text = Window->Pages.GetEditor()->Text();
        EXPECT_TRUE(text.startsWith(begin));
        EXPECT_EQ(text.count(begin), 1);
        EXPECT_TRUE(text.contains(QRegularExpression("\n;     PROTECT +Enable\n"))) << text.toStdString();
        EXPECT_TRUE(text.contains("*/\n\n")) << text.toStdString();
        EXPECT_TRUE(Window->Pages.GetEditor()->IsModified());
    }
    Window->Pages.GetEditor()->SetText(";/*Information\nint x;\n");
    Change([&](auto &form) {
        Dialogs.Answer("This will upgrade", mrYes);
        Dialogs.Answer("format is modified", mrOk);
        form.Button_UpgradeToCode->click();
    });
    EXPECT_EQ(Window->Pages.GetEditor()->Text(), ";/*Information\nint x;\n");
}

TEST_F(ProjectSettings, ImageContainsTheChosenConfiguration) {
    for (const char *tool : {"generate", "Listwright"})
        QFile::link(PROGRAM_FOLDER "/" + QString(tool), Home.filePath(tool));
    for (const auto &[chip, compiler, word] :
         {std::tuple("Corvo01", "ASM", 0x36D8), std::tuple("Corvo07", "C", 0x18D0)}) {
        Open(chip, compiler);
        Change([&](auto &form) {
            Choose(form, "WDTE", "Always Enable");
            Dialogs.Answer("This will upgrade", mrYes);
            form.Button_UpgradeToCode->click();
        });
        Window->MainMenu_BuildRebuild->trigger();
        EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
        const QByteArray image = Content("Demo.obj"); // its header contains the configuration word
        ASSERT_GT(image.size(), 32) << chip;
        EXPECT_EQ(uchar(image[16]) | uchar(image[17]) << 8, word) << chip;
    }
    EXPECT_EQ(Dialogs.Unforeseen, QStringList());
}

TEST_F(ProjectSettings, ReportContainsTheMeasuredFrequencies) {
    Open("Corvo01", "ASM");
    Form_ProjectSettingsWindowKelpA->ValueListEditor_TrimIRCF->SetValue("0x00FE", "0x1F40");
    Dialogs.Answer("Output file:", mrOk);
    Form_ProjectSettingsWindowKelpA->Button1->click();
    EXPECT_TRUE(Content("DEBUGFILE/Trim256Level.txt").endsWith("00FD\t\n00FE\t1F40\n00FF\t\n"));
    EXPECT_EQ(Content("DEBUGFILE/Trim256Level.txt").count('\n'), 256);
}

TEST_F(ProjectSettings, LooksRightInEveryLanguage) {
    for (const auto &[chip, compiler] : Kinds) {
        Open(chip, compiler);
        for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage)
            Change([&](auto &form) {
                form.show();
                for (int page = 0; page < form.PageControl_ProjectSetting->count(); ++page) {
                    if (!form.PageControl_ProjectSetting->isTabEnabled(page)) continue;
                    form.PageControl_ProjectSetting->setCurrentIndex(page);
                    SavePicture(form, QString("Settings-%1-%2-%3").arg(chip).arg(page).arg(g_iLanguage));
                }
                form.hide();
            });
        g_iLanguage = 0;
    }
}
