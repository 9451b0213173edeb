#include "ide/project/ui/ProjectCommands.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/editor/ui/EditCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/texts/ui/Messages.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "platform/Paths.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QMimeData>
#include <QPushButton>
#include <QRadioButton>
#include <QTest>

#include <ctime>

namespace {

const char SaveBeforeClose[] = "Save Before You Close", Exit[] = "Exit the Program",
           ExitModified[] = "Save Before Close?";

class ProjectCommands : public IdeTest {
protected:
    ProjectCommands() {
        Window->show();
        QCoreApplication::processEvents();
    }
    // Creates a project with the wizard, as the user does.
    void Create(const QString &chip, bool isAssembler, bool isLibrary = false) {
        Dialogs.OnForm("TForm_NewProjectWindow", [=, this](QObject &) {
            TForm_NewProjectWindow &form = *Form_NewProjectWindow;
            form.ComboBox_ChipCategory->setCurrentText("All");
            emit form.ComboBox_ChipCategory->activated(0);
            form.ICList->setCurrentItem(form.ICList->findItems(chip, Qt::MatchExactly).value(0));
            emit form.ICList->itemClicked(form.ICList->currentItem());
            (isAssembler ? form.RadioButton_ASM : form.RadioButton_C)->click();
            QTest::keyClicks(form.Edit_NewProjectName, "Demo");
            form.Edit_NewProjectLocation->setText(Folder.path() + "/我的 C & asm/" + chip);
            form.Button_NewProjectOK->click();
            return form.result();
        });
        (isLibrary ? Window->MainMenu_FileNewLibrary : Window->MainMenu_FileNewProject)->trigger();
    }
    QString ProjectFile() const { return Window->Current.Project->ProjectFile(); }

    // Writes an assembler project with this number of source files, but does not open it.
    QString MakeProject(int sources) {
        QStringList names;
        for (int i = 0; i < sources; ++i)
            names << FileNameOf(Write(QString("part%1.asm").arg(i), "; part\r\n        nop\r\n"));
        TProjectManager project = NewProject(names);
        for (const QString &name : names)
            project.AddOpenedFile(name);
        EXPECT_TRUE(project.SaveToFile(File("Small.prj"), 0, 0));
        return File("Small.prj");
    }
};

} // namespace

TEST_F(ProjectCommands, EveryTypeOfProjectReopensAsItWasClosed) {
    const struct {
        const char *Chip;
        bool IsAssembler, IsLibrary;
        const char *Compiler, *Sources;
    } kinds[] = {{"Corvo01", true, false, "ASM", "Corvo01.inc main.asm"},
                 {"Corvo07", false, false, "C", "Velmor_Corvo07.h main.c"},
                 {"Brant02", false, false, "PICC", "Velmor_Brant02.h main.c"},
                 {"Corvo01", false, true, "C", "Velmor_Corvo01.h main.c"},
                 {"Brant02", true, true, "ASM", "Brant02.inc main.asm"}};
    for (const auto &kind : kinds) {
        SCOPED_TRACE(QString("%1 %2 %3").arg(kind.Chip, kind.Compiler).arg(kind.IsLibrary).toStdString());
        QDir(Folder.path()).removeRecursively();
        Create(kind.Chip, kind.IsAssembler, kind.IsLibrary);
        ASSERT_TRUE(Window->Current.Project);
        EXPECT_EQ(Window->Current.Project->m_Compiler, kind.Compiler);
        EXPECT_EQ(Window->Current.IsLibrary, kind.IsLibrary);
        Window->UpdateMenuState();
        EXPECT_EQ(Window->MainMenu_BuildBuildAndDebugRun->isEnabled(), !kind.IsLibrary);
        const QString project = ProjectFile();
        QStringList sources;
        for (const TDataList *group : Window->Current.Project->FileGroups())
            sources += *group;
        sources.sort();
        EXPECT_EQ(sources.join(' '), kind.Sources);

        TEditor *page = Window->Pages.GetEditor();
        ASSERT_TRUE(page);
        page->SetCaretXY({1, 1});
        page->SetSelText("");
        page->insert("; typed\n");
        const QString text = page->text();
        Window->MainMenu_FileCloseAll->trigger();
        EXPECT_FALSE(Window->Current.Project);
        EXPECT_FALSE(Window->MainMenu_BuildBuildAndDebugRun->isEnabled());
        EXPECT_EQ(Window->PageControl_Edit->count(), 0);

        const QByteArray stored = ReadFile(project)->replace("\n", ""); // older versions wrote no line breaks
        ASSERT_TRUE(WriteFile(project, stored));
        ASSERT_TRUE(OpenProject(project));
        ASSERT_EQ(Window->PageControl_Edit->count(), 1);
        EXPECT_EQ(Window->Pages.GetEditor()->text(), text);
        EXPECT_EQ(Window->Current.IsLibrary, kind.IsLibrary);
        Window->MainMenu_FileCloseAll->trigger();
        EXPECT_EQ(ReadFile(project), stored);
    }
    EXPECT_EQ(Dialogs.Unforeseen, QStringList());
}

