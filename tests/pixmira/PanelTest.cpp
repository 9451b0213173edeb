#include "pixmira/LcdPanel.h"
#include "pixmira/Thumbnails.h"
#include "tests/Printers.h"

#include <QStringList>

namespace {

const Patmap Dot{.Bits = QByteArray(20, 1), .Width = 5, .Height = 4};

class LcdPanel : public testing::Test {
protected:
    // Returns the position of each item as "x,y", followed by a star if the item is selected.
    QString Items() const {
        QStringList text;
        for (const _LCD &item : Panel.Store().Items())
            text << QString("%1,%2%3").arg(item.X).arg(item.Y).arg(item.Select ? "*" : "");
        return text.join(' ');
    }
    void Drag(QPoint from, QPoint to, const Patmap *pattern = nullptr) {
        Panel.Press(from, pattern);
        Panel.Drag((from + to) / 2);
        Panel.Drag(to);
        Panel.Release();
    }
    void Place(std::initializer_list<QPoint> positions) {
        for (QPoint position : positions)
            Panel.PlacePattern(position, Dot);
        Panel.m_bModified = false;
    }
    TLcdPanel Panel;
};

TEST_F(LcdPanel, EditModePlacesAndMovesItems) {
    Panel.Press({10, 10}, nullptr);
    EXPECT_EQ(Items(), "");
    Drag({10, 10}, {30, 30}, &Dot);
    EXPECT_EQ(Items(), "10,10") << "the item is not where the mouse button was pressed";
    Panel.m_bModified = false;
    Drag({15, 14}, {15, 14}, &Dot); // directly next to the item: still hits it, so no pattern is placed
    EXPECT_EQ(Items(), "10,10");
    EXPECT_FALSE(Panel.m_bModified);
    Drag({12, 11}, {22, 31}, &Dot);
    EXPECT_EQ(Items(), "20,30");
    EXPECT_TRUE(Panel.m_bModified);
    Drag({26, 30}, {26, 30}, &Dot); // one pixel further away: places a pattern
    EXPECT_EQ(Items(), "20,30 26,30");
    Panel.Delete();
    EXPECT_EQ(Panel.Store().GetCount(), 2) << "deleted an item although none was current";
    Panel.Press({21, 31}, nullptr);
    Panel.Delete();
    EXPECT_EQ(Items(), "26,30");
}

TEST_F(LcdPanel, SelectModeMovesItemsInRubberBand) {
    Place({{10, 10}, {20, 10}, {50, 50}});
    Panel.SetSelectMode(true);
    Drag({30, 20}, {5, 5}, &Dot);
    EXPECT_EQ(Items(), "10,10* 20,10* 50,50");
    EXPECT_TRUE(Panel.CanCopy());
    Panel.Copy();
    Drag({17, 12}, {27, 17}, &Dot); // between the two selected items
    EXPECT_EQ(Items(), "20,15* 30,15* 50,50");
    EXPECT_TRUE(Panel.CanCopy()) << "the items cannot be cut after they were copied and moved";
    Drag({51, 51}, {52, 51});
    EXPECT_EQ(Items(), "20,15 30,15 51,50*");
    Drag({90, 90}, {95, 95});
    EXPECT_EQ(Items(), "20,15 30,15 51,50");
    EXPECT_FALSE(Panel.CanCopy());
}

TEST_F(LcdPanel, PastedItemsKeepTheirDistances) {
    Place({{100, 100}, {120, 110}, {0, 0}});
    Panel.SetComSeg(2, 3, 17);
    Panel.SetSelectMode(true);
    EXPECT_TRUE(Panel.Copy().isEmpty());
    Drag({90, 90}, {130, 120});
    const QByteArray copied = Panel.Copy();
    EXPECT_EQ(copied.size(), 4 + 2 * 4124);
    EXPECT_TRUE(Panel.Paste(copied));
    EXPECT_TRUE(Panel.Paste(copied));
    EXPECT_EQ(Items(), "100,100 120,110 0,0 12,12 32,22 24,24* 44,34*");
    EXPECT_EQ(Panel.Store().GetLcdData(7).Seg, 17);
    TLcdPanel other;
    EXPECT_TRUE(other.Paste(Panel.Cut()));
    EXPECT_EQ(Items(), "100,100 120,110 0,0 12,12 32,22");
    EXPECT_EQ(other.Store().GetCount(), 2);
    EXPECT_FALSE(other.Paste({}));
}

TEST_F(LcdPanel, ItemsBelowSelectionAreNotMovedOrCut) {
    Place({{14, 12}, {22, 12}, {40, 40}});
    Panel.SetSelectMode(true);
    Drag({30, 30}, {50, 50});
    const QByteArray copied = Panel.Copy();
    Panel.Paste(copied); // covers a part of the first item
    Drag({15, 13}, {23, 13});
    EXPECT_EQ(Items(), "14,12 22,12 40,40 20,12*");
    Panel.Pick({23, 13}); // as a right click does before it opens the menu
    Panel.Cut();
    EXPECT_EQ(Items(), "14,12 22,12 40,40");
}

TEST_F(LcdPanel, AddingItemsClearsOldSelection) {
    Place({{100, 100}});
    Panel.SelectItem(1);
    const QByteArray copied = Panel.Copy();
    Panel.PlacePattern({10, 10}, Dot);
    Panel.Delete();
    Panel.SelectItem(1);
    Panel.PlaceDotMatrix({20, 10}, Dot, {});
    Panel.Delete();
    Panel.SelectItem(1);
    Panel.Paste(copied);
    Panel.Delete();
    EXPECT_EQ(Items(), "100,100 10,10 20,10 12,12*");
}

TEST_F(LcdPanel, AlignMovesItemsToCommonSide) {
    const Patmap wide{.Bits = QByteArray(20, 1), .Width = 20, .Height = 1};
    const auto aligned = [&](THorizontalAlign horizontal, TVerticalAlign vertical) {
        Panel.Clear();
        Panel.PlacePattern({10, 10}, wide);
        Panel.PlacePattern({40, 30}, Dot);
        Panel.SetSelectMode(true);
        Drag({0, 0}, {90, 90});
        Panel.Align(horizontal, vertical);
        return Items();
    };
    EXPECT_EQ(aligned(LeftSides, NoVertical), "10,10* 10,30*");
    EXPECT_EQ(aligned(RightSides, NoVertical), "25,10* 40,30*");
    EXPECT_EQ(aligned(NoHorizontal, Tops), "10,10* 40,10*");
    EXPECT_EQ(aligned(NoHorizontal, Bottoms), "10,33* 40,30*");
}

TEST_F(LcdPanel, DotMatrixNumbersItsLines) {
    Panel.PlaceDotMatrix(
        {10, 20}, Dot,
        {.Seg = {0, 2, TDotMatrix::LeftToRightDown}, .Com = {1, 2, TDotMatrix::TopToBottomUp}});
    QStringList lines;
    for (const _LCD &item : Panel.Store().Items())
        lines << QString("%1.%2").arg(item.Com).arg(item.Seg);
    EXPECT_EQ(lines.join(' '), "1.2 1.1 1.0 2.2 2.1 2.0");
    EXPECT_EQ(Items(), "10,20 16,20 22,20 10,25 16,25 22,25");
}

TEST(Thumbnails, LayoutFitsAvailableSpace) {
    const QSize three(6 + 3 * 22, 6 + 3 * 22);
    EXPECT_EQ(TThumbnails::ForRoom(three, 9).Columns, 3);
    const TThumbnails ten = TThumbnails::ForRoom(three, 10);
    EXPECT_EQ((std::vector{ten.Columns, ten.Rows, ten.Height}), (std::vector{2, 6, 138}));
    EXPECT_EQ(ten.IndexAt(ten.CornerOf(5)), 5);
    EXPECT_EQ(ten.IndexAt({60, 10}), -1);
    EXPECT_EQ(TThumbnails::Fit(8, 8), QRect(4, 4, 8, 8));
    EXPECT_EQ(TThumbnails::Fit(32, 8), QRect(0, 6, 16, 4));
    EXPECT_EQ(TThumbnails::Fit(1, 200), QRect(7, 0, 1, 16));
}

} // namespace
