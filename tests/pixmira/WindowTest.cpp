#include "pixmira/DotMatrix.h"
#include "pixmira/LcdImage.h"
#include "pixmira/LcdItemList.h"
#include "pixmira/PatternPanel.h"
#include "pixmira/SegmiraForm.h"
#include "platform/controls/RadioGroup.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"
#include "tests/pixmira/PanelFolder.h"

#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QTableView>
#include <QTest>
#include <QWheelEvent>
#include <QWindow>

namespace {

// Pixmira's window in a program folder of its own. The test acts as the IDE, and answers the dialogs.
class PixmiraWindow : public PanelFolder {
protected:
    PixmiraWindow() {
        for (const char *name : {"LcdConfig.xml", "Segments.pat"})
            Write(name, ReadFile(SOURCE_FOLDER "/sample/chips/" + QString(name)).value());
        Fill(ChipInfo, "Corvo01;20;4;32;"); // the IDE has a project open
        Window = std::make_unique<TSegmiraForm>(Folder.path() + "/");
        Window->LoadLcdConfigure();
        Window->show();
    }
    ~PixmiraWindow() override {
        EXPECT_TRUE(Dialogs.Finished()) << Dialogs.Unforeseen.join('|').toStdString();
    }

    enum TMessage { StartDebug = 1, EndDebug, MemoryChanged, OpenPanel, ChipChanged };
    void SendFromIde(TMessage number, std::uint64_t value = 0) {
        Window->Receive(ProgramMessage::User + int(number), value);
        QTest::qWait(20);
        QApplication::processEvents(); // on a busy machine, some events may still wait
    }
    static void Fill(TSharedStruct<_ShareData> &block, const QByteArray &content) {
        block.Write(content.constData(), content.size());
    }
    void OpenFromIde(const QString &file) {
        Fill(ChipInfo, "Corvo01;20;4;32;");
        SendFromIde(ChipChanged);
        Fill(FileName, File(file).toUtf8() + '\0');
        SendFromIde(OpenPanel);
    }
    int Count() const { return Window->Panel().Store().GetCount(); }
    bool IsDark(int x, int y) const {
        return Window->LCDImage->grab().toImage().pixelColor(x, y) == Qt::black;
    }
    // Answers the window "Dot Matrix". The next click on the panel places the matrix.
    void CreateDotMatrix() {
        QListWidget *files = Window->PatternPanel->Pat_FileList;
        emit files->itemActivated(files->item(0));
        Dialogs.OnForm("TFrm_DotMatrix", [](QObject &) { return mrOk; });
        Window->DotMatrix_Menu->trigger();
    }
    void Click(int x, int y) { QTest::mouseClick(Window->LCDImage, Qt::LeftButton, {}, {x, y}); }

