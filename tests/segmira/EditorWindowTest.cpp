#include "segmira/EditorWindow.h"

#include "platform/Files.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QAction>
#include <QClipboard>
#include <QComboBox>
#include <QElapsedTimer>
#include <QHeaderView>
#include <QLineEdit>
#include <QRadioButton>
#include <QTemporaryDir>
#include <QTest>
#include <QToolButton>
#include <QTreeWidget>

namespace {

class PanelEditorWindow : public testing::Test {
protected:
    PanelEditorWindow() {
        QFile::copy(PROGRAM_FOLDER "/PROBEQ.PAT", Home.filePath("PROBEQ.PAT"));
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
        State.Chip = {0, "Corvo01", 20, 4, 0x20, 0};
        Open();
    }
    ~PanelEditorWindow() override {
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join("\n").toStdString();
        qunsetenv("ZENTRA_HOME");
    }
    void Open() {
        Window = std::make_unique<TEditorWindow>(State);
        Window->setAttribute(Qt::WA_DeleteOnClose, false);
        Window->show();
        QCoreApplication::processEvents();
    }
    QString File(const QString &name) const { return Home.filePath(name); }

    QAction *Action(const QString &text) const {
        for (QAction *action : Window->findChildren<QAction *>())
            if (action->text() == text) return action;
        ADD_FAILURE() << text.toStdString();
        return new QAction(Window.get());
    }
    QWidget *Panel() const { return Window->centralWidget(); }
    QDialog *Attributes() const { return Window->findChild<QDialog *>(); }
    void Type(int field, const QString &text) {
        QLineEdit *edit = Attributes()->findChildren<QLineEdit *>()[field];
        edit->selectAll();
        QTest::keyClicks(edit, text);
    }
    // Draws a seven-segment digit. Bits 0 to 6 in the first byte of the LCD memory light its segments.
    void DrawDigit() {
        auto *patterns = Attributes()->findChild<QComboBox *>();
        const struct {
            int Seg, Com, Pattern;
            QPoint Position;
        } bars[] = {{0, 0, 0, {16, 12}}, {0, 1, 1, {48, 16}}, {0, 2, 1, {48, 48}}, {0, 3, 0, {16, 76}},
                    {1, 0, 1, {8, 48}},  {1, 1, 1, {8, 16}},  {1, 2, 0, {16, 44}}};
        for (const auto &[seg, com, pattern, position] : bars) {
            patterns->setCurrentIndex(pattern);
            emit patterns->activated(pattern);
            QTest::mouseClick(Panel(), Qt::LeftButton, {}, position);
            Type(0, QString::number(seg) + 'o'); // the letter is ignored
            Type(1, QString::number(com));
        }
    }
    bool IsDark(QPoint point) const { return Panel()->grab().toImage().pixelColor(point) == Qt::black; }

    QTemporaryDir Home;
    TScriptedDialogs Dialogs;
    TLcdState State;
    std::unique_ptr<TEditorWindow> Window;
};

} // namespace

