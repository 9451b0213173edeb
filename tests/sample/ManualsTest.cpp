#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "pixmira/LcdImage.h"
#include "pixmira/SegmiraForm.h"
#include "platform/controls/Timer.h"
#include "tests/ide/SampleProjectTest.h"

#include <QLineEdit>
#include <QListWidget>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>

namespace {

QString Text(const QString &name) { return ReadFile(SOURCE_FOLDER "/sample/" + name).value_or("(none)"); }

QStringList Examples(const QString &manual, const QString &language) {
    QStringList examples = Text("manuals/" + manual).split("```" + language + "\n").mid(1);
    for (QString &example : examples)
        example = example.section("```", 0, 0);
    return examples;
}

// Follows the instructions in the manuals like a user, and takes the pictures for the guide at the same time.
// The target "pictures" saves them in the repository.
class Manuals : public SampleProjectTest {
protected:
    Manuals() {
        QApplication::setCursorFlashTime(0); // otherwise the cursor would make pictures differ
        Window->resize(1280, 780);
        Window->Timer_USBConnectionStatus->SetInterval(1); // so that the pictures show that there is no board
        QTest::qWait(100);
    }

    // Saves a picture with only 16 shades of red, green and blue, which reduces the file to a third
    // of its size.
    static void Save(QImage picture, const QString &name) {
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                const QRgb high = picture.pixel(x, y) & 0xF0F0F0;
                picture.setPixel(x, y, high | high >> 4);
            }
        QDir().mkpath("pictures");
        EXPECT_TRUE(
            picture.convertToFormat(QImage::Format_Indexed8).save("pictures/" + name + ".png", nullptr, 0));
    }
    static QImage PictureOf(QWidget &window, QRect part = {}) {
        QCoreApplication::processEvents();
        QImage picture = window.grab(part.isValid() ? part : window.rect()).toImage();
        QPainter painter(&picture);
        painter.setPen(Qt::gray);
        painter.drawRect(picture.rect().adjusted(0, 0, -1, -1));
        return picture.convertToFormat(QImage::Format_RGB32);
    }

    TEditor &Page() { return *Window->Pages.GetEditor(); }
    int LineOf(const QString &text) { return Page().Text().section(text, 0, 0).count('\n') + 1; }
    QString CurrentLine() { return Page().GetLineText().section("//", 0, 0).simplified(); }
    QString Press(Qt::Key key) {
        Window->activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(Window.get()));
        QTest::keyClick(Window.get(), key);
        return CurrentLine();
    }
    void Watch(const QStringList &names) {
        Window->Panel_OS->close(); // makes room for the other panels
        Window->MainMenu_ViewWatch->trigger();
        for (const QString &name : names) {
            EXPECT_TRUE(Page().findFirst(name, false, true, true, false, true, 0, 0));
            QCoreApplication::processEvents();
            Window->PopupMenu_AddToWatch->trigger();
        }
    }
};

} // namespace

TEST_F(Manuals, GuideToTheFirstProgram) {
    Dialogs.OnForm("TForm_NewProjectWindow", [this](QObject &) {
        TForm_NewProjectWindow &form = *Form_NewProjectWindow;
        EXPECT_EQ(form.ICList->currentItem()->text(), "Corvo01");
        form.RadioButton_C->click();
        form.Edit_NewProjectName->setText("Lights");
        form.Edit_NewProjectLocation->setText("/home/ann/firmware");
        Save(PictureOf(form), "new-project");
        form.Edit_NewProjectLocation->setText(Folder.filePath("home/ann/firmware"));
        form.Button_NewProjectOK->click();
        return form.result();
    });
    Window->MainMenu_FileNewProject->trigger();
    Window->UseSoftwareEmulator->trigger();

    const QString program = Examples("Guide.md", "c").value(0);
    Page().setText(QString(program).replace("PAD = lamp;", "PAD = lamp"));
    Press(Qt::Key_F10);
    const QList<QListWidgetItem *> errors = Window->ListBox_Output->findItems("Error: ", Qt::MatchContains);
    ASSERT_EQ(errors.size(), 1);
    Window->ListBox_Output->setCurrentItem(errors[0]);
    emit Window->ListBox_Output->itemDoubleClicked(errors[0]);
    EXPECT_EQ(CurrentLine(), "PAD = lamp");
    Save(PictureOf(*Window), "error");

    Page().setText(program);
    Press(Qt::Key_F10);
    ClickMargin(Page(), LineOf("rounds++"));
    Page().SetTopLine(1);
    Watch({"lamp", "rounds"});
    Window->MainMenu_ViewRegistersViewer->trigger();
    EXPECT_EQ(Press(Qt::Key_F5), "rounds++;");
    Save(PictureOf(*Window), "debugging");

    Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [](QObject &) {
        Form_ProjectSettingsWindowKelpA->show();           // calculates the heights of its rows
        Form_ProjectSettingsWindowKelpA->resize(940, 520); // larger than the test's screen
        Save(PictureOf(*Form_ProjectSettingsWindowKelpA), "settings");
        Form_ProjectSettingsWindowKelpA->hide();
        return mrCancel;
    });
    Window->MainMenu_ProjectProjectSettings->trigger();
}

