#include "ide/editor/ui/Editor.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/ui/ProjectCommands.h"
#include "tests/ide/SampleProjectTest.h"

#include <QDialog>
#include <QMainWindow>
#include <QMessageBox>
#include <QPushButton>
#include <QTest>
#include <QTreeWidget>
#include <QWindow>

namespace {

// The IDE with the sample project TripMeter, which shows a counter on the LCD.
class PanelLibrary : public SampleProjectTest {
protected:
    QWidget *Panel() const {
        for (QWidget *window : QApplication::topLevelWidgets())
            if (window->windowTitle().startsWith("LCD Panel Editor")) return window;
        return nullptr;
    }
    QString Memory() const { // the first four bytes of the LCD memory, as the attribute window shows them
        const QTreeWidgetItem *row = Panel()->findChild<QTreeWidget *>()->topLevelItem(0);
        return row->text(1) + row->text(2) + row->text(3) + row->text(4);
    }
    bool IsOnTop() const { return Panel()->windowHandle()->flags() & Qt::WindowStaysOnTopHint; }
    QImage Picture() const { return Panel()->grab().toImage(); }
};

} // namespace

TEST_F(PanelLibrary, DebugDisplayFollowsProgram) {
    OpenSample("TripMeter");
    ASSERT_TRUE(Panel());
    EXPECT_TRUE(Panel()->windowTitle().endsWith("meter.lcd"));
    EXPECT_TRUE(Window->MainMenu_ViewLCDEditor->isEnabled());
    Window->MainMenu_BuildBuild->trigger();

    const QString source = Window->Pages.GetEditor()->Text();
    const qsizetype callOffset = source.indexOf("call    count");
    Window->Pages.GetEditor()->setCursorPosition(int(source.left(callOffset).count('\n')), 0);
    Window->MainMenu_DebugInsertRemoveBreakPoint->trigger();
    QList<QImage> pictures;
    for (const char *memory : {"3F3F3FBF", "3F3F3F86", "3F3F3FDB"}) {
        Window->MainMenu_DebugGo->trigger();
        EXPECT_EQ(Memory(), memory);
        EXPECT_FALSE(pictures.contains(Picture()));
        pictures << Picture();
    }
    SavePicture(*Panel(), "TripMeter");
    for (int step = 0; step < 3; ++step)
        Window->MainMenu_DebugStepOver->trigger();
    EXPECT_TRUE(IsOnTop());
    QDialog question;
    question.setModal(true);
    question.show();
    EXPECT_TRUE(question.windowHandle()->flags() & Qt::WindowStaysOnTopHint)
        << "the dialog is behind the panel";
    question.close();

    // After a pause, the lit segments stay visible. Function keys control the IDE, even if the panel's window
    // has the keyboard focus.
    const QImage lit = Picture();
    Window->MainMenu_DebugPause->trigger();
    EXPECT_EQ(Picture(), lit);
    QTest::keyClick(Panel(), Qt::Key_F5);
    EXPECT_TRUE(QTest::qWaitFor([] { return TargetState.LastCommand != dsPause; }));

    // When debugging ends, the window shows the whole panel again. It no longer stays on top of all windows,
    // but it is raised, so that the IDE does not cover it.
    struct TRaised : QObject {
        bool eventFilter(QObject *, QEvent *event) override {
            Is |= event->type() == QEvent::ZOrderChange;
            return false;
        }
        bool Is = false;
    } raised;
    Panel()->installEventFilter(&raised);
    Window->MainMenu_DebugResetICE->trigger();
    EXPECT_FALSE(IsOnTop());
    EXPECT_TRUE(raised.Is);
    EXPECT_FALSE(pictures.contains(Picture()));

    Window->MainMenu_ViewLCDEditor->trigger();
    EXPECT_TRUE(Panel()->isMinimized());
    Window->MainMenu_ViewLCDEditor->trigger();
    EXPECT_FALSE(Panel()->isMinimized());

    // The debug display also ends if the panel is hidden during a pause, before the program is reset.
    const QImage drawn = Picture();
    Window->MainMenu_DebugStepOver->trigger();
    Window->MainMenu_DebugPause->trigger();
    for (QAction *command :
         {Window->MainMenu_ViewLCDEditor, Window->MainMenu_DebugResetICE, Window->MainMenu_ViewLCDEditor})
        command->trigger();
    EXPECT_FALSE(IsOnTop());
    EXPECT_EQ(Picture(), drawn);
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

TEST_F(PanelLibrary, MissingPanelShowsMessage) {
    OpenSample("TripMeter");
    ASSERT_TRUE(QFile::remove(File("meter.lcd")));
    QString message; // "Dialogs" does not receive the messages of the library
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [&] {
        if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
            message = box->text();
            box->close();
        }
    });
    user.start(10);
    Dialogs.Answer("Save Before You Close", mrNo);
    EXPECT_TRUE(OpenProject(File("TripMeter.prj")));
    EXPECT_EQ(message, "Open failed");
}