TEST_F(PanelEditorWindow, PanelCanBeDrawnSavedAndDebugged) {
    Dialogs.OnForm("TGridWindow", [](QObject &form) {
        for (QLineEdit *edit : form.findChildren<QLineEdit *>()) {
            edit->selectAll();
            QTest::keyClicks(edit, "0");
            EXPECT_EQ(edit->text(), "1");
            edit->selectAll();
            QTest::keyClicks(edit, "45");
            EXPECT_EQ(edit->text(), "32");
            edit->selectAll();
            QTest::keyClicks(edit, "4");
        }
        return mrOk;
    });
    Action("&5. Set Grid...")->trigger();
    Action("&4. Display grid")->trigger();
    DrawDigit();
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {17, 13}); // no effect: patterns cannot overlap
    SavePicture(*Window, "PanelEditor");
    SavePicture(*Attributes(), "PanelAttributes");

    Dialogs.AnswerFiles({File("clock")});
    Action("&Save")->trigger();
    EXPECT_EQ(ReadFile(File("clock.LCD")).value_or(QByteArray()),
              "Corvo01V0.10\r\n0 0 16 12 0 1\r\n0 1 48 16 1 2\r\n0 2 48 48 1 2\r\n0 3 16 76 0 1\r\n"
              "1 0 8 48 1 2\r\n1 1 8 16 1 2\r\n1 2 16 44 0 1\r\n");
    EXPECT_FALSE(Action("&Save")->isEnabled());
    Window->close();
    Open();
    ASSERT_TRUE(Window->OpenFile(File("clock.LCD")));

    State.IsDebugDisplay = true;
    Window->ShowDebugDisplay(false);
    EXPECT_FALSE(IsDark({30, 15}));
    State.Memory[0] = 0x06; // shows the digit 1
    Window->ShowMemory();
    const QPoint top(30, 15), upperRight(51, 30), lowerRight(51, 60), upperLeft(11, 30);
    EXPECT_TRUE(IsDark(upperRight) && IsDark(lowerRight));
    EXPECT_FALSE(IsDark(top) || IsDark(upperLeft));
    SavePicture(*Window, "PanelDebugging");
    QTest::keyClick(Panel(), Qt::Key_Delete);
    Type(0, "7"); // must not change the SEG line while the component is not visible
    EXPECT_FALSE(Action("&Save")->isEnabled());
    State.IsDebugDisplay = false;
    Window->EndDebugDisplay();
    EXPECT_TRUE(IsDark(upperLeft));

    auto *memory = Attributes()->findChild<QTreeWidget *>();
    EXPECT_EQ(memory->topLevelItemCount(), 3);
    EXPECT_EQ(memory->topLevelItem(0)->text(1), "06");
    emit memory->header()->sectionClicked(0);
    EXPECT_EQ(memory->topLevelItem(0)->text(1), "00000110");
    EXPECT_TRUE(ReadFile(File("_LCDED_.INI"))->contains("LCD_DATA_WND_IMAGE_MODE=1"));
    SavePicture(*Attributes(), "PanelAttributesBinary");
}

TEST_F(PanelEditorWindow, NewPanelCanBeDrawnDuringDebugging) {
    DrawDigit();
    Dialogs.AnswerFiles({File("clock")});
    Action("&Save")->trigger();
    State.IsDebugDisplay = true;
    Window->ShowDebugDisplay(false);
    Action("&New")->trigger();
    Window->ShowDebugDisplay(false); // the program executes another step
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {16, 12});
    EXPECT_TRUE(IsDark({25, 15}));
    Dialogs.Answer("has not been saved.", mrNo);
    EXPECT_TRUE(Window->OpenFile(File("clock.LCD")));
    EXPECT_FALSE(IsDark({25, 15})) << "a segment is visible that the program has not lit";
}

TEST_F(PanelEditorWindow, AttributeWindowKeepsItsPosition) {
    const QPoint position(60, 70);
    Attributes()->move(position);
    Window->hide();
    Window->show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Attributes()->isVisible(); }));
    EXPECT_EQ(Attributes()->pos(), position);
}

TEST_F(PanelEditorWindow, KeysMoveAndDeleteSelectedBlock) {
    DrawDigit();
    Action("&3. Select Pattern")->trigger();
    QTest::mousePress(Panel(), Qt::LeftButton, {}, {10, 2});
    QTest::mouseMove(Panel(), {40, 14});
    QTest::mouseRelease(Panel(), Qt::LeftButton, {}, {40, 14});
    const QPoint top(25, 15), middle(25, 39);
    QTest::keyClick(Panel(), Qt::Key_Down, Qt::ControlModifier);
    EXPECT_FALSE(IsDark({25, 12}));
    EXPECT_TRUE(IsDark({25, 18}));
    Action("&Undo")->trigger();
    for (bool isHeld : {false, true, true})
        QTest::simulateEvent(Panel(), true, Qt::Key_Delete, {}, {}, isHeld);
    for (const auto type : {QEvent::KeyRelease, QEvent::KeyPress}) { // also repeated, but not marked as such
        QKeyEvent event(type, Qt::Key_Delete, {});
        event.setTimestamp(1);
        QApplication::sendEvent(Panel(), &event);
    }
    EXPECT_FALSE(IsDark(top));
    EXPECT_TRUE(IsDark(middle));
    Action("&Undo")->trigger();
    EXPECT_TRUE(IsDark(top));
    Dialogs.Answer("has not been saved.", mrNo);
    Window->close();
}