TEST_F(ProjectCommands, OpeningAnotherProjectAsksToSaveEdits) {
    const QString project = MakeProject(2);
    ASSERT_TRUE(OpenProject(project));
    Window->Pages.GetEditor()->insert("; typed\n");
    const auto old = ReadFile(Window->Pages.GetEditor()->GetFileName());

    Dialogs.Answer(SaveBeforeClose, mrCancel);
    EXPECT_FALSE(OpenProject(project));
    EXPECT_TRUE(Window->Pages.GetEditor()->IsModified());

    // If a page cannot be saved, its project stays open.
    const QString source = Window->Pages.GetEditor()->GetFileName();
    ASSERT_TRUE(QFile::remove(source) && QDir().mkdir(source));
    Dialogs.Answer(SaveBeforeClose, mrYes);
    Dialogs.Answer("Cannot write", mrOk);
    EXPECT_FALSE(OpenProject(project));
    EXPECT_TRUE(Window->Pages.GetEditor()->IsModified());
    ASSERT_TRUE(QDir().rmdir(source) && WriteFile(source, *old));

    Dialogs.Answer(SaveBeforeClose, mrNo);
    EXPECT_TRUE(OpenProject(project));
    EXPECT_EQ(ReadFile(source), old);
    EXPECT_FALSE(Window->Pages.GetEditor()->IsModified());
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(ProjectCommands, FailedOpeningShowsAMessageAndOpensNothing) {
    const QString project = MakeProject(1);
    const QByteArray good = *ReadFile(project);
    const QString chip = Home.filePath("ChipList"), block = File("DEBUGFILE");
    const struct {
        const char *Message;
        QByteArray Content;
        std::function<void()> Break;
    } cases[] = {
        {"Can Not Load Project File.", "<Root>", [] {}},
        {"Project Chip is not supported.", QByteArray(good).replace("Corvo01", "Corvo99"), [] {}},
        {"Can Not Create Directory", good, [&] { EXPECT_TRUE(WriteFile(block, "")); }},
        {"Can Not Read Chip List Form File!", good, [&] { EXPECT_TRUE(QFile::remove(chip)); }},
    };
    for (const auto &[message, content, breakIt] : cases) {
        ASSERT_TRUE(WriteFile(project, content));
        breakIt();
        if (content == "<Root>") Dialogs.Answer("catch in TProjectManager::LoadFromFile", mrOk);
        Dialogs.Answer(message, mrOk);
        EXPECT_FALSE(OpenProject(project)) << message;
        EXPECT_FALSE(Window->Current.Project);
        EXPECT_EQ(ReadFile(project), content);
    }
    EXPECT_TRUE(Dialogs.Finished());
}

TEST_F(ProjectCommands, PagesBreakpointsAndSymbolsAreRestored) {
    const QString path = MakeProject(2);
    TProjectManager project;
    ASSERT_TRUE(project.LoadFromFile(path));
    const QString source = File("part0.asm");
    project.m_MainFile = "part0.asm";
    project.m_Breakpoint = {{source, 1}, {source, 2}};
    // The IDE does not know these symbols yet, because the project has not been built.
    project.m_FPlane1 = project.m_RPlane = QStringList{"lamp", "wait"};
    ASSERT_TRUE(project.SaveToFile(path, 0, 0));

    const auto closing = QObject::connect(Window->PageControl_Edit, &QTabWidget::currentChanged, [&] {
        Window->MainMenu_FileCloseAll->trigger();
        EXPECT_TRUE(Window->Current.Project) << "cannot be closed while it is being opened";
    });
    ASSERT_TRUE(OpenProject(path));
    QObject::disconnect(closing);
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), source) << "the main file is in front";
    ASSERT_TRUE(Window->Pages.CloseEditor(1));
    Window->MainMenu_FileCloseAll->trigger();
    EXPECT_EQ(Window->PageControl_WIP->currentWidget(), Window->TabSheet_ICEStatusStack);
    TProjectManager stored;
    ASSERT_TRUE(stored.LoadFromFile(path));
    EXPECT_EQ(stored.m_OpenedFile, QStringList("part0.asm"));
    EXPECT_EQ(stored.m_Breakpoint, project.m_Breakpoint);
    EXPECT_EQ(stored.m_FPlane1, project.m_FPlane1);
    EXPECT_EQ(stored.m_RPlane, project.m_RPlane);
}