TEST_F(Manuals, GuideToADisplay) {
    TSegmiraForm display(PROGRAM_FOLDER "/Segmira/");
    display.LoadLcdConfigure();
    Window->MainMenu_ViewLCDEditor->setChecked(true);
    OpenSample("DeskClock");
    Press(Qt::Key_F10);
    Watch({"hours", "minutes", "alarm"});
    ClickMargin(Page(), LineOf("tick();"));
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(Press(Qt::Key_F5), "tick();");
    const auto isBellLit = [&] { return display.LCDImage->IsLit && display.LCDImage->IsLit(3, 7); };
    EXPECT_TRUE(QTest::qWaitFor(isBellLit)); // the clock shows the bell from 7:00 to 7:59
    QImage picture = PictureOf(*Window);
    QPainter(&picture).drawImage(800, 190, PictureOf(display, {0, 0, 340, 215}));
    Save(picture, "clock");
}

TEST_F(Manuals, EveryExampleBuildsWithoutWarnings) {
    const struct {
        const char *Project, *Manual, *Language;
    } languages[] = {{"TrafficLight", "CCompiler.md", "c"}, {"RunningLight", "Assembler.md", "asm"}};
    for (const auto &[project, manual, language] : languages) {
        if (Window->Current.Project) Dialogs.Answer("Save Before You Close", mrNo);
        OpenSample(project);
        const QStringList examples = Examples(manual, language);
        EXPECT_GT(examples.size(), 3);
        for (const QString &example : examples) {
            Page().setText(example);
            Press(Qt::Key_F10);
            EXPECT_TRUE(TargetState.HasProgram())
                << example.toStdString() << Output().join('\n').toStdString();
            EXPECT_EQ(Window->LastBuild.Messages.Warnings, 0) << Output().join('\n').toStdString();
        }
    }
}

TEST_F(Manuals, CCallsAssembler) {
    OpenSample("TrafficLight");
    Write("add.asm", Examples("Assembler.md", "asm for C").value(0).toUtf8());
    Window->Current.Project->AddFile("add.asm");
    Page().setText("unsigned char sum, add(unsigned char a, unsigned char b);\n"
                   "void main(void)\n{\n    sum = add(20, 3);\n    sum++;\n}\n");
    Press(Qt::Key_F10);
    for (const char *line : {"sum = add(20, 3);", "sum++;"})
        EXPECT_EQ(Press(Qt::Key_F7), line) << Output().join('\n').toStdString();
    Watch({"sum"});
    EXPECT_EQ(Window->Watch_list->item(0)->text().left(8), "sum: [17");
}

TEST(GuideThatHelpOpens, IndentsItsProgramWithBlanks) {
    const auto pdf = ReadFile(PROGRAM_FOLDER "/Help/UM-ZentraIDE_EV12.pdf");
    ASSERT_TRUE(pdf);
    EXPECT_TRUE(pdf->contains("<0020> <"));
    EXPECT_FALSE(pdf->contains("<0009> <")) << "the program contains a tab";
}

TEST(AssemblersManual, DescribesEveryInstruction) {
    const QString manual = Text("manuals/Assembler.md");
    const QStringList list = Text("toolchain/Corvo.txt").split('\n', Qt::SkipEmptyParts);
    EXPECT_GT(list.size(), 40);
    for (const QString &line : list)
        EXPECT_TRUE(line.startsWith(';') || manual.contains("`" + line.section(' ', 0, 0)))
            << line.toStdString();
}