TEST_F(PanelEditorWindow, DragEndsIfDialogOpens) {
    DrawDigit();
    Action("&2. Query Attribute")->trigger();
    const QPoint top(25, 15);
    QTest::mousePress(Panel(), Qt::LeftButton, {}, top);
    QTest::mouseRelease(Attributes(), Qt::LeftButton); // the panel does not receive the release
    QTest::mouseMove(Panel(), {300, 200});
    EXPECT_TRUE(IsDark(top));
}

TEST_F(PanelEditorWindow, TypedLinesBelongToDoubleClickedComponent) {
    const auto doubleClick = [this](QPoint point) {
        QTest::mouseClick(Panel(), Qt::LeftButton, {}, point);
        QTest::mouseDClick(Panel(), Qt::LeftButton, {}, point);
    };
    emit Attributes()->findChild<QComboBox *>()->activated(11);
    for (int i : {0, 1, 2}) { // adds three neighbours, which share columns of pixels
        doubleClick({i * 12, 12});
        Type(0, QString::number(i));
    }
    doubleClick({1, 12});
    Type(0, "7");
    const QPoint betweenDots(16, 12);
    doubleClick(betweenDots);
    Type(0, "9");
    Action("&3. Select Pattern")->trigger();
    doubleClick({1, 12});
    Type(0, "8"); // no effect while a block is selected
    EXPECT_FALSE(qobject_cast<QRadioButton *>(Attributes()->focusWidget()))
        << "an arrow key would choose another pattern source";
    Dialogs.AnswerFiles({File("icons")});
    Action("&Save")->trigger();
    EXPECT_EQ(ReadFile(File("icons.LCD")),
              "Corvo01V0.10\r\n2 0 24 12 11 1\r\n7 0 0 12 11 1\r\n9 0 12 12 11 1\r\n");
}

TEST_F(PanelEditorWindow, DoubleClickKeepsComponentOfFirstClick) {
    DrawDigit();
    Action("&2. Query Attribute")->trigger();
    const QLineEdit &com = *Attributes()->findChildren<QLineEdit *>()[1];
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {48, 15});  // SEG 0, COM 1
    QTest::mouseDClick(Panel(), Qt::LeftButton, {}, {41, 15}); // SEG 0, COM 0
    EXPECT_EQ(com.text(), "1");
    QTest::mouseDClick(Panel(), Qt::LeftButton, {}, {25, 75}); // SEG 0, COM 3
    EXPECT_EQ(com.text(), "3") << "the first click has only closed a menu";
    Action("&1. Add Component")->trigger();
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {48, 15});  // SEG 0, COM 1
    QTest::mouseDClick(Panel(), Qt::LeftButton, {}, {56, 15}); // no component
    EXPECT_EQ(com.text(), "1");
}

TEST_F(PanelEditorWindow, LinesOfPastedComponentAreShown) {
    DrawDigit();
    Action("&3. Select Pattern")->trigger();
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {51, 30}); // SEG 0, COM 1
    Action("&Copy")->trigger();
    Dialogs.Answer("has not been saved.", mrNo);
    Action("&New")->trigger();
    Action("&2. Query Attribute")->trigger();
    Action("&Paste")->trigger();
    EXPECT_EQ(Attributes()->findChildren<QLineEdit *>()[0]->text(), "0");
}