TEST_F(ProjectCommands, BreakpointsAreStoredWithTheLinesOfTheSavedFile) {
    const QString path = MakeProject(1);
    TProjectManager project, stored;
    ASSERT_TRUE(WriteFile(path, ReadFile(path)->replace("part0.asm", "PART0.ASM")) &&
                project.LoadFromFile(path));
    project.m_Breakpoint = {{File("PART0.ASM"), 2}};
    ASSERT_TRUE(project.SaveToFile(path, 0, 0) && OpenProject(path));
    Window->Pages.GetEditor()->insert("; typed\n");
    Window->MainMenu_FileSaveProject->trigger();
    ASSERT_TRUE(stored.LoadFromFile(path));
    EXPECT_EQ(stored.m_Breakpoint, project.m_Breakpoint);
}

TEST_F(ProjectCommands, DeletedFilesAreReportedOnce) {
    const QString project = MakeProject(2);
    ASSERT_TRUE(QFile::remove(File("part0.asm")));
    Dialogs.Answer("File Not Found!\n" + File("part0.asm"), mrOk);
    for (int opening = 0; opening < 2; ++opening) {
        ASSERT_TRUE(OpenProject(project));
        EXPECT_EQ(Window->PageControl_Edit->count(), 1);
        Window->MainMenu_FileCloseAll->trigger();
    }
    const QByteArray content = *ReadFile(project);
    for (const int answer : {mrNo, mrYes}) { // the user decides whether to create the file again
        ASSERT_TRUE(WriteFile(project, content) && OpenProject(project) && QFile::remove(project));
        Dialogs.Answer("This file no longer exists.", answer);
        Window->MainMenu_FileCloseAll->trigger();
        EXPECT_FALSE(Window->Current.Project);
        EXPECT_EQ(QFile::exists(project), answer == mrYes);
    }
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectCommands, AsksBeforeItOverwritesARestoredProjectFile) {
    const QString project = MakeProject(2);
    const QByteArray restored = *ReadFile(project) + "\n";
    ASSERT_TRUE(OpenProject(project) && QFile::remove(project));
    // Another program restores the file while the first question is open.
    const auto hooks = std::exchange(QuestionHooks, {[&] { EXPECT_TRUE(WriteFile(project, restored)); }, {}});
    Dialogs.Answer("This file no longer exists.", mrYes);
    Dialogs.Answer("Over Write Exist File?", mrNo);
    EXPECT_FALSE(Window->Current.SaveProject());
    QuestionHooks = hooks;
    EXPECT_EQ(ReadFile(project), restored);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectCommands, AsksBeforeItOverwritesAnEditedProjectFile) {
    const QString project = MakeProject(2);
    ASSERT_TRUE(OpenProject(project));
    ASSERT_TRUE(Window->Pages.OpenFileInPage(project));
    Window->Pages.GetEditor()->insert("<!-- typed -->");
    ASSERT_TRUE(Window->Pages.CloseEditor(0)); // changes the list of open pages, so the project must be saved
    const QString text = Window->Pages.GetEditor()->text();
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Dialogs.Answer("Close it without saving?", mrYes);
    Window->MainMenu_FileCloseAll->trigger();
    EXPECT_FALSE(Window->Current.Project);
    EXPECT_EQ(ReadFile(project), text.toUtf8());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectCommands, ChangedProjectFileIsReloadedIfTheUserAgrees) {
    const QString project = MakeProject(2);
    TProjectManager mine;
    ASSERT_TRUE(mine.LoadFromFile(project));
    mine.m_FPlane1 = QStringList("lamp");
    ASSERT_TRUE(mine.SaveToFile(project, 0, 0) && OpenProject(project));
    TEditor *page = Window->Pages.GetEditor(0);
    Window->Pages.OpenFileInPage(page->GetFileName());
    page->insert("; typed\n");
    ASSERT_TRUE(Window->Debugger->ToggleBreakpoint(page->GetFileName(), 3));
    auto breakpoints = Window->Debugger->GetAllBreakpoints();
    breakpoints[0].Line = 2;                     // the new first line has not been saved
    breakpoints.push_back({File("new.asm"), 2}); // a source that only the other version contains
    // Writes a colleague's version of the project file.
    auto write = [&](int configValue) {
        TProjectManager otherVersion;
        ASSERT_TRUE(otherVersion.LoadFromFile(project));
        otherVersion.m_ConfigValue = configValue;
        otherVersion.m_OpenedFile.clear();
        otherVersion.m_FPlane1.clear();
        otherVersion.AddFile(FileNameOf(Write("new.asm")));
        otherVersion.m_Breakpoint = {{File("new.asm"), 2}, {File("part1.asm"), 1}};
        ASSERT_TRUE(otherVersion.SaveToFile(project, 0, 0));
    };
    auto checkProjectFile = [&] {
        QTest::qWait(5); // so that the next version has a later time
        Window->Projects->AskToReloadProject(false);
    };
    ASSERT_TRUE(WriteFile(project, *ReadFile(project)));
    checkProjectFile();

    write(1);
    Dialogs.Answer("Update This File?", mrNo);
    checkProjectFile();
    checkProjectFile();
    Window->Current.Project->m_ConfigValue = 2;
    Window->Current.IsModified = true; // the settings window does this
    Dialogs.Answer("Over Write Exist File?", mrNo);
    Window->MainMenu_FileSaveProject->trigger();

    write(3);
    Dialogs.Answer("Updating it discards any unsaved changes", mrYes);
    checkProjectFile();
    EXPECT_EQ(Window->Current.Project->m_ConfigValue, 3);
    EXPECT_EQ(Window->Current.Project->m_AsmFiles, QStringList({"new.asm", "part0.asm", "part1.asm"}));
    EXPECT_EQ(Window->PageControl_Edit->count(), 2);
    EXPECT_EQ(Window->Pages.GetEditor(), page);
    EXPECT_TRUE(page->text().startsWith("; typed") && page->CanUndo());
    Window->MainMenu_FileSaveProject->trigger();
    TProjectManager stored;
    ASSERT_TRUE(stored.LoadFromFile(project));
    EXPECT_EQ(stored.m_Breakpoint, breakpoints);
    EXPECT_EQ(stored.m_FPlane1, QStringList("lamp"));

    stored.m_ConfigValue = 4;
    stored.m_BookmarkList.clear(); // the file of a new project does not contain bookmarks
    ASSERT_TRUE(stored.SaveToFile(project, 0, 0));
    const auto content = ReadFile(project);
    Dialogs.Answer("Update This File?", mrYes);
    checkProjectFile();
    EXPECT_FALSE(Dialogs.Said.last().contains("discards"));
    Window->MainMenu_FileSaveProject->trigger();
    EXPECT_EQ(ReadFile(project), content) << "there was nothing new to save";

    ASSERT_TRUE(WriteFile(project, "<<<<<<< a merge that needs a hand"));
    Dialogs.Answer("Update This File?", mrYes);
    Dialogs.Answer("catch in TProjectManager::LoadFromFile", mrOk);
    Dialogs.Answer("Can Not Load Project File.", mrOk);
    checkProjectFile();
    EXPECT_EQ(Window->Current.Project->m_ConfigValue, 4);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

// Every command that saves has to ask, even if the user has already refused to reload the file.
TEST_F(ProjectCommands, AsksBeforeItOverwritesExternalChanges) {
    const char Update[] = "Update This File?", Replace[] = "Over Write Exist File?",
               Unsaved[] = "Close it without saving?";
    const QString source = File("part0.asm"), project = File("Small.prj");
    const TForm_MainWindow &w = *Window;
    const auto choose = [](QAction *item) { return [item] { item->trigger(); }; };
    const struct {
        QString Changed;
        std::function<void()> Save;
        // The expected questions and their answers. If a question is null, a file dialog appears instead, and
        // the user chooses the file "Changed".
        std::vector<std::pair<const char *, int>> Answers;
    } cases[] = {
        {source, choose(w.MainMenu_FileSave), {{Replace, mrNo}}},
        {source, choose(w.MainMenu_FileSaveAs), {{nullptr, mrOk}, {Replace, mrNo}}},
        {source, choose(w.MainMenu_FileSaveAll), {{Replace, mrNo}}},
        {source, choose(w.MainMenu_FileClose), {{SaveBeforeClose, mrYes}, {Replace, mrNo}}},
        {source, choose(w.MainMenu_FileCloseAll), {{Replace, mrNo}}},
        {source, choose(w.MainMenu_BuildBuild), {{Replace, mrNo}}},
        {source, [&] { OpenProject(project); }, {{SaveBeforeClose, mrYes}, {Replace, mrNo}}},
        {source, choose(w.MainMenu_FileExit), {{Exit, mrYes}, {ExitModified, mrYes}, {Replace, mrNo}}},
        {project, choose(w.MainMenu_FileSaveProject), {{Replace, mrNo}}},
        {project, choose(w.MainMenu_FileSaveProjectAs), {{nullptr, mrOk}, {Replace, mrNo}}},
        {project, choose(w.MainMenu_FileSaveAll), {{Replace, mrNo}}},
        {project, choose(w.MainMenu_FileCloseAll), {{Replace, mrNo}, {Unsaved, mrNo}}},
        {project, choose(w.MainMenu_BuildBuild), {{Update, mrNo}, {Replace, mrNo}}},
        {project,
         [&] { OpenProject(project); },
         {{SaveBeforeClose, mrYes}, {Replace, mrNo}, {Unsaved, mrNo}}},
        {project, choose(w.MainMenu_FileExit), {{Exit, mrYes}, {Replace, mrNo}, {Unsaved, mrNo}}},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(&test - cases);
        ASSERT_TRUE(OpenProject(MakeProject(1)));
        if (test.Changed == source) Window->Pages.GetEditor()->insert("; mine\n");
        QTest::qWait(5); // so that the other version has a later time
        const QByteArray otherVersion = *ReadFile(test.Changed) + "<!-- theirs -->";
        Dialogs.Answer(Update, mrNo);
        ASSERT_TRUE(WriteFile(test.Changed, otherVersion));
        Window->Edit->Timer_ReloadFileTimer();
        Window->Projects->Timer_ReloadFileTimer();
        EXPECT_TRUE(Form_YesNoWindow->Button_YesNoWindowNo->isDefault()) << "the user may be typing";

        for (const auto &[question, answer] : test.Answers)
            if (question)
                Dialogs.Answer(question, answer);
            else
                Dialogs.AnswerFiles({test.Changed});
        test.Save();
        EXPECT_EQ(ReadFile(test.Changed), otherVersion);
        EXPECT_TRUE(Window->Current.Project && Window->Pages.GetEditor());
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
        CloseProject();
    }
}

TEST_F(ProjectCommands, ProjectSavedElsewhereUsesTheSameFiles) {
    ASSERT_TRUE(OpenProject(MakeProject(2)));
    const QString own = ProjectFile(), other = Write("other/Other.prj", "mine");
    auto saveAs = [&](int answer) {
        Dialogs.AnswerFiles({other});
        Dialogs.Answer("Over Write Exist File?", answer);
        Window->MainMenu_FileSaveProjectAs->trigger();
    };
    saveAs(mrNo);
    EXPECT_EQ(ReadFile(other), "mine");
    Window->PageControl_OS->setCurrentWidget(Window->TabSheet_SearchResult);
    saveAs(mrYes);
    TProjectManager saved;
    ASSERT_TRUE(saved.LoadFromFile(other));
    EXPECT_EQ(saved.m_AsmFiles, QStringList({"../part0.asm", "../part1.asm"}));
    EXPECT_EQ(ProjectFile(), own);
    const QString isOpen = QFileInfo(own).fileName() + " is still open.";
    EXPECT_EQ(Window->ListBox_Output->findItems(isOpen, Qt::MatchExactly).size(), 1);
    EXPECT_EQ(Window->PageControl_OS->currentWidget(), Window->TabSheet_Output);

    ASSERT_TRUE(QFile::remove(own));
    Dialogs.AnswerFiles({own});
    Window->MainMenu_FileSaveProjectAs->trigger();
    EXPECT_TRUE(QFile::exists(own)) << "no further question after the file dialog";
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectCommands, ExitAsksAndRemembersTheProject) {
    ASSERT_TRUE(OpenProject(MakeProject(1)));
    const QString project = ProjectFile(), source = Window->Pages.GetEditor()->GetFileName();
    Window->Pages.GetEditor()->insert("; typed\n");
    const auto clickCloseBox = [this] {
        QCloseEvent event;
        QCoreApplication::sendEvent(Window->windowHandle(), &event);
        EXPECT_FALSE(event.isAccepted()) << "the window must wait for the answer to the question";
    };
    const auto hooks = std::exchange(QuestionHooks, {clickCloseBox, {}});
    Dialogs.Answer(Exit, mrNo);
    EXPECT_FALSE(Window->close());
    QuestionHooks = hooks;
    Dialogs.Answer(ExitModified, mrCancel); // at a logout, the IDE only asks whether to save
    EXPECT_FALSE(Window->Projects->ExitOnRequest());
    Dialogs.Answer(Exit, mrYes);
    Dialogs.Answer(ExitModified, mrCancel);
    EXPECT_FALSE(Window->close());
    EXPECT_EQ(Window->PageControl_Edit->count(), 1);
    Dialogs.Answer(Exit, mrYes);
    Dialogs.Answer(ExitModified, mrYes);
    Window->Settings.m_bAutoOpenProject = true;
    EXPECT_TRUE(Window->close());
    EXPECT_TRUE(ReadFile(source)->startsWith("; typed"));
    EXPECT_TRUE(Dialogs.Finished());

    Stop();
    Start();
    Window->show();
    QCoreApplication::processEvents();
    ASSERT_TRUE(Window->Current.Project);
    EXPECT_EQ(ProjectFile(), project);
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), source);
}