TEST_F(PanelLibrary, SaveQuestionOpensInFrontOfPanel) {
    OpenSample("TripMeter");
    QTest::keyClick(qobject_cast<QMainWindow *>(Panel())->centralWidget(), Qt::Key_Delete);
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugStepOver->trigger();
    ASSERT_TRUE(IsOnTop());
    QList<bool> areOnTop;
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [&] {
        auto *question = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        if (!question || !question->isActiveWindow()) return;
        user.stop();
        areOnTop << question->windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint);
        QTest::keyClick(question, Qt::Key_Return);
        EXPECT_TRUE(question->isVisible())
            << "a key that the user pressed too early has answered the question";
        question->button(QMessageBox::No)->click();
    });
    user.start(10);
    CloseProject();
    EXPECT_EQ(areOnTop, QList{true});
}

// The IDE must stay open until the logout is certain, because another program may cancel it.
TEST_F(PanelLibrary, LogoutOnlyClosesTheWindowIfPanelIsModified) {
    OpenSample("TripMeter");
    EXPECT_TRUE(Window->Projects->ExitOnRequest());
    EXPECT_TRUE(Window->isVisible());
    QTest::keyClick(qobject_cast<QMainWindow *>(Panel())->centralWidget(), Qt::Key_Delete);
    EXPECT_TRUE(Window->Lcd->IsPanelModified());
}

TEST_F(PanelLibrary, EachProjectGetsANewWindow) {
    const auto clean = [] { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); };
    // The second project is opened while the first one is being debugged.
    for (int project = 0; project < 2; ++project) {
        if (project) Dialogs.Answer("Save Before You Close", mrNo);
        OpenSample("TripMeter");
        clean();
        ASSERT_TRUE(Panel());
        EXPECT_EQ(Memory(), "00000000");
        Window->MainMenu_BuildBuild->trigger();
        EXPECT_FALSE(IsOnTop());
        Window->MainMenu_DebugStepOver->trigger();
        EXPECT_TRUE(IsOnTop());
    }
    CloseProject();
    clean();
    EXPECT_FALSE(Panel());
    EXPECT_FALSE(Window->MainMenu_ViewLCDEditor->isEnabled());
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}

// The LCD editor may contain unsaved changes.
TEST_F(PanelLibrary, ReloadKeepsTheLcdEditorOpen) {
    OpenSample("TripMeter");
    const QPointer<QWidget> panel = Panel();
    Window->MainMenu_BuildBuild->trigger();
    Window->MainMenu_DebugStepOver->trigger();
    EXPECT_TRUE(IsOnTop());
    const QString project = File("TripMeter.prj");
    ASSERT_TRUE(WriteFile(project, ReadFile(project)->replace("<StackWarnMsg>1", "<StackWarnMsg>0")));
    Dialogs.Answer("Update This File?", mrYes);
    Window->Projects->AskToReloadProject(false);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    ASSERT_TRUE(panel);
    EXPECT_FALSE(IsOnTop()) << "the debug display has not ended";

    ASSERT_TRUE(WriteFile(project, ReadFile(project)->replace("<File>meter.lcd</File>", "")));
    Dialogs.Answer("Update This File?", mrYes);
    Window->Projects->AskToReloadProject(false);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(panel) << "the panel no longer belongs to the project";
    EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
}
