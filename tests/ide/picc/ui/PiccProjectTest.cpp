#include "ide/build/ui/MakeLibrary.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/texts/Multilanguage.h"
#include "ide/variables/ui/VariableCommands.h"
#include "tests/ide/SampleProjectTest.h"
#include "tests/ide/picc/PiccInstallation.h"

#include <QListWidget>
#include <QPushButton>

namespace {

class PiccProject : public SampleProjectTest {
protected:
    PiccProject() {
        InstallPicc(Home.path());
        TNewProject &wanted = Form_NewProjectWindow->m_NewProject;
        wanted.IsAssembler = false;
        wanted.MainFile = "main.c";
    }
};

} // namespace

TEST_F(PiccProject, NewProjectCanBeDebuggedWithEachToolSuite) {
    for (const QString suite : {"PICC", "Fenncc"}) {
        SCOPED_TRACE(suite.toStdString());
        ASSERT_TRUE(Window->Projects->NewOrOpenProject(false, {}, "Brant02", suite, Folder.path()));
        EXPECT_EQ(Window->Current.Project->m_ToolSuite, "PICC");
        EXPECT_EQ(Window->Current.Project->m_LibFiles.m_Caption, "Library Files (*.lpp, *.p1)");
        Window->Current.Project->m_ToolSuite = suite;
        Window->UseSoftwareEmulator->trigger();
        const QString source = File(suite + "/main.c");
        ASSERT_TRUE(Window->Pages.OpenFileAtLine(source, 1));
        TEditor &page = *Window->Pages.GetEditor();
        page.selectAll();
        page.SetSelText("#include <htc.h>\nunsigned char count;\nvoid main(void) {\n    while (1) {\n"
                        "        count += 3;\n        PBD = count;\n    }\n}\n");
        Window->MainMenu_BuildBuild->trigger();
        ASSERT_EQ(Window->LastBuild.Messages.Errors, 0) << Output().join('\n').toStdString();
        EXPECT_TRUE(Window->Debugger->ToggleBreakpoint(source, 6));
        for (const char *value : {"count: [03 '']", "count: [06 '']"}) {
            Window->MainMenu_DebugGo->trigger();
            EXPECT_EQ(page.CaretY(), 6);
            EXPECT_EQ(Window->Variables->ValueHint("count", {source}), value);
        }
        CloseProject();
    }
    EXPECT_EQ(Dialogs.Said, QStringList());
}

// The program is so long that main() calls a function in another ROM page.
TEST_F(PiccProject, StepsEnterAndLeaveFunctions) {
    ASSERT_TRUE(Window->Projects->NewOrOpenProject(false, {}, "Brant02", "Steps", Folder.path()));
    Window->UseSoftwareEmulator->trigger();
    const QString source = File("Steps/main.c");
    ASSERT_TRUE(Window->Pages.OpenFileAtLine(source, 1));
    TEditor &page = *Window->Pages.GetEditor();
    const QString filler = QString("total += 0x1234; ").repeated(200);
    page.selectAll();
    page.SetSelText(
        "unsigned int total = 21, speed = 3;\n"
        "unsigned char add(unsigned char step) {\n    total += step;\n    return step;\n}\n"
        "void one(void) { " +
        filler + "}\nvoid two(void) { " + filler +
        "}\nvoid main(void) {\n    total = total / speed;\n    speed = add(4);\n    while (1) ;\n}\n");
    Window->MainMenu_BuildBuild->trigger();
    ASSERT_EQ(Window->LastBuild.Messages.Errors, 0) << Output().join('\n').toStdString();
    ASSERT_TRUE(ReadFile(File("Steps/DEBUGFILE/main.lst")).value_or("").contains("fcall\t_add"));

    EXPECT_TRUE(Window->Debugger->ToggleBreakpoint(source, 9));
    const struct {
        QAction *Command;
        QString File;
        int Line; // 0 if any line is correct
    } steps[] = {
        {Window->MainMenu_DebugGo, "main.c", 9},           {Window->MainMenu_DebugStepOver, "main.c", 10},
        {Window->MainMenu_DebugSingleStep, "main.c", 3},   {Window->MainMenu_DebugStepOut, "main.c", 10},
        {Window->MainMenu_DebugResetICE, "startup.as", 0}, {Window->MainMenu_DebugGo, "main.c", 9},
        {Window->MainMenu_DebugSingleStep, "main.lst", 0}, // inside the library function for the division
        {Window->MainMenu_DebugStepOut, "main.c", 9},
    };
    for (const auto &step : steps) {
        step.Command->trigger();
        const TEditor &active = *Window->Pages.GetEditor();
        EXPECT_EQ(QFileInfo(active.GetFileName()).fileName(), step.File)
            << step.Command->text().toStdString();
        EXPECT_TRUE(step.Line == 0 || active.CaretY() == step.Line)
            << step.Command->text().toStdString() << ": " << active.CaretY();
    }
}