TEST_F(ProjectCommands, ExitReportsSettingsThatCannotBeSaved) {
    QFile::remove(Home.filePath("default.ini"));
    ASSERT_TRUE(QDir(Home.path()).mkdir("default.ini"));
    Dialogs.Answer(Exit, mrYes);
    Dialogs.Answer("default.ini", mrOk);
    EXPECT_TRUE(Window->close());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectCommands, ProjectDroppedOnAPageOpens) {
    Window->MainMenu_FileNewFile->trigger();
    QMimeData files;
    files.setUrls({QUrl::fromLocalFile("/none.txt"), QUrl::fromLocalFile(MakeProject(1))});
    QDragEnterEvent enter({}, Qt::CopyAction, &files, Qt::LeftButton, {});
    QCoreApplication::sendEvent(Window->Pages.GetEditor()->viewport(), &enter);
    QWidget other; // the window from which the file is dragged
    other.show();
    other.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    QDropEvent drop({}, Qt::CopyAction | Qt::MoveAction, &files, Qt::LeftButton, Qt::ShiftModifier);
    QCoreApplication::sendEvent(Window->Pages.GetEditor()->viewport(), &drop);
    QCoreApplication::processEvents();
    EXPECT_TRUE(Window->Current.Project);
    EXPECT_EQ(drop.dropAction(), Qt::CopyAction) << "the other program might delete the file";
    EXPECT_TRUE(QTest::qWaitForWindowActive(Window.get()));

    const int commands = Window->Target->CommandCount();
    files.setUrls({QUrl::fromLocalFile("/none.txt")});
    QCoreApplication::sendEvent(Window.get(), &enter); // otherwise, Qt does not deliver the drop
    QCoreApplication::sendEvent(Window.get(), &drop);
    QCoreApplication::processEvents();
    EXPECT_EQ(Window->Target->CommandCount(), commands) << "a source file must not stop a running program";
}

TEST_F(ProjectCommands, TwoHundredPagesOpenQuickly) {
    const QString project = MakeProject(200);
    const std::clock_t start = std::clock();
    ASSERT_TRUE(OpenProject(project));
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 15); // a release build takes less than a second
    EXPECT_EQ(Window->PageControl_Edit->count(), 200);
}
