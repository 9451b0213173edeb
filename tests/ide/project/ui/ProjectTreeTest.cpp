#include "ide/build/ui/BuildCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/editor/ui/Editor.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/RemoveFromProject.h"
#include "platform/Files.h"
#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"
#include "tests/ide/IdeTest.h"

#include <QSignalSpy>
#include <QTest>
#include <QTextDocumentFragment>
#include <QTreeWidgetItemIterator>

namespace {

class ProjectTree : public IdeTest {
protected:
    ProjectTree() {
        Window->show();
        Open("ASM", {"main.asm", "delay.asm", "board.inc", "notes.txt", "panel.lcd"}, "main.asm");
    }

    void Open(const QString &compiler, const QStringList &files, const QString &mainFile) {
        TProjectManager project = NewProject(files, compiler);
        project.m_MainFile = mainFile;
        for (const QString &file : files)
            Write(file);
        ASSERT_TRUE(project.SaveToFile(File("Demo.prj"), 0, 0));
        ASSERT_TRUE(OpenProject(File("Demo.prj")));
        Dialogs.Said.clear();
    }

    QTreeWidget &Tree() { return *Window->TreeView_Project; }
    TProjectManager &Project() { return *Window->Current.Project; }
    QTreeWidgetItem *Node(const QString &text) {
        return Tree().findItems(text, Qt::MatchExactly | Qt::MatchRecursive).value(0);
    }
    QString Selected() { return Tree().selectedItems().isEmpty() ? "" : Tree().selectedItems()[0]->text(0); }
    QStringList Bold() {
        QStringList texts;
        for (QTreeWidgetItemIterator node(&Tree()); *node; ++node)
            if ((*node)->font(0).bold()) texts << (*node)->text(0);
        return texts;
    }
    void Click(const QString &text, Qt::MouseButton button = Qt::LeftButton) {
        ASSERT_TRUE(Node(text)) << text.toStdString();
        Tree().scrollToItem(Node(text));
        QTest::mouseClick(Tree().viewport(), button, {}, Tree().visualItemRect(Node(text)).center());
    }
    void DoubleClick(const QString &text) {
        Click(text);
        QTest::mouseDClick(Tree().viewport(), Qt::LeftButton, {}, Tree().visualItemRect(Node(text)).center());
    }
    bool Stored(const QString &entry) {
        TProjectManager stored;
        return stored.LoadFromFile(File("Demo.prj")) && stored.AllFiles().contains(entry);
    }
};

} // namespace

// Qt would load this picture. If it were a pipe, the IDE would wait forever.
TEST_F(ProjectTree, ToolTipsShowFileNamesAsPlainText) {
    const QString name = "<img src=a>.txt";
    CloseProject();
    Open("ASM", {"main.asm", name}, "main.asm");
    ASSERT_TRUE(Node(name));
    EXPECT_EQ(QTextDocumentFragment::fromHtml(Node(name)->toolTip(0)).toPlainText(), File(name));
}

TEST_F(ProjectTree, DoubleClickOpensAFileOrAddsFilesToAGroup) {
    DoubleClick("delay.asm");
    ASSERT_TRUE(Window->Pages.GetEditor());
    EXPECT_EQ(Window->Pages.GetEditor()->GetFileName(), File("delay.asm"));
    DoubleClick("delay.asm");
    EXPECT_EQ(Window->PageControl_Edit->count(), 1);

    ASSERT_TRUE(QFile::remove(File("board.inc")));
    Dialogs.Answer("File Not Found!", mrOk);
    DoubleClick("board.inc");

    // The group accepts files with any extension. A file from another folder is listed with its path.
    const QString far = "far/delay.asm";
    Dialogs.AnswerFiles({Write("data.txt"), Write(far)});
    DoubleClick("Other Files (*.*)");
    EXPECT_EQ(Project().m_OtherFiles, (QStringList{"data.txt", far}));
    EXPECT_TRUE(Node("Other Files (*.*)")->isExpanded());
    EXPECT_TRUE(Stored(far) && Stored("data.txt"));
    EXPECT_EQ(Selected(), "main.asm");
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
    SavePicture(*Window, "ProjectTree");
}