TEST_F(PanelEditorWindow, UnsavedPanelIsNotLostWithoutQuestion) {
    const QString question = "has not been saved.";
    DrawDigit();
    Dialogs.Answer(question, mrCancel);
    Action("&New")->trigger();
    Dialogs.Answer(question, mrYes);
    Dialogs.AnswerFiles({File("none/clock")}); // this folder does not exist
    Dialogs.Answer("create failure", mrOk);
    Action("&New")->trigger();
    EXPECT_TRUE(Action("&Save")->isEnabled());

    // Closing the window cannot be cancelled, so the question is repeated until the panel is saved or
    // discarded.
    ASSERT_TRUE(WriteFile(File("old.lcd"), "old"));
    Dialogs.Answer(question, mrCancel); // the user presses Esc
    Dialogs.Answer(question, mrYes);
    Dialogs.AnswerFiles({});
    Dialogs.Answer(question, mrYes);
    Dialogs.AnswerFiles({File("old")});
    Dialogs.Answer("Dose exists, Overwrite ?", mrNo);
    Dialogs.AnswerFiles({File("old")});
    Dialogs.Answer("Dose exists, Overwrite ?", mrYes);
    Window->close();
    EXPECT_TRUE(ReadFile(File("old.lcd"))->startsWith("Corvo01V"));
}

TEST_F(PanelEditorWindow, SaveAsksBeforeReplacingExternalChange) {
    DrawDigit();
    Dialogs.AnswerFiles({File("clock")});
    Attributes()->activateWindow(); // the user has just typed a number there
    QTest::keyClick(Attributes()->focusWidget(), Qt::Key_S, Qt::ControlModifier);
    ASSERT_TRUE(WriteFile(File("clock.LCD"), "newer"));
    Type(0, "5");
    Dialogs.Answer("Another program has changed this file", mrNo);
    Dialogs.AnswerFiles({File("mine")});
    Action("&Save")->trigger();
    EXPECT_EQ(ReadFile(File("clock.LCD")).value(), "newer");
    EXPECT_TRUE(ReadFile(File("mine.LCD")).value_or(QByteArray()).contains("\n5 2 "));
}

TEST_F(PanelEditorWindow, SaveAsksBeforeReplacingFileOfAnotherProgram) {
    DrawDigit();
    ASSERT_TRUE(WriteFile(File("mine"), "mine") && QFile::link(File("mine"), File("clock.cfg")));
    const char question[] = "This file does not belong to a panel";
    Dialogs.AnswerFiles({File("clock")});
    Dialogs.Answer(question, mrNo);
    Dialogs.AnswerFiles({File("other")});
    Action("&Save")->trigger();
    EXPECT_EQ(ReadFile(File("mine")), "mine");
    EXPECT_FALSE(QFile::exists(File("clock.LCD")));
    EXPECT_TRUE(QFile::exists(File("other.LCD")));

    Dialogs.AnswerFiles({File("clock")});
    Dialogs.Answer(question, mrYes);
    Action("Save &As...")->trigger();
    EXPECT_NE(ReadFile(File("mine")), "mine");
    Type(0, "5");
    Action("&Save")->trigger(); // without another question
    EXPECT_FALSE(Action("&Save")->isEnabled());
    State.Chip = {0, "Corvo07", 20, 4, 0x20, 0}; // the user has changed the project's chip
    Type(0, "6");
    Action("&Save")->trigger();
    EXPECT_FALSE(Action("&Save")->isEnabled());
}

