#include "segmira/PanelEditor.h"

#include "tests/Printers.h"

namespace {

// An editor whose first pattern is a ring: 12 x 12 dots with a hole in the middle.
class PanelEditor : public testing::Test {
protected:
    PanelEditor() {
        QByteArray ring(144, '1');
        for (int y = 3; y < 9; ++y)
            for (int x = 3; x < 9; ++x)
                ring[y * 12 + x] = '0';
        Editor.Patterns = {{{12, 12}, ring}, {}};
        Editor.Area = {400, 300};
    }
    void Place(int x, int y) {
        QPoint position(x, y);
        ASSERT_EQ(Editor.FindRoom(position), TPanelEditor::Free);
        const int picture =
            Editor.Panel.Pictures.Add(TPicture::FromPattern, PatternBitmap(Editor.Patterns[0]));
        Editor.Add(position, picture);
    }
    void Drag(QPoint from, QPoint to) {
        Editor.PressBlock(from);
        Editor.DragBlock((from + to) / 2);
        Editor.DragBlock(to);
        Editor.ReleaseBlock();
    }
    QString Positions() const {
        QStringList positions;
        for (const PanelComponent &component : Editor.Panel.Components)
            positions
                << QString("%1,%2%3").arg(component.X).arg(component.Y).arg(component.InBlock ? "*" : "");
        return positions.join(" ");
    }

    TPanelEditor Editor;
};

} // namespace

TEST_F(PanelEditor, NewComponentsSnapToTheGridAndDoNotOverlap) {
    Place(30, 17);
    EXPECT_EQ(Positions(), "24,12");
    Editor.Grid = {1, 1};
    const struct {
        QPoint Point;
        TPanelEditor::TRoom Room;
    } cases[] = {{{35, 12}, TPanelEditor::Free},     {{34, 12}, TPanelEditor::Overlap},
                 {{13, 1}, TPanelEditor::Free},      {{14, 2}, TPanelEditor::Overlap},
                 {{400, 10}, TPanelEditor::Outside}, {{-1, 10}, TPanelEditor::Outside}};
    for (auto [point, room] : cases)
        EXPECT_EQ(Editor.FindRoom(point), room) << point.x() << "," << point.y();
    Editor.Panel.Components.resize(2048);
    QPoint far(300, 200);
    EXPECT_EQ(Editor.FindRoom(far), TPanelEditor::Full);
}

TEST_F(PanelEditor, KeysAndMouseMoveTheSelectedComponent) {
    Editor.Seg = 3;
    Place(0, 0);
    Editor.Seg = 4;
    Place(24, 0);
    EXPECT_FALSE(Editor.Pick({3, 5})); // the hole in the pattern
    const int16_t picture = std::exchange(Editor.Panel.Components[0].Bitmap, 0);
    EXPECT_FALSE(Editor.Pick({3, 5})); // the same without a picture
    Editor.Panel.Components[0].Bitmap = picture;
    ASSERT_TRUE(Editor.Pick({1, 1}));
    EXPECT_EQ(Editor.Seg, 3);
    EXPECT_FALSE(Editor.StepSelected({0, -12}));
    EXPECT_TRUE(Editor.StepSelected({1, 0}));
    Editor.MoveSelected({-50, 7}); // the mouse may move components outside of the area
    EXPECT_EQ(Positions(), "-49,7 24,0");
    Editor.SetLines(9, 1);
    EXPECT_EQ(Editor.Panel.Components[0].Seg, 9);
    Editor.DeleteSelected();
    EXPECT_EQ(Editor.Seg, 4);
    Editor.DeleteSelected();
    EXPECT_TRUE(Editor.Panel.Pictures.IsEmpty());
    Editor.DeleteSelected();
    EXPECT_EQ(Positions(), "");
}