TEST_F(ProjectTree, AddedFilesAreGroupedAndTheirPagesBecomeSources) {
    const QString far = Write("far/sub.asm");
    TEditor *page = Window->Pages.OpenFileInPage(far);
    ASSERT_TRUE(page);
    EXPECT_FALSE(Window->Pages.IsSource(*page));
    Dialogs.AnswerFiles({Write("wrong.c"), File("delay.asm"), far, Write("MORE.INC")});
    Dialogs.Answer("*.c file is not allowed", mrOk);
    Click("delay.asm");
    const QSignalSpy drawn(Window->TreeView_Project->model(), &QAbstractItemModel::modelReset);
    Window->MainMenu_ProjectAddExistFiles->trigger();
    EXPECT_EQ(drawn.count(), 1) << "drawing the tree for each file would take seconds in large projects";
    EXPECT_EQ(Selected(), "delay.asm") << "Delete would remove another file than the user has selected";
    EXPECT_EQ(Project().m_AsmFiles, (QStringList{"delay.asm", "far/sub.asm", "main.asm"}));
    EXPECT_EQ(Project().m_IncludeFiles, (QStringList{"board.inc", "MORE.INC"}));
    EXPECT_EQ(Project().m_CFiles, QStringList());
    EXPECT_TRUE(Window->Pages.IsSource(*page));

    Project().m_Compiler = "C";
    Project().AddFile("util.c");
    Project().AddOtherFile("far/util.asm");
    Dialogs.AnswerFiles({Write("util.asm"), File("delay.asm")});
    Dialogs.Answer("named util with another extension", mrOk); // a build would mix up util.c and util.asm
    Window->MainMenu_ProjectAddExistFiles->trigger();
    EXPECT_EQ(Project().m_AsmFiles.size(), 3);

    Project().m_MainFile = "NULL"; // as in all C projects
    Click("delay.asm");
    Dialogs.AnswerFiles({Write("clock.c")});
    Window->MainMenu_ProjectAddExistFiles->trigger();
    EXPECT_EQ(Selected(), "") << "Delete could remove a file by mistake";
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(ProjectTree, NewFileNeverReplacesAnExistingFile) {
    Write("unit1");
    Window->MainMenu_ProjectAddNew->trigger();
    Window->MainMenu_ProjectAddNew->trigger();
    EXPECT_EQ(ReadFile(File("unit1")), "; text\n");
    EXPECT_EQ(Project().m_OtherFiles, (QStringList{"Unit2", "Unit3"}));
    EXPECT_EQ(Window->PageControl_Edit->tabText(1), "Unit3");
    EXPECT_EQ(ReadFile(File("Unit3")), "");
    EXPECT_TRUE(Stored("Unit3"));

    // When the user saves the new file under a different name, the file with the generated name is removed.
    QTest::keyClicks(Window->Pages.GetEditor(), "nop");
    Dialogs.AnswerFiles({File("late.asm")});
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(Project().m_OtherFiles, QStringList{"Unit2"});
    EXPECT_TRUE(Node("late.asm"));
    EXPECT_FALSE(QFile::exists(File("Unit3")));
}

TEST_F(ProjectTree, NewFileCanBeNamedAfterTheProjectWasReopened) {
    Window->MainMenu_ProjectAddNew->trigger();
    Dialogs.Answer("Save Before You Close", mrYes);
    ASSERT_TRUE(OpenProject(File("Demo.prj")));
    Window->Pages.OpenFileInPage("Unit1");
    QTest::keyClicks(Window->Pages.GetEditor(), "nop");
    Dialogs.AnswerFiles({File("late.asm")});
    Window->MainMenu_FileSave->trigger();
    EXPECT_EQ(Content("late.asm"), "nop");
    EXPECT_TRUE(Project().m_OtherFiles.isEmpty());
    EXPECT_FALSE(QFile::exists(File("Unit1")));
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

// There are two folders whose names differ only in case.
TEST_F(ProjectTree, AddsTheChosenFileNotTheOneInASimilarFolder) {
    Write("SUB/main.asm");
    TProjectManager project = NewProject({"main.asm"});
    project.m_ProjectFolder = File("sub");
    Write("sub/main.asm");
    ASSERT_TRUE(project.SaveToFile(File("sub/Demo.prj"), 0, 0));
    Dialogs.Answer("Save Before You Close", mrYes);
    ASSERT_TRUE(OpenProject(File("sub/Demo.prj")));
    Dialogs.AnswerFiles({File("SUB/main.asm")});
    Window->MainMenu_ProjectAddExistFiles->trigger();
    EXPECT_EQ(Project().m_AsmFiles, (QStringList{"../SUB/main.asm", "main.asm"}));
}

TEST_F(ProjectTree, DeleteRemovesTheSelectedFile) {
    Window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(Window.get()));
    DoubleClick("main.asm");
    EXPECT_TRUE(Window->Debugger->ToggleBreakpoint(File("main.asm"), 1));
    const struct {
        QString Selected, Next;
        int Left;
    } steps[] = {{"main.asm", "board.inc", 4},
                 {"Text Files (*.txt)", "Text Files (*.txt)", 4}, // groups cannot be removed
                 {"Demo.prj (ASM, Corvo01)", "Demo.prj (ASM, Corvo01)", 4},
                 {"panel.lcd", "delay.asm", 3}}; // removing the last file selects the first one
    for (const auto &[selected, next, left] : steps) {
        Click(selected);
        QTest::keyClick(&Tree(), Qt::Key_Delete);
        EXPECT_EQ(Selected(), next);
        EXPECT_EQ(Project().AllFiles().size(), left) << selected.toStdString();
    }
    EXPECT_EQ(Project().m_MainFile, "NULL");
    EXPECT_TRUE(Window->Debugger->GetAllBreakpoints().empty())
        << "breakpoints in removed files still count towards the limit of the board";
    EXPECT_EQ(Bold(), QStringList());
    EXPECT_FALSE(Window->Pages.IsSource(*Window->Pages.GetEditor()));
    EXPECT_TRUE(QFile::exists(File("main.asm")));
}

TEST_F(ProjectTree, RemovesTheChosenOneOfTwoFilesWithTheSameName) {
    const QString far = Write("far/delay.asm");
    Dialogs.AnswerFiles({far});
    Window->MainMenu_ProjectAddExistFiles->trigger();
    TEditor *nearPage = Window->Pages.OpenFileInPage("delay.asm"),
            *farPage = Window->Pages.OpenFileInPage(far);
    Click("panel.lcd");
    Dialogs.OnForm("TForm_RemoveFromProject", [](QObject &) {
        QTreeWidget &grid = *Form_RemoveFromProject->StringGrid_Project;
        EXPECT_EQ(grid.currentItem()->text(0), "panel.lcd");
        grid.setCurrentItem(grid.findItems("delay.asm", Qt::MatchExactly).value(0));
        return mrOk;
    });
    Window->MainMenu_ProjectRemove->trigger();
    EXPECT_EQ(Project().m_AsmFiles, (QStringList{"far/delay.asm", "main.asm"}));
    EXPECT_FALSE(Window->Pages.IsSource(*nearPage));
    EXPECT_TRUE(Window->Pages.IsSource(*farPage));
}

TEST_F(ProjectTree, MainFileCanBeChosenInAssemblerProjects) {
    EXPECT_EQ(Bold(), QStringList{"main.asm"});
    Project().AddFile("OLD.ASM");
    const struct {
        const char *File, *MainFile;
        bool IsCurrent;
    } cases[] = {{"main.asm", "main.asm", true}, // already the main file
                 {"board.inc", "main.asm", true},
                 {"delay.asm", "delay.asm", false},
                 {"OLD.ASM", "OLD.ASM", false}};
    for (const auto &[file, mainFile, isCurrent] : cases) {
        Click(file);
        TargetState.SetProgram(true);
        Window->Build->RecordInputs();
        Window->PopupMenu_SetMainFile->trigger();
        EXPECT_EQ(Project().m_MainFile, mainFile);
        EXPECT_EQ(Bold(), QStringList{mainFile});
        EXPECT_EQ(Window->Build->IsProgramCurrent(), isCurrent) << file;
    }
}

TEST_F(ProjectTree, PopupMenuDependsOnTheSelectedNode) {
    const struct {
        const char *Node;
        bool Remove, SetMainFile;
    } cases[] = {{"delay.asm", true, true}, {"notes.txt", true, false}, {"Text Files (*.txt)", false, false}};
    for (const auto &[node, remove, setMainFile] : cases) {
        Click(node, Qt::RightButton);
        const QPoint position = Tree().visualItemRect(Node(node)).center();
        QContextMenuEvent event(QContextMenuEvent::Mouse, position, Tree().viewport()->mapToGlobal(position));
        QCoreApplication::sendEvent(Tree().viewport(), &event);
        QMenu &menu = *Window->PopupMenu_TreeView_Project;
        EXPECT_TRUE(menu.isVisible());
        EXPECT_EQ(Selected(), node);
        EXPECT_EQ(Window->PopupMenu_Project_Remove->isEnabled(), remove) << node;
        EXPECT_EQ(Window->PopupMenu_SetMainFile->isEnabled(), setMainFile) << node;
        EXPECT_TRUE(Window->PopupMenu_Project_ProjectSettings->isEnabled());
        SavePicture(menu, "ProjectTreeMenu");
        menu.close();
    }
}

TEST_F(ProjectTree, LcdEditorReceivesChipAndFolder) {
    TSharedStruct<_ShareData> chip("shareChipInfo"), folder("shareProjectPath");
    Window->Lcd->InitLcdEditorForProject();
    EXPECT_EQ(chip.Read(), "Corvo01;20;4;32;");
    EXPECT_EQ(folder.Read(), Folder.path());
}

TEST_F(ProjectTree, ChipWithoutLcdDoesNotUseTheLcdEditor) {
    QList<unsigned> received;
    TProgramWindowServer editor({}, "LCD Editor",
                                [&](unsigned message, auto, auto &) { received << message; });
    Window->Current.Chip->Config->SegMax = Window->Current.Chip->Config->ComMax = 0;
    Window->Lcd->InitLcdEditorForProject();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !received.isEmpty(); }));
    Dialogs.Answer("panel.lcd cannot be opened, because Corvo01 cannot drive an LCD.", mrOk);
    DoubleClick("panel.lcd");
    EXPECT_TRUE(Dialogs.Finished());
    EXPECT_EQ(received, QList<unsigned>{ProgramMessage::Hide});
}

