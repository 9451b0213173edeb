#include "ide/build/ui/BuildCommands.h"
#include "ide/build/ui/MakeLibrary.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"
#include "ide/texts/Multilanguage.h"
#include "tests/ide/SampleProjectTest.h"

#include <QLineEdit>
#include <QMessageBox>
#include <QPushButton>
#include <QTest>

class BuildCommands : public SampleProjectTest {};

TEST_F(BuildCommands, EverySampleProjectBuilds) {
    const QString none = "0 Error(s), 0 Warning(s)";
    const struct {
        const char *Name, *Sources;
        QStringList Result; // empty for C programs, whose size depends on the compiler
    } samples[] = {
        {"DeskClock", "main.c", {}},
        {"DigitCounter",
         "main.asm segments.asm",
         {"Code Size = 28 Word(s) = 1Ch Word(s)", "Check Sum = 2BCB"}},
        {"ReactionTimer", "main.asm", {"Code Size = 35 Word(s) = 23h Word(s)", "Check Sum = C85F"}},
        {"RunningLight", "main.asm", {"Code Size = 15 Word(s) = Fh Word(s)", "Check Sum = 14A1"}},
        {"TrafficLight", "main.c", {}},
        {"TripMeter", "main.asm", {"Code Size = 56 Word(s) = 38h Word(s)", "Check Sum = 26D6"}},
        {"WeatherStation", "main.c readings.c", {}},
    };
    for (const auto &sample : samples) {
        SCOPED_TRACE(sample.Name);
        OpenSample(sample.Name);
        Window->MainMenu_BuildBuild->trigger();
        const QStringList expected =
            QStringList("Compiling ...") + QString(sample.Sources).split(' ') +
            QStringList({none, "Linking ...",
                         QString::asprintf("LINK: Assignment the start address 0x%04X",
                                           Window->LastBuild.StartAddress),
                         none, "* Generating .OBJ/.MTP .OTP/.HEX file ...", "Done ..."}) +
            sample.Result;
        EXPECT_EQ(Output().mid(0, expected.size()), expected);
        EXPECT_GT(Window->LastBuild.CodeSize, 10);
        EXPECT_EQ(Window->LastBuild.CheckSum.size(), 4);
        for (const char *file : {".hex", ".obj", ".rom"})
            EXPECT_TRUE(QFileInfo::exists(File(sample.Name + QString(file)))) << file;
        EXPECT_EQ(QFileInfo(File(QString("DEBUGFILE/%1.BIN").arg(sample.Name))).size(), 0x2000);
        EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
        EXPECT_TRUE(TargetState.HasProgram()); // the build has loaded the program into the simulator
        CloseProject();
    }
    EXPECT_EQ(Dialogs.Said, QStringList());
}

TEST_F(BuildCommands, ErrorIsShownAndCanBeFixed) {
    OpenSample("RunningLight");
    Window->MainMenu_BuildBuild->trigger();
    TEditor &page = *Window->Pages.GetEditor();
    page.SetCaretXY({1, 15});
    page.insert("        movwf   lamb\n");
    page.SetCaretXY({5, 3});
    Window->Panel_OS->hide();
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_FALSE(Window->Panel_OS->isHidden()) << "the error is in a hidden list";
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 1);
    EXPECT_FALSE(TargetState.HasProgram());
    EXPECT_FALSE(page.IsModified());
    EXPECT_TRUE(page.CanUndo());
    EXPECT_EQ(page.CaretXY().Char, 5);
    const QString message = File("main.asm") + "(15): Error: \"lamb\" is not defined";
    const auto lines = Window->ListBox_Output->findItems(message, Qt::MatchExactly);
    ASSERT_EQ(lines.size(), 1) << Output().join('\n').toStdString();
    SavePicture(*Window, "Mistake");

    Window->ListBox_Output->setCurrentItem(lines[0]);
    emit Window->ListBox_Output->itemDoubleClicked(lines[0]);
    EXPECT_EQ(page.CaretY(), 15);
    page.setSelection(14, 0, 15, 0);
    page.SetSelText("");
    Window->MainMenu_BuildRebuild->trigger();
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
    EXPECT_TRUE(TargetState.HasProgram());
    EXPECT_EQ(Dialogs.Said, QStringList());
}