TEST_F(PanelEditor, BlocksStayInAreaAndMovesCanBeUndone) {
    for (int x : {0, 24, 48})
        Place(x, 24);
    Drag({20, 60}, {70, 30});
    EXPECT_EQ(Positions(), "0,24 24,24* 48,24*");
    Drag({30, 30}, {40, 35});
    EXPECT_EQ(Positions(), "0,24 34,29* 58,29*");
    Drag({40, 30}, {1000, -1000});
    EXPECT_EQ(Positions(), "0,24 364,0* 388,0*");
    Drag({370, 5}, {370, 5}); // a click without a move must not add to the history
    Editor.Undo();
    Editor.Undo();
    EXPECT_FALSE(Editor.CanUndo());
    EXPECT_EQ(Positions(), "0,24 24,24* 48,24*");
    Editor.Redo();
    EXPECT_EQ(Positions(), "0,24 34,29* 58,29*");
    Editor.StepBlock({0, -12}, false);
    Editor.StepBlock({0, -12}, true);
    Editor.StepBlock({0, -12}, true); // stops at the edge
    EXPECT_EQ(Positions(), "0,24 34,0* 58,0*");
    Editor.Undo();
    EXPECT_EQ(Positions(), "0,24 34,29* 58,29*");
    Editor.EndBlock();
    EXPECT_FALSE(Editor.HasBlock());

    Drag({0, 0}, {399, 299});
    for (int i = 0; i < 8; ++i)
        Drag({5, 30}, {5, 31 - i % 2 * 2});
    int steps = 0;
    for (; Editor.CanUndo(); ++steps)
        Editor.Undo();
    EXPECT_EQ(steps, 6);
}

// Undo() restores a copy of the whole panel, but it must only revert the last change.
TEST_F(PanelEditor, UndoRevertsOneChangeAtATime) {
    const auto lines = [this] {
        QString text;
        for (const PanelComponent &component : Editor.Panel.Components)
            text += QString::number(component.Seg) + " ";
        return text;
    };
    Place(0, 0);
    Place(24, 0);
    Drag({100, 100}, {0, 0});
    Drag({5, 5}, {5, 17});
    Editor.EndBlock();
    for (QPoint point : {QPoint(1, 13), QPoint(25, 13)}) {
        ASSERT_TRUE(Editor.Pick(point));
        for (int typed : {1, 12})
            Editor.SetLines(typed, 0);
    }
    Place(48, 12);
    for (int dx : {5, 7})
        Editor.MoveSelected({dx, 0});
    for (const auto &[positions, segments] : {std::pair("0,12 24,12 60,12", "12 12 12 "),
                                              {"0,12 24,12 48,12", "12 12 12 "},
                                              {"0,12 24,12", "12 12 "},
                                              {"0,12 24,12", "12 0 "},
                                              {"0,12 24,12", "0 0 "},
                                              {"0,0* 24,0*", "0 0 "}}) {
        EXPECT_EQ(Positions(), positions);
        EXPECT_EQ(lines(), segments);
        Editor.Undo();
    }
    Editor.SetLines(Editor.Seg, Editor.Com);
    EXPECT_TRUE(Editor.CanRedo()) << "setting the same lines again must not clear the redo history";
    Editor.SetLines(7, 0);
    EXPECT_FALSE(Editor.CanRedo()) << "after a new change, Redo would revert it";
}

TEST_F(PanelEditor, BlocksCanBePastedIntoOtherPanels) {
    Place(36, 24);
    Place(48, 24);
    Place(96, 96);
    Editor.Panel.Selected = 2;
    Drag({30, 20}, {70, 40});
    Editor.CutBlock();
    EXPECT_EQ(Positions(), "96,96");
    EXPECT_EQ(Editor.Panel.Selected, 0);
    Editor.Undo();
    EXPECT_EQ(Positions(), "36,24* 48,24* 96,96");
    EXPECT_EQ(Editor.Panel.Selected, 2);
    Editor.Redo();

    EXPECT_EQ(Editor.PasteBlock(), TPanelEditor::Pasted);
    EXPECT_EQ(Positions(), "96,96 0,0* 12,0*");
    EXPECT_EQ(Editor.PasteBlock(), TPanelEditor::Duplicate);

    // The pictures are copied to the other panel, too.
    TPanel other;
    other.Pictures.Add(TPicture::FromFile, PatternBitmap({{1, 1}, "1"}));
    Editor.Replace(other);
    EXPECT_FALSE(Editor.CanUndo() || Editor.CanRedo());
    EXPECT_EQ(Editor.PasteBlock(), TPanelEditor::Pasted);
    EXPECT_EQ(Editor.SizeOf(Editor.Panel.Components[0]), QSize(12, 12));
    EXPECT_EQ(Editor.Panel.Components[0].Bitmap, 2);
    Editor.Panel.Components.assign(2047, {0, 0, 5, 5, 0, 0});
    EXPECT_EQ(Editor.PasteBlock(), TPanelEditor::TooMany);
}