TEST_F(PanelEditorWindow, PicturesCanComeFromFilesAndClipboard) {
    QImage picture(40, 20, QImage::Format_RGB32);
    picture.fill(Qt::red);
    ASSERT_TRUE(picture.save(File("red.bmp")));
    ASSERT_TRUE(WriteFile(File("cut.bmp"), ReadFile(File("red.bmp"))->left(100)));
    Attributes()->findChildren<QRadioButton *>().last()->click();
    Dialogs.AnswerFiles({File("red.bmp")});
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {100, 100});
    EXPECT_EQ(Panel()->grab().toImage().pixelColor(120, 110), Qt::red);
    Dialogs.AnswerFiles({}); // the user cancels, so nothing is placed
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {200, 100});
    Dialogs.AnswerFiles({File("cut.bmp")});
    Dialogs.Answer("2454, 100", mrOk);
    QTest::mouseClick(Panel(), Qt::LeftButton, {}, {300, 100});

    picture = picture.convertToFormat(QImage::Format_ARGB32);
    picture.fill(Qt::green);
    picture.setPixelColor(0, 0, Qt::transparent);
    QGuiApplication::clipboard()->setImage(picture);
    ASSERT_TRUE(Action("&Paste")->isEnabled());
    Action("&Paste")->trigger();
    EXPECT_EQ(Panel()->grab().toImage().pixelColor(20, 10), Qt::green);
    EXPECT_EQ(Panel()->grab().toImage().pixelColor(0, 0), Qt::white);

    Dialogs.Answer("could not be started", mrOk); // this folder does not contain the pattern editor
    Action("LCD Pattern Editor")->trigger();

    // Opens another pattern file, and then a file that is not a pattern file. The second file has no effect.
    auto *browse = Attributes()->findChild<QToolButton *>();
    ASSERT_TRUE(WriteFile(File("own.pat"), "PATTERN\nSIZE 2 2\n11\n11\n"));
    Dialogs.AnswerFiles({File("own.pat")});
    browse->click();
    Dialogs.AnswerFiles({File("red.bmp")});
    Dialogs.Answer("Pattern file header error", mrOk);
    browse->click();
    EXPECT_EQ(Attributes()->findChild<QComboBox *>()->count(), 1);
    EXPECT_EQ(Attributes()->windowTitle(), "LCD Attributes -- " + File("own.pat"));
    EXPECT_TRUE(ReadFile(File("_LCDED_.INI"))->contains("PATFILE=" + File("own.pat").toUtf8()));

    Dialogs.AnswerFiles({File("art")});
    Action("Save &As...")->trigger();
    EXPECT_EQ(ReadFile(File("art.LCD")).value_or(QByteArray()).count('\n'), 4);
    ASSERT_TRUE(Window->OpenFile(File("art.LCD")));
    EXPECT_EQ(Panel()->grab().toImage().pixelColor(20, 10), Qt::green);
}

TEST_F(PanelEditorWindow, DrawingKeepsUpWithTheMouse) {
    QByteArray lines = "Corvo01V0.10\r\n";
    for (int i = 0; i < 2048; ++i)
        lines += QByteArray::number(i % 20) + " 0 " + QByteArray::number(i % 64 * 12) + " " +
                 QByteArray::number(i / 64 * 14) + " 0 1\r\n";
    ASSERT_TRUE(WriteFile(File("many.lcd"), lines));
    TPictures pictures;
    pictures.Add(TPicture::FromPattern, PatternBitmap({{12, 12}, QByteArray(144, '1')}));
    ASSERT_TRUE(WriteFile(File("many.lbf"), pictures.ToBytes()));
    ASSERT_TRUE(Window->OpenFile(File("many.lcd")));
    QTest::mousePress(Panel(), Qt::LeftButton, {}, {3, 3});
    QElapsedTimer time;
    time.start();
    constexpr int moves = 50;
    for (int i = 0; i < moves; ++i) {
        QTest::mouseMove(Panel(), {5 + i, 5 + i});
        Panel()->repaint();
    }
    std::cout << "a move takes " << time.elapsed() / double(moves) << " ms\n";
    EXPECT_LT(time.elapsed() / moves, 100); // high enough for sanitizers and a busy machine
    QTest::mouseRelease(Panel(), Qt::LeftButton);
    Dialogs.Answer("has not been saved.", mrNo);
    Window->close();
}