TEST_F(BuildCommands, BuildReloadsChangedProjectFile) {
    OpenSample("RunningLight");
    const QString project = File("RunningLight.prj");
    ASSERT_TRUE(WriteFile(project, ReadFile(project)->replace("<ConfigValue>13848", "<ConfigValue>13849")));
    Dialogs.Answer("Update This File?", mrYes);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
    EXPECT_EQ(uchar(Content("RunningLight.obj")[16]), 13849 & 0xFF);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(BuildCommands, OutputListScrollsToFirstError) {
    OpenSample("RunningLight");
    Window->Pages.GetEditor()->insert(QString("        wrong\n").repeated(50));
    Window->MainMenu_BuildBuild->trigger();
    const QListWidget &list = *Window->ListBox_Output;
    const QListWidgetItem *first = list.findItems("rror", Qt::MatchContains).value(0);
    ASSERT_TRUE(first);
    EXPECT_TRUE(list.viewport()->rect().contains(list.visualItemRect(first).center()));
}

TEST_F(BuildCommands, CompileFileKeepsOldProgram) {
    OpenSample("DigitCounter");
    Window->MainMenu_BuildBuild->trigger();
    const auto program = Content("DEBUGFILE/DigitCounter.BIN");
    for (const char *product : {"main.o", "segments.o"})
        QFile::remove(File("DEBUGFILE/" + QString(product)));
    Window->MainMenu_BuildCompileFile->trigger();
    EXPECT_EQ(Output(),
              QStringList({"Compiling ...", File("main.asm"), "0 Error(s), 0 Warning(s)", "Done ..."}));
    EXPECT_TRUE(QFile::exists(File("DEBUGFILE/main.o")) && !QFile::exists(File("DEBUGFILE/segments.o")));
    EXPECT_TRUE(Window->Build->IsProgramCurrent());
    Window->Pages.GetEditor()->insert("wrong\n");
    Window->MainMenu_BuildCompileFile->trigger();
    EXPECT_EQ(Output().last(), "1 Error(s), 0 Warning(s)");
    EXPECT_FALSE(Window->Build->IsProgramCurrent());
    EXPECT_EQ(Content("DEBUGFILE/DigitCounter.BIN"), program);
}

TEST_F(BuildCommands, BuildStopsRunningProgram) {
    OpenSample("RunningLight");
    bool wasRunning = false;
    QTimer::singleShot(1, Window.get(), [&] {
        wasRunning = TargetState.IsInRun();
        Window->MainMenu_BuildBuild->trigger();
        EXPECT_EQ(Output().value(0), "Compiling ..."); // shown by the build that started the program
        Window->ListBox_Output->clear();
    });
    Window->MainMenu_BuildBuildAndDebugRun->trigger();
    EXPECT_TRUE(wasRunning);
    EXPECT_FALSE(TargetState.IsInRun());
    QCoreApplication::processEvents();
    EXPECT_EQ(Output().value(0), "Compiling ...");
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
}

TEST_F(BuildCommands, DownloadWithoutBoardIsReported) {
    OpenSample("RunningLight");
    SoftwareEmulatorMode = false;
    Window->UpdateMenuState();
    Window->MainMenu_BuildBuildAndDownloadToICE->trigger();
    EXPECT_TRUE(Output().contains("No Device, Return ..."));
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
    EXPECT_FALSE(TargetState.HasProgram());
}

// The project folder may be on a network disk that is disconnected. Files in a new folder with the same name
// would be hidden when the disk is connected again.
TEST_F(BuildCommands, BuildDoesNotRecreateMissingProjectFolder) {
    OpenSample("RunningLight");
    Window->Pages.GetEditor()->insert("; typed\n");
    ASSERT_TRUE(QDir().rename(File(""), File("") + "-gone"));
    Dialogs.Answer("Can Not Create Directory", mrOk);
    Dialogs.Answer("Fail to CreateDirectory", mrOk);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_FALSE(QFileInfo::exists(File("")));
    EXPECT_TRUE(Window->Pages.GetEditor()->HasUnsavedEdits());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
    ASSERT_TRUE(QDir().rename(File("") + "-gone", File("")));
}

// If a version control system has changed a source file, the build uses the new version. Unsaved edits only
// overwrite the new version if the user agrees.
TEST_F(BuildCommands, BuildAsksBeforeOverwritingExternalChanges) {
    OpenSample("RunningLight");
    TEditor &page = *Window->Pages.GetEditor();
    const QByteArray first = Content("main.asm"), newer = "; newer\n" + first;
    const auto change = [&](const QByteArray &content, int seconds) {
        QFile file(Write("main.asm", content));
        ASSERT_TRUE(file.open(QIODevice::ReadWrite));
        file.setFileTime(QDateTime::currentDateTime().addSecs(seconds), QFileDevice::FileModificationTime);
    };
    Window->activateWindow();
    QCoreApplication::processEvents();
    change(first, 10);
    Window->Edit->Timer_ReloadFileTimer(); // shows no question, because only the time of the file has changed
    change(newer, 20);
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Window->Edit->Timer_ReloadFileTimer();
    EXPECT_FALSE(Window->Pages.HasUnsavedSourceEdits());
    // The build asks again, because the user may have been typing when the first question appeared.
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Dialogs.Answer("Another program has changed this file.\nOver Write Exist File?", mrNo);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Output(), QStringList("The build was cancelled."));
    EXPECT_EQ(page.Text().toUtf8(), first);
    Dialogs.Answer("Do You Want To Update This File?", mrYes);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Content("main.asm"), newer);
    EXPECT_EQ(page.Text().toUtf8(), newer);

    page.insert("; typed\n");
    change(first, 30);
    // With this answer, the user keeps his edits, but does not allow the IDE to overwrite the file.
    Dialogs.Answer("Do You Want To Update This File?", mrNo);
    Window->Edit->Timer_ReloadFileTimer();
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Content("main.asm"), first);
    EXPECT_TRUE(page.HasUnsavedEdits());
    Dialogs.Answer("Over Write Exist File?", mrYes);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_TRUE(Content("main.asm").contains("typed"));
    page.Undo(); // the edits can still be undone after a build
    EXPECT_EQ(page.Text().toUtf8(), newer);
    page.Redo();

    QFile::remove(File("main.asm"));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_FALSE(QFile::exists(File("main.asm")));
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(BuildCommands, OutputSaysThatReloadedSourcesAreNotBuilt) {
    OpenSample("RunningLight");
    Window->Pages.OpenFileInPage(Write("notes.txt", "old"));
    Window->MainMenu_BuildBuild->trigger();
    const QStringList result = Output();
    const auto change = [&](const QString &name, const QByteArray &content) {
        Dialogs.Answer("Do You Want To Update This File?", mrYes);
        Write(name, content);
        Window->activateWindow();
        QCoreApplication::processEvents();
        Window->Edit->Timer_ReloadFileTimer();
        EXPECT_TRUE(Dialogs.Finished()) << name.toStdString();
    };
    change("notes.txt", "new");
    EXPECT_EQ(Output(), result) << "the program is still up to date";
    for (const char *line : {"; newer\n", "; newest\n"})
        change("main.asm", line + Content("main.asm"));
    EXPECT_EQ(Output(), result + QStringList("Changed files have been reloaded, but not built."));
}

