#include "ide/production/ui/ProductionCommands.h"
#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/production/ui/ProgramRequestForm.h"
#include "ide/production/ui/QtpQueryDlg.h"
#include "ide/production/ui/QueryHexFile.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/controls/RadioGroup.h"
#include "tests/ide/SampleProjectTest.h"
#include "tests/ide/production/DocumentText.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>

namespace {

// Tests the commands that create requests and orders to the factory, and those that convert HEX files.
class ProductionCommands : public SampleProjectTest {
protected:
    ProductionCommands() {
        for (const QFileInfo &file : QDir(PROGRAM_FOLDER).entryInfoList({"*.doc", "*.docx", "otpmaker"}))
            QFile::link(file.filePath(), Home.filePath(file.fileName()));
        Write("user-dirs.dirs", "XDG_DOCUMENTS_DIR=\"" + Folder.path().toUtf8() + "\"\n");
        qputenv("XDG_CONFIG_HOME", Folder.path().toUtf8());
    }
    ~ProductionCommands() override {
        qunsetenv("XDG_CONFIG_HOME");
        g_iLanguage = 0;
    }

    QString BuildSample(const QString &name) {
        OpenSample(name);
        return Build();
    }
    QString Build() { // returns the checksum from the output list
        Window->Build->MainMenu_BuildBuildClick();
        const QStringList sums = Output().filter("Check Sum = ");
        return sums.isEmpty() ? "(no image)" : sums.last().mid(12);
    }
    template <class T> void OnForm(const char *name, std::function<void(T &)> act) {
        Dialogs.OnForm(name, [act](QObject &object) {
            T &form = static_cast<T &>(object);
            form.setResult(mrNone);
            act(form);
            return form.result();
        });
    }
    void OnRequest(std::function<void(TForm_ProgramRequestForm &)> act) {
        OnForm("TForm_ProgramRequestForm", act);
    }
    void OnOrder(std::function<void(TQtpQueryForm &)> act) { OnForm("TQtpQueryForm", act); }
};

void Choose(TRadioGroup &group, int index) { group.findChildren<QAbstractButton *>()[index]->click(); }

TEST_F(ProductionCommands, PackageRequestUsesTheLastBuild) {
    Dialogs.Answer("Project Must Be Opened First !", mrOk);
    Window->Production->MainMenu_ProgramRequestFormClick();
    OpenSample("RunningLight");
    QFile::remove(File("RunningLight.hex")); // exists if somebody has built the sample
    Dialogs.Answer("Hex File Not Found, Please Build Project First !", mrOk);
    Window->Production->MainMenu_ProgramRequestFormClick();
    const QString checkSum = Build();
    Window->Current.Project->m_ConfigValue ^= 0x2000; // changes PROTECT after the build

    Dialogs.Answer("The Source Code Must Be Rebuild!", mrNo);
    OnRequest([&](TForm_ProgramRequestForm &form) {
        EXPECT_EQ(form.Edit_Checksum->text(), checkSum + "H");
        Dialogs.Answer("Please input Package Type.", mrOk);
        form.Button_OK->click();
        form.Button_Default->click();
        form.Edit_App->setText("3 V");
        EXPECT_EQ(form.result(), mrNone);
        Dialogs.Answer("RunningLight_PackageRequestForm.doc\" create success.", mrNo);
        form.Button_OK->click();
        EXPECT_EQ(form.result(), mrOk);
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    Window->Current.Project->m_ConfigValue ^= 0x2000;
    // The user may have edited the document, so the window asks before it overwrites the file.
    OnRequest([&](TForm_ProgramRequestForm &form) {
        form.Button_Default->click();
        Dialogs.Answer("Over Write Exist File?", mrNo);
        form.Button_OK->click();
        EXPECT_EQ(form.result(), mrNone);
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();

    const TDocumentText text(File("RunningLight_PackageRequestForm.doc"));
    const QList<QStringList> expected{
        {"IC Serial No", "Corvo01", "Package Type", "SOP 14L"},
        {"Customer", "Cust_ABC", "Contact Person", "Alex Chen", "Contact Number", "555-0100"},
        {"Program Name", "RunningLight.hex", "TTP", "■ 1st time writing\n□ 2nd time writing", "Application",
         "3 V"},
        {"Write Amount", "10000pcs", "Checksum", checkSum + "H", "Protection",
         "■ Not protected\n□ Protected"}};
    EXPECT_EQ(text.Rows.mid(0, 4), expected);
    EXPECT_TRUE(text.Cell(5, 2).startsWith("PROTECT = Disable\nXRSTE = Reset pin\n"));
    EXPECT_TRUE(text.Cell(6, 2).endsWith("Amount(Hex):4444\nDirection(MSB in):Low Byte"));

    // If the user does not want to build the changed source, the request is for the old program.
    const QByteArray source = Content("main.asm");
    Write("main.asm", source + "\n");
    for (const int answer : {mrCancel, mrNo}) {
        Dialogs.Answer("The Source Code Must Be Rebuild!", answer);
        if (answer == mrNo) OnRequest([](TForm_ProgramRequestForm &form) { form.Button_Cancel->click(); });
        Window->Production->MainMenu_ProgramRequestFormClick();
    }
    Dialogs.Answer("The Source Code Must Be Rebuild!", mrYes);
    Window->Production->MainMenu_ProgramRequestFormClick();

    // First, the ".obj" file is from another build. Then the ".hex" file is damaged.
    Write("RunningLight.obj", Content("RunningLight.obj").replace(18, 2, "\x56\x34"));
    OnRequest([&](TForm_ProgramRequestForm &form) {
        EXPECT_EQ(form.Edit_Checksum->text(), "");
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    Write("RunningLight.hex", Content("RunningLight.hex").left(1700) + ":00000001FF\r\n");
    Dialogs.Answer("The Source Code Must Be Rebuild!", mrNo);
    Dialogs.Answer("IC ID number is not match in hex file", mrOk);
    Window->Production->MainMenu_ProgramRequestFormClick();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ProductionCommands, AsksBeforeItOrdersAnOutdatedProgram) {
    OpenSample("RunningLight");
    Write("pins.inc", "; pins\n"); // the project does not contain this file
    Write("main.asm", ".include \"pins.inc\"\n" + Content("main.asm"));
    Build();
    CloseProject();
    // Write the sources last, so that they are newer than the program, as in a fresh clone.
    for (const char *file : {"RunningLight.hex", "RunningLight.obj", "RunningLight.seal", "RunningLight.prj",
                             "pins.inc", "main.asm"})
        Write(QString("copy/") + file, Content(file).replace("\r\n", "\n"));
    ASSERT_TRUE(OpenProject(File("copy/RunningLight.prj")));
    const auto request = [&](bool asks) {
        if (asks) Dialogs.Answer("The Source Code Must Be Rebuild!", mrCancel);
        if (!asks) OnRequest([](TForm_ProgramRequestForm &form) { form.Button_Cancel->click(); });
        Window->Production->MainMenu_ProgramRequestFormClick();
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
    };
    request(false);

    const QByteArray built = Content("copy/main.asm");
    Write("copy/main.asm", "; old\n" + built);
    TEditor &main = *Window->Pages.OpenFileInPage(File("copy/main.asm"));
    ASSERT_TRUE(Window->Pages.Reload(main));
    Write("copy/main.asm", built); // the program matches this file, but not the old text in the editor
    request(true);
    ASSERT_TRUE(Window->Pages.Reload(main));
    request(false);

    TEditor &page = *Window->Pages.OpenFileInPage(File("copy/pins.inc"));
    page.insert("; typed");
    request(true);
    page.Undo();
    request(false);
    Write("copy/pins.inc", "; other pins\n");
    Window->Build->AcceptInputs(); // the user wants to debug the old program, but not to order it
    request(true);

    ASSERT_TRUE(QFile::link(File("copy"), File("link")));
    const QString program = File("link/RunningLight.hex");
    Dialogs.AnswerFiles({program});
    Dialogs.Answer("The Source Code Must Be Rebuild!", mrCancel);
    Window->Production->Corvo03ConverttoCorvo04Click();
    OnForm<TForm_QueryHexFile>("TForm_QueryHexFile", [&](TForm_QueryHexFile &form) {
        form.Edit_HexFileName->setText(program);
        form.Button2->click();
    });
    Dialogs.Answer("The Source Code Must Be Rebuild!", mrCancel);
    Window->Production->MainMenu_ProgramRequestFormHexClick();
    OnOrder([&](TQtpQueryForm &form) {
        for (const int answer : {mrCancel, mrYes}) {
            Dialogs.AnswerFiles({program});
            Dialogs.Answer("The Source Code Must Be Rebuild!", answer);
            form.But_HexBrowser->click();
            EXPECT_EQ(form.HexFileName->text() == program, answer == mrYes);
        }
        form.But_Cancel->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    request(false);
}

// A project from another user may contain links to files that do not exist. The IDE must not create these
// files outside of the project.
TEST_F(ProductionCommands, ReplacesLinksInsteadOfFollowingThem) {
    BuildSample("RunningLight");
    Write("old.hex", ":02100A00053AA5\n:00000001FF\n");
    QDir().mkdir(File("QTP_Form"));
    const QTemporaryDir elsewhere;
    const QStringList products{"RunningLight_PackageRequestForm.doc", "QTP_Form/QTP_Creater_empty.hex",
                               "QTP_Form/QTP_Creater_empty_QTP.docx", "old_Corvo04.hex"};
    for (const QString &product : products)
        ASSERT_TRUE(QFile::link(elsewhere.filePath(FileNameOf(product)), File(product)));
    OnRequest([&](TForm_ProgramRequestForm &form) {
        form.Button_Default->click();
        Dialogs.Answer("create success.", mrNo);
        form.Button_OK->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    OnOrder([&](TQtpQueryForm &form) {
        Dialogs.Answer("create success.", mrNo);
        form.But_OK->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    Dialogs.AnswerFiles({File("old.hex")});
    Dialogs.Answer("Convert \"old.hex\"", mrOk);
    Dialogs.Answer("Convert succees !", mrOk);
    Window->Production->Corvo03ConverttoCorvo04Click();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
    for (const QString &product : products)
        EXPECT_TRUE(QFileInfo(File(product)).isFile() && !QFileInfo(File(product)).isSymLink())
            << product.toStdString();
    EXPECT_TRUE(elsewhere.isValid() && QDir(elsewhere.path()).isEmpty());
}

TEST_F(ProductionCommands, FailedRequestKeepsTheInput) {
    BuildSample("RunningLight");
    QDir().mkdir(File("RunningLight_PackageRequestForm.doc")); // prevents the document from being written
    OnRequest([&](TForm_ProgramRequestForm &form) {
        form.Button_Default->click();
        form.RadioButton_SerialNumberProgramNo->click();
        EXPECT_FALSE(form.Edit_SNLength->isEnabled());
        Dialogs.Answer("Over Write Exist File?", mrYes);
        Dialogs.Answer("RunningLight_PackageRequestForm.doc\" create fail !", mrOk);
        form.Button_OK->click();
        EXPECT_EQ(form.result(), mrNone);

        QFile::remove(Home.filePath("PackageRequestFormTemplate_EV.doc"));
        Dialogs.Answer("\"PackageRequestFormTemplate.doc\" is not exists.", mrOk);
        form.Button_OK->click();
        EXPECT_EQ(form.result(), mrNone);
        EXPECT_EQ(form.Edit_Customer->text(), "Cust_ABC");
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ProductionCommands, PackageRequestAcceptsAnyHexFile) {
    BuildSample("ReactionTimer");
    const QString hexFile = File("ReactionTimer.hex");
    const auto query = [&](const QString &chip) {
        OnForm<TForm_QueryHexFile>("TForm_QueryHexFile", [=, this](TForm_QueryHexFile &form) {
            EXPECT_EQ(form.GetChipName(), "Corvo07");
            form.Edit_HexFileName->clear();
            form.Button2->click();
            EXPECT_EQ(form.result(), mrNone);
            form.Button1->click();
            form.ComBox_ChipList->setEditText(chip);
            SavePicture(form, "QueryHexFile");
            form.Button2->click();
        });
        Dialogs.Answer("Hex File Not Found, Please recheck it !", mrOk);
        Dialogs.AnswerFiles({hexFile});
    };
    query("Corvo01");
    Dialogs.Answer("IC ID number is not match in hex file", mrOk);
    Window->Production->MainMenu_ProgramRequestFormHexClick();
    query("Corvo99");
    Dialogs.Answer("Can Not Read Chip List Form File!", mrOk);
    Window->Production->MainMenu_ProgramRequestFormHexClick();

    QString options;
    query("Brant02");
    OnRequest([&](TForm_ProgramRequestForm &form) {
        EXPECT_EQ(form.Edit_Checksum->text(), "");
        options = form.Memo_ConfigOptions->toPlainText();
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormHexClick();
    OnRequest([&](TForm_ProgramRequestForm &form) {
        EXPECT_EQ(form.Memo_ConfigOptions->toPlainText(), options);
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    EXPECT_FALSE(options.isEmpty());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ProductionCommands, OrdersBlankAndProgrammedChips) {
    const QString checkSum = BuildSample("RunningLight");
    QString blankSum;
    OnOrder([&](TQtpQueryForm &form) {
        EXPECT_EQ(form.Cmb_ChipName->currentText(), "Corvo01");
        blankSum = form.CheckSumValue->text();
        EXPECT_EQ(blankSum.size(), 4);
        form.CustomerName->setText("Ann");
        form.DiceTray->setPlainText("left\nright");
        form.WorkFrequ->setText("4 MHz");
        Dialogs.Answer("Working frequence is not a valid value !", mrOk);
        form.But_OK->click();
        form.WorkFrequ->setText("4");
        Dialogs.Answer("QTP_Creater_empty_QTP.docx\" create success.", mrNo);
        form.But_OK->click();
        EXPECT_EQ(form.result(), mrOk);
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    const TDocumentText blank(File("QTP_Form/QTP_Creater_empty_QTP.docx"));
    EXPECT_EQ(blank.Title, "Corvo01 QTP Coding Request Form");
    EXPECT_EQ(blank.Cell(2, 2), "Ann");
    EXPECT_EQ(blank.Cell(4, 1), "Label on dice tray:\nleft\nright\n");
    EXPECT_EQ(blank.Cell(5, 2), File("QTP_Form/QTP_Creater_empty.hex"));
    EXPECT_EQ(blank.Cell(7, 4), blankSum);

    // The image of an earlier order is only replaced after the user has pressed OK and confirmed this.
    Write("QTP_Form/QTP_Creater_empty.hex", "earlier");
    OnOrder([&](TQtpQueryForm &form) {
        Dialogs.Answer("Over Write Exist File?", mrNo);
        form.But_OK->click();
        form.But_Cancel->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    EXPECT_EQ(Content("QTP_Form/QTP_Creater_empty.hex"), "earlier");

    OnOrder([&](TQtpQueryForm &form) {
        Choose(*form.ChipType, 1);
        EXPECT_EQ(form.HexFileName->text() + form.CheckSumValue->text() + form.Memo_SysCFG->toPlainText(),
                  "");
        Dialogs.Answer("Error! no file had been selected !", mrOk);
        form.But_OK->click();
        Dialogs.AnswerFiles({File("RunningLight.hex")});
        form.But_HexBrowser->click();
        Choose(*form.ChipType, 1); // choosing the same type again must not clear the fields
        EXPECT_EQ(form.CheckSumValue->text(), checkSum);
        Dialogs.Answer("RunningLight_QTP.docx\" create success.", mrNo);
        form.But_OK->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    const TDocumentText programmed(File("RunningLight_QTP.docx"));
    EXPECT_EQ(programmed.Cell(5, 2), File("RunningLight.hex"));
    EXPECT_EQ(programmed.Cell(7, 4), checkSum);
    EXPECT_EQ(programmed.Cell(7, 5), "");
    EXPECT_TRUE(programmed.Cell(9, 1).startsWith("[ PROTECT ] : Disable\n[ XRSTE ] : Reset pin\n"));
    EXPECT_EQ(programmed.Cell(18, 1), "Corvo01");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

// All orders for blank chips use the same file names. An earlier order must not get the image of another
// chip.
TEST_F(ProductionCommands, FailedOrderKeepsTheFilesOfAnEarlierOrder) {
    QDir(Folder.path())
        .mkpath("QTP_Form/QTP_Creater_empty_QTP.docx"); // a folder, which cannot be overwritten
    Write("QTP_Form/QTP_Creater_empty.hex", "earlier");
    OnOrder([&](TQtpQueryForm &form) {
        Dialogs.Answer("Over Write Exist File?", mrYes);
        Dialogs.Answer("Cannot write", mrOk);
        form.But_OK->click();
        QFile::remove(Home.filePath("QTP form1.docx"));
        Dialogs.Answer("Over Write Exist File?", mrYes);
        Dialogs.Answer("QTP_Creater_empty_QTP.docx\" create fail !", mrOk);
        form.But_OK->click();
        EXPECT_EQ(form.result(), mrNone);
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    EXPECT_EQ(Content("QTP_Form/QTP_Creater_empty.hex"), "earlier");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

// Images of chips without a device ID do not contain the configuration word. For the project's own image, the
// IDE can use the word from the project instead.
TEST_F(ProductionCommands, OnlyTheProjectsOwnImageNeedsNoDeviceId) {
    BuildSample("RunningLight");
    Write("Other.hex", Content("RunningLight.hex"));
    OnOrder([&](TQtpQueryForm &form) {
        TConfigObject chip = *Window->Current.Chip->Config;
        chip.DeviceIDLength = 0;
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip),
                  Window->Current.Project->m_ConfigValue);
        Dialogs.Answer("IC ID number is not match in hex file", mrOk);
        EXPECT_EQ(form.ConfigOf(File("Other.hex"), "Corvo01", chip), std::nullopt);
        Dialogs.Answer("IC ID number is not match in hex file", mrOk);
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo07", chip), std::nullopt);

        // A program for the external compiler can replace the project's word with its own one.
        Window->Current.Project->m_Compiler = "PICC";
        Write("RunningLight.obj", Content("RunningLight.obj").replace(16, 2, "\x21\x03"));
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip), 0x0321);
        chip.ObjectDefault = 0x1FFF; // the ".obj" file does not contain PROTECT
        Write("RunningLight.obj", Content("RunningLight.obj").replace(16, 2, "\x18\x16"));
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip),
                  Window->Current.Project->m_ConfigValue);
        // The image tool always sets bit 5, and the lowest bits are the trim value, which orders do not
        // contain.
        chip.SystemConfigOrValue = 0x20;
        chip.ConfigBits.back().Name = "IRCF";
        Write("RunningLight.obj", Content("RunningLight.obj").replace(16, 2, "\x3B\x16"));
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip),
                  Window->Current.Project->m_ConfigValue);
        Write("RunningLight.obj", Content("RunningLight.obj").replace(16, 2, "\x21\x03"));
        Dialogs.Answer("cannot be ordered yet", mrOk);
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip), std::nullopt);
        // Version control systems often ignore ".obj" files.
        QFile::remove(File("RunningLight.obj"));
        Dialogs.Answer("Obj File Not Found", mrOk);
        EXPECT_EQ(form.ConfigOf(File("RunningLight.hex"), "Corvo01", chip), std::nullopt);
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

// After the user has selected another chip, the order must not contain data of the previous chip.
TEST_F(ProductionCommands, OrderChangesWithTheSelectedChip) {
    BuildSample("RunningLight");
    const auto choose = [](TQtpQueryForm &form, const char *chip) {
        form.Cmb_ChipName->setCurrentText(chip);
        emit form.Cmb_ChipName->activated(form.Cmb_ChipName->currentIndex());
    };
    OnOrder([&](TQtpQueryForm &form) {
        const QString first = form.CheckSumValue->text();
        choose(form, "Brant02");
        EXPECT_NE(form.CheckSumValue->text(), first);
        form.NeedWriteProtect->setChecked(true);
        QFile::remove(Home.filePath("otpmaker"));
        Dialogs.Answer("Can not find file otpmaker.exe.", mrOk);
        choose(form, "Corvo07");
        EXPECT_EQ(form.HexFileName->text() + form.CheckSumValue->text() + form.Memo_SysCFG->toPlainText(),
                  "");
        EXPECT_FALSE(form.NeedWriteProtect->isChecked());

        Dialogs.AnswerFiles({File("RunningLight.hex")});
        Dialogs.Answer("IC ID number is not match in hex file", mrOk);
        form.But_HexBrowser->click();
        EXPECT_EQ(form.ChipType->ItemIndex(), 0);
        Choose(*form.ChipType, 1);
        choose(form, "Corvo01");
        Dialogs.AnswerFiles({File("RunningLight.hex")});
        form.But_HexBrowser->click();
        EXPECT_NE(form.CheckSumValue->text(), "");
        Dialogs.Answer("IC ID number is not match in hex file", mrOk);
        choose(form, "Corvo07");
        EXPECT_EQ(form.HexFileName->text() + form.CheckSumValue->text(), "");
        form.But_Cancel->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ProductionCommands, ConvertsHexFilesForNewerChips) {
    const QList<QAction *> items = Window->MainMenu_Tools->menu()->actions();
    EXPECT_FALSE(items.contains(Window->MainMenu_ToolsCorvo94ConvertToCorvo95));
    EXPECT_TRUE(items.contains(Window->Corvo03ConverttoCorvo04));
    const QString source = Write("old.hex", ":02100A00053AA5\n:00000001FF\n");
    for (int answer : {mrCancel, mrOk}) {
        Dialogs.AnswerFiles({source});
        Dialogs.Answer("Convert \"old.hex\" to \"old_Corvo04.hex\"?", answer);
        if (answer == mrOk) Dialogs.Answer("Convert succees !\n", mrOk);
        Window->Production->Corvo03ConverttoCorvo04Click();
        EXPECT_EQ(QFile::exists(File("old_Corvo04.hex")), answer == mrOk);
    }
    const QByteArray converted = ":02100A00053BA4\r\n:00000001FF\r\n";
    EXPECT_EQ(Content("old_Corvo04.hex"), converted);
    for (int answer : {mrNo, mrYes}) {
        Write("old.hex", ":0200000012345F\n:02100A00053AA5\n:00000001FF\n"); // the first line is damaged
        Dialogs.AnswerFiles({source});
        Dialogs.Answer("Convert \"old.hex\" to \"old_Corvo04.hex\"?", mrOk);
        Dialogs.Answer("Over Write Exist File?", answer);
        if (answer == mrYes) Dialogs.Answer("Hex line checksum error, line: 1", mrOk);
        Window->Production->Corvo03ConverttoCorvo04Click();
        EXPECT_EQ(Content("old_Corvo04.hex"), converted);
    }
    Write("old.hex", ":02100A00053AA5\n:00000001FF\n");
    Dialogs.AnswerFiles({source});
    Dialogs.Answer("Convert \"old.hex\" to \"old_Corvo76.hex\"?", mrOk);
    Dialogs.Answer("It's not Corvo75's hex file, please check.", mrOk);
    Window->Production->MainMenu_ToolsCorvo75ConvertToCorvo76Click();
    EXPECT_FALSE(QFile::exists(File("old_Corvo76.hex")));
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

TEST_F(ProductionCommands, FormsAreShownInThreeLanguages) {
    BuildSample("RunningLight");
    const QStringList titles{"Package Request Form", "封装申请表", "封裝申請表"};
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage) {
        OnRequest([&](TForm_ProgramRequestForm &form) {
            EXPECT_EQ(form.windowTitle(), titles[g_iLanguage]);
            SavePicture(form, "PackageRequest-" + QString::number(g_iLanguage));
            form.Button_Default->click();
            QFile::remove(File("RunningLight_PackageRequestForm.doc"));
            Dialogs.Answer("create success.", mrNo);
            form.Button_OK->click();
        });
        Window->Production->MainMenu_ProgramRequestFormClick();
        EXPECT_EQ(TDocumentText(File("RunningLight_PackageRequestForm.doc")).Title, titles[g_iLanguage]);
    }
    Window->Brand.IsOwnBrand = false;
    g_iLanguage = 0;
    OnRequest([&](TForm_ProgramRequestForm &form) {
        EXPECT_EQ(form.windowTitle(), "Program Request Form");
        SavePicture(form, "PackageRequest-other");
        form.Button_Cancel->click();
    });
    Window->Production->MainMenu_ProgramRequestFormClick();
    OnOrder([&](TQtpQueryForm &form) {
        SavePicture(form, "QtpOrder");
        form.But_Cancel->click();
    });
    Window->Production->MainMenu_ToolsQTPCreaterClick();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('\n').toStdString();
}

} // namespace