    TSharedStruct<_ShareData> FileName{"shareLCDFileName"}, ChipInfo{"shareChipInfo"},
        RPlane{"shareRPlaneRameData"}, FPlane{"shareFPlaneRameData"};
    TProgramWindowServer Ide{"TApplication", "ZentraIDE", [this](unsigned message, auto value, auto &) {
                                 if (message == ProgramMessage::KeyDown) Keys << int(value);
                             }};
    QList<int> Keys;
    TScriptedDialogs Dialogs;
    std::unique_ptr<TSegmiraForm> Window;
};

TEST_F(PixmiraWindow, DebugDisplayShowsLitSegments) {
    OpenFromIde("clock.lcd");
    ASSERT_EQ(Count(), 30);
    SavePicture(*Window, "Pixmira");
    QByteArray rPlane(256, 0), fPlane(256, 0);
    rPlane[0x20] = 0x01; // lights the top bar of the first digit
    const auto run = [&](char lcdControl) {
        fPlane[0x16] = lcdControl;
        Fill(RPlane, rPlane);
        Fill(FPlane, fPlane);
        SendFromIde(MemoryChanged, 256);
        return QString("%1%2").arg(IsDark(75, 63)).arg(IsDark(75, 125)); // top and bottom bar
    };
    EXPECT_EQ(run(char(0x83)), "11") << "the debug display is on before the run starts";
    SendFromIde(StartDebug);
    EXPECT_FALSE(Window->StrGrid_LCDList->isEnabled());
    EXPECT_EQ(run(0x03), "11") << "the panel must stay visible until the program switches the LCD on";
    EXPECT_EQ(run(char(0x83)), "10");
    rPlane[0x20] = 0x08;
    EXPECT_EQ(run(char(0x83)), "01");
    EXPECT_EQ(run(0x03), "00");
    Click(75, 63);
    EXPECT_EQ(run(char(0x83)), "01");
    SendFromIde(EndDebug);
    EXPECT_EQ(run(char(0x83)), "01") << "the lit segments must stay visible after the run";
    Click(300, 20);
    EXPECT_TRUE(IsDark(75, 63));
    EXPECT_EQ(Count(), 30);
    EXPECT_TRUE(Window->StrGrid_LCDList->isEnabled());

    QTest::keyClick(Window->focusWidget(), Qt::Key_F10, Qt::ShiftModifier); // must not be sent to the IDE
    QTest::keyClick(Window->focusWidget(), Qt::Key_F5);
    QTest::keyClick(Window->focusWidget(), Qt::Key_F6, Qt::GroupSwitchModifier); // AltGr is locked
    EXPECT_TRUE(QTest::qWaitFor([&] { return Keys == QList{116, 117}; }));
}

TEST_F(PixmiraWindow, DotMatrixIsPlacedAtFirstClickAfterRun) {
    OpenFromIde("clock.lcd");
    CreateDotMatrix();
    SendFromIde(StartDebug);
    Fill(FPlane, QByteArray(256, char(0x83))); // the LCD is on
    Fill(RPlane, QByteArray(256, 0));
    SendFromIde(MemoryChanged, 256);
    SendFromIde(EndDebug);
    ASSERT_TRUE(Window->LCDImage->IsLit) << "the panel does not show the last run";
    Click(200, 20);
    ASSERT_EQ(Count(), 31);
    EXPECT_EQ(Window->Panel().Store().GetLcdData(31).X, 200);
    Dialogs.Answer("Do you want to save", mrNo);
    Window->close();
}

TEST_F(PixmiraWindow, SelectModeCancelsDotMatrix) {
    OpenFromIde("clock.lcd");
    CreateDotMatrix();
    Window->SpBut_Select->trigger();
    Click(75, 63);
    EXPECT_EQ(Count(), 30);
}

TEST_F(PixmiraWindow, NewPanelCanBeDrawnDuringDebugging) {
    SendFromIde(StartDebug);
    EXPECT_TRUE(Window->LCDImage->isEnabled());
    OpenFromIde("clock.lcd");
    SendFromIde(StartDebug);
    EXPECT_FALSE(Window->LCDImage->isEnabled());
    Window->New1->trigger();
    EXPECT_TRUE(Window->LCDImage->isEnabled());
}

TEST_F(PixmiraWindow, UnsavedChangesAreNotLost) {
    const std::function<void()> commands[] = {[&] { Window->New1->trigger(); },
                                              [&] { Window->Open1->trigger(); },
                                              [&] { OpenFromIde("clock.lcd"); }, [&] { Window->close(); }};
    OpenFromIde("clock.lcd");
    Click(75, 63);
    Window->Pop_Delete->trigger();
    QFile::remove(File("clock_LCD.xml"));
    QDir().mkdir(File("clock_LCD.xml")); // so that saving fails
    for (const auto &replace : commands)
        for (int answer : {mrCancel, mrYes}) {
            Dialogs.Answer("Do you want to save", answer);
            if (answer == mrYes) {
                Dialogs.Answer("Another program has changed this file", mrYes);
                Dialogs.Answer("Can not open file!", mrOk);
            }
            replace();
            EXPECT_EQ(Count(), 29);
            EXPECT_TRUE(Window->Panel().m_bModified && Window->isVisible());
        }
    Dialogs.Answer("Do you want to save", mrNo);
    Window->close();
    EXPECT_FALSE(Window->isVisible());
}

TEST_F(PixmiraWindow, CloseBoxIsIgnoredDuringSaveQuestion) {
    OpenFromIde("clock.lcd");
    Click(75, 63);
    Window->Pop_Delete->trigger();
    struct TImpatientUser : TDialogs {
        explicit TImpatientUser(QWindow &window) : Window(window) {}
        int ShowMessageBox(const TMessageBox &) override {
            QCloseEvent event;
            QCoreApplication::sendEvent(&Window, &event);
            EXPECT_FALSE(event.isAccepted());
            return mrCancel;
        }
        QWindow &Window;
    } user(*Window->windowHandle());
    TDialogs *script = TDialogs::Install(&user);
    EXPECT_FALSE(Window->close());
    TDialogs::Install(script);
    EXPECT_TRUE(Window->isVisible());
    Dialogs.Answer("Do you want to save", mrNo);
    EXPECT_TRUE(Window->close());
}

TEST_F(PixmiraWindow, FailedLoadKeepsPanelAndFileName) {
    OpenFromIde("clock.lcd");
    Dialogs.Answer("does not exist", mrOk);
    OpenFromIde("missing.LCD");
    Write("other.lcd", "Corvo07\r\n1, 1, 1, 1, 0\r\n");
    Dialogs.Answer("Chip type does not match", mrOk);
    OpenFromIde("other.lcd");
    EXPECT_EQ(Count(), 30);
    Window->Save1->trigger();
    EXPECT_EQ(Content("clock.lcd"), Sample("clock.lcd"));
    EXPECT_EQ(Content("other.lcd"), "Corvo07\r\n1, 1, 1, 1, 0\r\n");

    Dialogs.AnswerFiles({File("other")});
    Dialogs.Answer("Over Write Exist File?", mrCancel);
    Window->SaveAs1->trigger();
    EXPECT_TRUE(Content("other.lcd").startsWith("Corvo07"));
    Dialogs.AnswerFiles({File("new")});
    Window->SaveAs1->trigger();
    EXPECT_EQ(Content("new.lcd"), Sample("clock.lcd"));
    EXPECT_EQ(Content("new_LCD.xml"), Sample("clock_LCD.xml"));
}

TEST_F(PixmiraWindow, OpensPanelsOfOtherChipsUntilTheIdeSendsItsChip) {
    Write("other.lcd", "Corvo07\r\n");
    Write("other_LCD.xml", "<Velmor/>");
    Dialogs.AnswerFiles({File("other.lcd")});
    Window->Open1->trigger();
    EXPECT_EQ(Window->Panel().Store().GetChipName(), "Corvo07");
    Window->New1->trigger();
    Dialogs.AnswerFiles({File("new.lcd")});
    Window->Save1->trigger();
    EXPECT_EQ(Content("new.lcd"), "Corvo01\r\n") << "a new panel must be for the IDE's chip";
}

TEST_F(PixmiraWindow, PanelsWithSimilarNamesKeepOwnPictures) {
    OpenFromIde("clock.lcd");
    for (const auto &[name, x] : {std::pair("clock v1.1", 75), {"clock v1.2", 304}}) {
        Click(x, 63);
        Window->Pop_Delete->trigger();
        Dialogs.AnswerFiles({File(name)});
        Window->SaveAs1->trigger();
        EXPECT_FALSE(Window->Panel().m_bModified);
    }
    EXPECT_EQ(Content("clock v1.1_LCD.xml").count("<Item"), 29);
    EXPECT_EQ(Content("clock v1.2_LCD.xml").count("<Item"), 28);

    // A panel without the extension .lcd can be opened, but it is saved under a name with the extension.
    ASSERT_TRUE(QFile::rename(File("clock v1.1.lcd"), File("clock v1.1")));
    Dialogs.AnswerFiles({File("clock v1.1")});
    Dialogs.Answer("are missing or do not match", mrOk); // the picture file for this name does not exist
    Window->Open1->trigger();
    EXPECT_EQ(Count(), 29);
    Dialogs.AnswerFiles({File("CLOCK V1.1")});
    Window->Save1->trigger();
    EXPECT_EQ(Content("CLOCK V1.1.lcd"), Content("clock v1.1"));
}

TEST_F(PixmiraWindow, OpenCellDoesNotChangeNextPanel) {
    Write("next.lcd", Sample("clock.lcd").replace("\n0,", "\n3,"));
    Write("next_LCD.xml", Sample("clock_LCD.xml").replace("Com=\"0\"", "Com=\"3\""));
    OpenFromIde("clock.lcd");
    Click(75, 63); // opens a cell of the list
    Window->StrGrid_LCDList->findChild<QComboBox *>()->showPopup();
    OpenFromIde("next.lcd");
    EXPECT_EQ(Window->Panel().Store().GetLcdData(1).Com, 3);
    EXPECT_EQ(Window->focusWidget(), Window->StrGrid_LCDList);
    EXPECT_FALSE(Window->Panel().m_bModified);
}

TEST_F(PixmiraWindow, SaveAsksBeforeReplacingExternalChange) {
    OpenFromIde("clock.lcd");
    Click(75, 63);
    Window->Pop_Delete->trigger();
    const QByteArray newer = "Corvo01\r\n1, 1, 1, 1, 0\r\n";
    Write("clock.lcd", newer);
    Dialogs.Answer("Another program has changed this file", mrNo);
    Dialogs.AnswerFiles({}); // the user cancels the file dialog, too
    Window->Save1->trigger();
    EXPECT_EQ(Content("clock.lcd"), newer);
    EXPECT_TRUE(Window->Panel().m_bModified);
    for (int answer : {mrYes, mrNone}) { // mrNone: no question is expected after the file was replaced
        if (answer) Dialogs.Answer("Another program has changed this file", answer);
        Window->Save1->trigger();
        EXPECT_EQ(Content("clock.lcd").count('\n'), 30);
    }
}

TEST_F(PixmiraWindow, EarlyReturnKeyDoesNotConfirmReplacing) {
    OpenFromIde("clock.lcd");
    Write("clock.lcd", "newer");
    Write("other.lcd", "other");
    struct : TWindowDialogs {
        QStringList AskForFiles(const TFileQuestion &) override { return Chosen; }
        QStringList Chosen;
    } windows;
    TDialogs *script = TDialogs::Install(&windows);
    for (QAction *save : {Window->Save1, Window->SaveAs1}) {
        if (save == Window->SaveAs1) windows.Chosen << File("other.lcd");
        QTimer::singleShot(0, qApp, [] {
            QWidget &question = *QApplication::activeModalWidget();
            EXPECT_TRUE(QTest::qWaitFor([&] { return question.isActiveWindow(); }));
            QTest::keyClick(question.windowHandle(), Qt::Key_Return);
            question.close();
        });
        save->trigger();
    }
    TDialogs::Install(script);
    EXPECT_EQ(Content("clock.lcd"), "newer");
    EXPECT_EQ(Content("other.lcd"), "other");
}

TEST_F(PixmiraWindow, MessagesWaitWhileOtherInstanceCloses) {
    auto closing = std::make_unique<TProgramWindowServer>("TSegmiraForm", "LCD Editor, closing",
                                                          [](unsigned, auto, auto &) {});
    OpenFromIde("clock.lcd");
    QTest::qWait(150);
    EXPECT_EQ(Count(), 0);
    closing.reset();
    EXPECT_TRUE(QTest::qWaitFor([this] { return Count() == 30; }));
}

TEST_F(PixmiraWindow, DialogsOfHiddenWindowStayOnTop) {
    Window->hide();
    QDialog dialog;
    dialog.show();
    EXPECT_TRUE(dialog.windowHandle()->flags() & Qt::WindowStaysOnTopHint);
}

TEST_F(PixmiraWindow, WheelAndDeleteOnlyAffectCurrentItem) {
    OpenFromIde("clock.lcd");
    Click(304, 64); // selects the last item, and opens the combo box of its COM line
    QWidget *line = Window->focusWidget();
    QWheelEvent wheel({5, 5}, line->mapToGlobal(QPointF(5, 5)), {}, {0, 120}, {}, {}, {}, false);
    QApplication::sendEvent(line, &wheel);
    EXPECT_EQ(Window->Panel().Store().GetLcdData(30).Com, 3);
    Window->Pop_Delete->trigger();
    Window->Pop_Delete->trigger();
    EXPECT_EQ(Count(), 29);
    Dialogs.Answer("Do you want to save", mrNo);
    Window->close();
}

TEST_F(PixmiraWindow, KeysChangeSelectedItem) {
    OpenFromIde("clock.lcd");
    const auto com = [&](int number) { return Window->Panel().Store().GetLcdData(number).Com; };
    QTableView &list = *Window->StrGrid_LCDList;
    Click(75, 63);
    const int first = list.currentIndex().row() + 1, line = com(first);
    for (Qt::Key key : {Qt::Key_Down, Qt::Key_Up}) // these keys select another row
        QTest::keyClick(Window->focusWidget(), key);
    EXPECT_EQ(com(first), line);
    for (Qt::Key typed : {Qt::Key_2, Qt::Key_3}) {
        Click(75, 63); // the second time, the item is already selected
        QTest::keyClick(Window->focusWidget(), typed);
        EXPECT_EQ(com(first), typed - Qt::Key_0);
    }

    // Select the next row, and delete its item.
    QTest::mouseClick(list.viewport(), Qt::LeftButton, {},
                      list.visualRect(list.model()->index(first, lcNo)).center());
    QTest::keyClick(Window->focusWidget(), Qt::Key_Delete);
    EXPECT_EQ(Count(), 29);
    EXPECT_EQ(list.model()->rowCount(), 29);
    EXPECT_EQ(com(first), 3);

    Click(75, 63);
    for (Qt::Key key : {Qt::Key_Home, Qt::Key_Delete, Qt::Key_Delete})
        QTest::keyClick(Window->focusWidget(), key);
    EXPECT_EQ(Count(), 29) << "deleted the item after the last digit of its COM line";
    Dialogs.Answer("Do you want to save", mrNo);
    Window->close();
}

TEST_F(PixmiraWindow, ClipboardKeysUseClickedItem) {
    OpenFromIde("clock.lcd");
    const auto clickAndPress = [&](std::initializer_list<Qt::Key> keys) {
        Click(75, 63); // moves the keyboard focus to the combo box of the item's COM line
        for (Qt::Key key : keys)
            QTest::keyClick(Window->focusWidget(), key, Qt::ControlModifier);
        return Count();
    };
    Window->SpBut_Select->trigger();
    EXPECT_EQ(clickAndPress({Qt::Key_C, Qt::Key_C, Qt::Key_V}), 31);
    Window->SpBut_Edit->trigger();
    EXPECT_EQ(clickAndPress({Qt::Key_X}), 30);
    EXPECT_EQ(clickAndPress({Qt::Key_V}), 31);
    QTest::keyClick(Window->focusWidget(), Qt::Key_C, Qt::ControlModifier); // disables the menu item Cut
    QApplication::clipboard()->clear();
    QTest::keyClick(Window->focusWidget(), Qt::Key_Delete, Qt::ShiftModifier); // cuts the pasted item
    EXPECT_EQ(Count(), 30);
    EXPECT_EQ(clickAndPress({Qt::Key_V}), 31);
    Dialogs.Answer("Do you want to save", mrNo);
    Window->close();
}

TEST_F(PixmiraWindow, LargePanelDoesNotScrollUnderMouse) {
    Write("tall.lcd", Sample("clock.lcd").replace(", 300, 60,", ", 300, 600,"));
    Write("tall_LCD.xml", Sample("clock_LCD.xml").replace("x=\"300\" y=\"60\"", "x=\"300\" y=\"600\""));
    OpenFromIde("tall.lcd");
    QScrollBar *bar = Window->findChild<QScrollArea *>()->verticalScrollBar();
    bar->setValue(bar->maximum());
    const int bottom = bar->value();
    const QPoint start = Window->LCDImage->mapTo(Window.get(), QPoint(304, 604));
    QTest::mousePress(Window->windowHandle(), Qt::LeftButton, {}, start);
    for (int moved = 10; moved <= 50; moved += 10) {
        QTest::mouseMove(Window->windowHandle(), start - QPoint(0, moved));
        QApplication::processEvents(); // lets the scroll area change its size
    }
    QTest::mouseRelease(Window->windowHandle(), Qt::LeftButton, {}, start - QPoint(0, 50));
    EXPECT_EQ(Window->Panel().Store().GetLcdData(30).Y, 550);
    QTest::mouseClick(Window->windowHandle(), Qt::LeftButton, {}, start - QPoint(100, 0)); // no item is there
    QApplication::processEvents();
    EXPECT_EQ(bar->value(), bottom);
    Dialogs.Answer("Do you want to save", mrNo);
    OpenFromIde("clock.lcd");
    EXPECT_EQ(bar->value(), 0) << "the next panel is not visible";
}

TEST_F(PixmiraWindow, ItemsCanBePlacedAndEdited) {
    for (const auto *list : Window->findChildren<QAbstractItemView *>()) {
        const bool isNamed = !list->accessibleName().isEmpty(); // screen readers need a name
        EXPECT_TRUE(isNamed || !list->isVisible() || list->focusPolicy() == Qt::NoFocus);
    }

    Click(10, 10);
    EXPECT_EQ(Count(), 0) << "an item was placed although no pattern file is open";
    QListWidget *files = Window->PatternPanel->Pat_FileList;
    emit files->itemActivated(files->item(0));
    Window->PatternPanel->BtnNextPat->click();
    EXPECT_EQ(Window->PatternPanel->CurrentNumber(), 2);
    Window->PatternPanel->BtnPreviousPat->click();
    Click(10, 10);
    Click(100, 100);
    ASSERT_EQ(Count(), 2);
    Click(110, 103); // selects the second item, so that its COM line can be typed
    const auto item = [&] { return Window->Panel().Store().GetLcdData(2); };
    QTest::keyClick(Window->focusWidget(), Qt::Key_3);
    EXPECT_EQ(item().Com, 3);
    EXPECT_EQ(Window->Tool_Com->text(), "3");
    SavePicture(*Window, "PixmiraEditing");

    // A click on a cell opens it for typing. Lines that the chip does not have are rejected.
    QTableView &list = *Window->StrGrid_LCDList;
    for (const auto &[typed, seg] : {std::pair("3", 3), {"1", 1}, {"12", 12}, {"25", 12}, {"205", 12}}) {
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {},
                          list.visualRect(list.model()->index(1, lcSeg)).center());
        QTest::keyClicks(Window->focusWidget(), typed);
        EXPECT_EQ(item().Seg, seg) << typed;
        QTest::keyClick(Window->focusWidget(), Qt::Key_Return);
        QApplication::processEvents(); // closes the cell
        EXPECT_EQ(item().Seg, seg) << typed;
    }
    EXPECT_EQ(Window->Panel().Store().GetLcdData(1).Seg, 0);