TEST_F(BuildCommands, WarningsAreRepeatedAtEndOfOutput) {
    OpenSample("RunningLight");
    Write("main.asm", Content("main.asm").replace(".end", "        .dt 0x7FFF\n.end"));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_TRUE(Output().value(Output().size() - 2).contains("Warning: \"0x7FFF\" is truncated to 14 bits"))
        << Output().join('\n').toStdString();
    EXPECT_EQ(Output().last(), "0 Error(s), 1 Warning(s)");
}

// Some version control systems write-protect the project file.
TEST_F(BuildCommands, BuildWorksWithoutWritingProjectFile) {
    OpenSample("RunningLight");
    const QString project = File("RunningLight.prj");
    // Because of the new breakpoint, the IDE has to save the project file.
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(File("main.asm"), 14));
    ASSERT_TRUE(QFile::remove(project) && QDir().mkdir(project));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Output().mid(0, 2), QStringList({"Cannot write " + project, "Compiling ..."}));
    EXPECT_EQ(Output().mid(Output().size() - 2),
              QStringList({"Cannot write " + project, "0 Error(s), 0 Warning(s)"}));
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);

    ASSERT_TRUE(QDir().rmdir(project));
    for (const int answer : {mrNo, mrYes}) { // a version control system may have deleted the project file
        Dialogs.Answer("This file no longer exists.", answer);
        Window->MainMenu_BuildBuild->trigger();
        EXPECT_EQ(QFileInfo::exists(project), answer == mrYes);
        EXPECT_EQ(Output().first(), answer == mrYes ? "Compiling ..." : "The build was cancelled.");
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

// A project from another person may contain symbolic links to any of the user's files.
TEST_F(BuildCommands, BuildDoesNotWriteThroughSymbolicLinks) {
    OpenSample("RunningLight");
    QTemporaryDir elsewhere;
    const QString mine = elsewhere.filePath("main.o");
    ASSERT_TRUE(WriteFile(mine, "mine"));
    QDir(File("DEBUGFILE")).removeRecursively();
    ASSERT_TRUE(QFile::link(elsewhere.path(), File("DEBUGFILE")));
    ASSERT_TRUE(QFile::link(elsewhere.filePath("new.lib"), File("RunningLight.lib")));
    Window->MainMenu_BuildRebuild->trigger();
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0);
    Dialogs.OnForm("TForm_MakeLibrary", [](QObject &) {
        EXPECT_EQ(Form_MakeLibrary->ListBox_LibraryContentList->count(), 1);
        return mrCancel;
    });
    Window->MainMenu_MakeLibrary->trigger();
    EXPECT_EQ(ReadFile(mine), QByteArray("mine"));
    EXPECT_EQ(QDir(elsewhere.path()).entryList(QDir::Files), QStringList("main.o"));
}