TEST_F(ProjectTree, LcdFilesOpenInTheLcdEditor) {
    TSharedStruct<_ShareData> block("shareLCDFileName");
    QList<unsigned> received;
    TProgramWindowServer editor({}, "LCD Editor",
                                [&](unsigned message, auto, auto &) { received << message; });
    DoubleClick("panel.lcd");
    Window->UpdateMenuState();
    Window->MainMenu_ViewLCDEditor->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return received.size() == 3; }));
    EXPECT_EQ(block.GetData()->Data, File("panel.lcd"));
    EXPECT_EQ(received,
              (QList<unsigned>{ProgramMessage::Restore, ProgramMessage::User + 4, ProgramMessage::Hide}));
    EXPECT_EQ(Window->PageControl_Edit->count(), 0);
}

TEST_F(ProjectTree, DarkDesktopOnlyChangesColours) {
    DoubleClick("delay.asm");
    TEditor &page = *Window->Pages.GetEditor();
    Click("Other Files (*.*)");
    Node("Text Files (*.txt)")->setExpanded(false);
    const QPalette light = QGuiApplication::palette();
    QPalette dark(QColor(50, 50, 50));
    dark.setColor(QPalette::Base, Qt::black);
    for (const auto &[palette, theme, paper] :
         {std::tuple{dark, "breeze-dark", 0}, {light, "breeze", 0xFFFFFF}}) {
        const QImage icon = Node("delay.asm")->icon(0).pixmap(16).toImage();
        QGuiApplication::setPalette(palette);
        QCoreApplication::processEvents();
        EXPECT_EQ(QIcon::themeName(), theme);
        EXPECT_EQ(page.SendScintilla(page.SCI_STYLEGETBACK, page.STYLE_DEFAULT), paper);
        EXPECT_EQ(Node("Other Files (*.*)")->foreground(0),
                  QGuiApplication::palette().brush(QPalette::PlaceholderText));
        EXPECT_NE(Node("delay.asm")->icon(0).pixmap(16).toImage(), icon);
        EXPECT_EQ(Selected(), "Other Files (*.*)");
        EXPECT_FALSE(Node("Text Files (*.txt)")->isExpanded());
        SavePicture(*Window, theme);
    }
}