    list.setCurrentIndex(list.model()->index(1, lcX));
    auto *coordinate = qobject_cast<QLineEdit *>(Window->focusWidget());
    ASSERT_NE(coordinate, nullptr);
    coordinate->selectAll();
    QTest::keyClicks(coordinate, "457");
    EXPECT_EQ(item().X, 457);
    QTest::keyClick(coordinate, Qt::Key_Home);
    QTest::keyClick(coordinate, Qt::Key_Delete);
    EXPECT_EQ(item().X, 57);
    coordinate->selectAll();
    QTest::keyClicks(coordinate, "0");
    EXPECT_EQ(item().X, 0);
    EXPECT_EQ(Count(), 2);
    EXPECT_TRUE(Window->Panel().m_bModified);

    list.setCurrentIndex(list.model()->index(0, lcCom));
    QTest::keyClick(Window->focusWidget(), Qt::Key_Delete);
    ASSERT_EQ(Count(), 1);
    EXPECT_EQ(Window->Panel().Store().GetLcdData(1).Seg, 12);

    Dialogs.OnForm("TFrm_DotMatrix", [&](QObject &object) {
        auto &form = static_cast<TFrm_DotMatrix &>(object);
        EXPECT_EQ(form.Seg_MaxValue->count(), 20);
        form.Seg_MinValue->setCurrentIndex(2);
        Dialogs.Answer("SEG max value is less than min value!", mrOk);
        form.accept();
        form.Seg_MaxValue->setCurrentIndex(3);
        form.SegSelection->SetItemIndex(TDotMatrix::TopToBottomUp);
        EXPECT_EQ(form.ComSelection->ItemIndex(), TDotMatrix::LeftToRightDown);
        SavePicture(form, "PixmiraDotMatrix");
        return mrOk;
    });
    Window->DotMatrix_Menu->trigger();
    Click(200, 50);
    ASSERT_EQ(Count(), 3);
    EXPECT_EQ(Window->Panel().Store().GetLcdData(3).Seg, 3);

    // Opening another panel cancels a dot matrix that has not been placed yet.
    Dialogs.OnForm("TFrm_DotMatrix", [](QObject &form) {
        static_cast<TFrm_DotMatrix &>(form).Seg_MaxValue->setCurrentIndex(3);
        return mrOk;
    });
    Window->DotMatrix_Menu->trigger();
    Dialogs.Answer("Do you want to save", mrNo);
    OpenFromIde("clock.lcd");
    Click(20, 20);
    EXPECT_EQ(Count(), 31);

    // Opens a smaller panel, so that the item of an open cell disappears. At the end of the test, the window
    // is deleted while a cell is open. Neither of these may cause a crash.
    Dialogs.Answer("Do you want to save", mrNo);
    list.setCurrentIndex(list.model()->index(29, lcY));
    Write("clock.lcd", "Corvo01\r\n1, 1, 1, 1, 0\r\n");
    Dialogs.Answer("are missing or do not match", mrOk);
    OpenFromIde("clock.lcd");
    EXPECT_EQ(Count(), 1);
    list.setCurrentIndex(list.model()->index(0, lcY));
}

} // namespace