// Timers must not run during a build, because they could change the project and its pages.
TEST_F(BuildCommands, TimersWaitForTheBuild) {
    OpenSample("DigitCounter");
    int ticks = 0;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] { ++ticks; });
    timer.start(0);
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(ticks, 0);
    QCoreApplication::processEvents();
    EXPECT_GT(ticks, 0);
}

TEST_F(BuildCommands, BuildKeepsBreakpointsEvenIfItFails) {
    OpenSample("RunningLight");
    TDebuggerManager &debugger = *Window->Debugger;
    for (int line : {14, 17})
        EXPECT_TRUE(debugger.ToggleBreakpoint(File("main.asm"), line));
    for (const char *typed : {"; good", "bad "}) {
        Window->Pages.GetEditor()->insert(typed);
        const auto set = debugger.GetAllBreakpoints();
        Window->MainMenu_BuildBuild->trigger();
        EXPECT_EQ(set.size(), 2u);
        EXPECT_TRUE(debugger.GetAllBreakpoints() == set) << typed;
    }
}

TEST_F(BuildCommands, LibraryCanBeUsedInAnotherProject) {
    TProjectManager library = NewProject({"twice.asm"});
    library.SetLibraryProject();
    library.m_ProjectFolder = File("Twice");
    Write("Twice/twice.asm", "twice: addwf 0x20,F\n ret\n");
    const QString libraryProject = Write("Twice/Twice.prj");
    ASSERT_TRUE(library.SaveToFile(libraryProject, 0, 0));
    ASSERT_TRUE(OpenProject(libraryProject));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Output().mid(Output().size() - 3),
              QStringList({"Making library....", "0 Error(s), 0 Warning(s)", "Make library success !"}));

    Dialogs.OnForm("TForm_MakeLibrary", [&](QObject &) {
        TForm_MakeLibrary &form = *Form_MakeLibrary;
        auto members = [&] {
            QStringList names;
            for (int i = 0; i < form.ListBox_LibraryContentList->count(); ++i)
                names << form.ListBox_LibraryContentList->item(i)->text();
            return names;
        };
        EXPECT_EQ(members(), QStringList("twice.o"));
        for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage) {
            form.show();
            SavePicture(form, "MakeLibrary" + QString::number(g_iLanguage));
            form.hide();
        }
        g_iLanguage = 0;
        form.ListBox_LibraryContentList->selectAll();
        Dialogs.Answer("Files already deleted from library.", mrOk);
        form.Button_Delete->click();
        EXPECT_EQ(members(), QStringList());
        Dialogs.AnswerFiles({File("Twice/Twice.prj")});
        Dialogs.Answer("Fail to add files to library.", mrOk);
        form.Button_Add->click();
        Dialogs.AnswerFiles({File("Twice/DEBUGFILE/twice.o")});
        Dialogs.Answer("Files already added to library.", mrOk);
        form.Button_Add->click();
        EXPECT_EQ(members(), QStringList("twice.o"));
        form.Edit_LibraryFileName->clear();
        EXPECT_EQ(members(), QStringList());
        Dialogs.Answer("Please input library file name.", mrOk);
        form.Button_Add->click();
        return mrCancel;
    });
    Window->MainMenu_MakeLibrary->trigger();
    EXPECT_EQ(Dialogs.Unforeseen, QStringList());

    CloseProject();
    TProjectManager user = NewProject({"main.asm", File("Twice/Twice.lib")});
    user.m_ProjectFolder = File("User");
    Write("User/main.asm", "main: call twice\n goto main\n");
    const QString userProject = Write("User/User.prj");
    ASSERT_TRUE(user.SaveToFile(userProject, 0, 0));
    ASSERT_TRUE(OpenProject(userProject));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Window->LastBuild.CodeSize, 4) << Output().join('\n').toStdString();
}