TEST_F(PiccProject, CompilerOfProjectNeedsConfirmation) {
    ASSERT_TRUE(Window->Projects->NewOrOpenProject(false, {}, "Brant02", "Demo", Folder.path()));
    const QString compiler = File("Demo/tools/bin/picc");
    ASSERT_TRUE(QDir().rename(Home.filePath("PICC"), File("Demo/tools")));
    Window->Current.Project->m_PiccPath.prepend(File("Demo/tools"));
    for (const int answer : {mrNo, mrYes}) {
        Dialogs.Answer(compiler, answer);
        Window->MainMenu_BuildBuild->trigger();
        EXPECT_EQ(Window->LastBuild.Messages.Errors, answer == mrNo) << Output().join('\n').toStdString();
    }
    Stop();
    Start(); // the IDE remembers the answer
    ASSERT_TRUE(OpenProject(File("Demo/Demo.prj")));
    Window->MainMenu_BuildBuild->trigger();
    EXPECT_EQ(Window->LastBuild.Messages.Errors, 0) << Output().join('\n').toStdString();
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
}

TEST_F(PiccProject, LibraryIsBuiltAndShown) {
    ASSERT_TRUE(Window->Projects->NewOrOpenLibraryProject("Brant02", "Twice", Folder.path()));
    ASSERT_TRUE(Window->Pages.OpenFileAtLine(File("Twice/main.c"), 1));
    Window->Pages.GetEditor()->append("unsigned char twice(unsigned char n) { return 2 * n; }\n");
    for (const char *suite : {"Fenncc", "PICC"}) {
        Window->Current.Project->m_ToolSuite = suite;
        Window->MainMenu_BuildRebuild->trigger();
        EXPECT_EQ(Output().last(), "Make library success !") << Output().join('\n').toStdString();
    }
    EXPECT_TRUE(QFile::exists(File("Twice/Twice.lib")));
    EXPECT_EQ(Output().mid(Output().size() - 2),
              QStringList({"Making library....", "Make library success !"}))
        << Output().join('\n').toStdString();

    Dialogs.OnForm("TForm_MakeLibrary", [&](QObject &) {
        TForm_MakeLibrary &form = *Form_MakeLibrary;
        const QListWidget &list = *form.ListBox_LibraryContentList;
        for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage) {
            form.show();
            SavePicture(form, "MakeLppLibrary" + QString::number(g_iLanguage));
            form.hide();
        }
        g_iLanguage = 0;
        EXPECT_EQ(list.count() == 1 ? list.item(0)->text() : "", "main.p1");
        form.ListBox_LibraryContentList->selectAll();
        Dialogs.Answer("Files already deleted from library.", mrOk);
        form.Button_Delete->click();
        EXPECT_EQ(list.count(), 0);
        Dialogs.AnswerFiles({File("Twice/DEBUGFILE/main.p1")});
        Dialogs.Answer("Files already added to library.", mrOk);
        form.Button_Add->click();
        EXPECT_EQ(list.count(), 1);
        return mrCancel;
    });
    Window->MainMenu_MakeLibrary->trigger();
    EXPECT_EQ(Dialogs.Unforeseen, QStringList());
}