TEST_F(BuildCommands, DoubleClickOnOverlapShowsItsLines) {
    const QByteArray words = QByteArray(" ret\n").repeated(90);
    const QString source = QString("洗衣机控制器的固件项目/").repeated(8) + "main.asm";
    Write(source, ".org 0\nmain:" + words + ".org 0\nother:" + words);
    TProjectManager project = NewProject({source});
    ASSERT_TRUE(project.SaveToFile(Write("Demo.prj"), 0, 0));
    ASSERT_TRUE(OpenProject(File("Demo.prj")));
    Window->MainMenu_BuildBuild->trigger();
    const auto lines = Window->ListBox_Output->findItems("or Overlap", Qt::MatchContains);
    ASSERT_EQ(lines.size(), 1) << Output().join('\n').toStdString();
    Dialogs.Answer("0x0000 : \n\tFile : " + File(source) + "\n\tLine : 2, 93\n", mrOk);
    Window->ListBox_Output->setCurrentItem(lines[0]);
    emit Window->ListBox_Output->itemDoubleClicked(lines[0]);
    ASSERT_TRUE(Window->Pages.GetEditor());
    EXPECT_EQ(Window->Pages.GetEditor()->CaretY(), 93);
    const QString &message = Dialogs.Said.last();
    EXPECT_TRUE(message.endsWith("\n... (90)\n")) << message.toStdString();
    QMessageBox box(QMessageBox::NoIcon, {}, message, QMessageBox::Ok);
    box.show();
    EXPECT_LT(box.height(), Window->screen()->size().height()) << "the OK button must be on the screen";
    EXPECT_EQ(Dialogs.Unforeseen, QStringList());
}

TEST_F(BuildCommands, UnchangedSettingsNeedNoBuild) {
    for (const char *name : {"RunningLight", "WeatherStation", "DeskClock"}) {
        OpenSample(name);
        Window->MainMenu_BuildBuild->trigger();
        Dialogs.OnForm("TForm_ProjectSettingsWindowKelpA", [](QObject &) {
            Form_ProjectSettingsWindowKelpA->Button_OK->click();
            return mrOk;
        });
        Window->MainMenu_ProjectProjectSettings->trigger();
        EXPECT_TRUE(Window->Build->IsProgramCurrent()) << name;
        CloseProject();
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}
