#include "ide/debugger/ui/FPlaneGrid.h"
#include "platform/controls/StringGrid.h"
#include "tests/Printers.h"

#include <QHeaderView>
#include <QTest>

namespace {

class FPlaneGrid : public testing::Test {
protected:
    FPlaneGrid() {
        for (int i = 0; i < 256; ++i)
            m_Image[i] = uint8_t(i);
        m_Control.resize(300, 200);
        m_Control.show();
        m_Grid.AttachGrid(&m_Control);
        m_Grid.SetReadOnly(false);
    }
    int CurrentByte() const {
        return m_Control.currentRow() * m_Control.columnCount() + m_Control.currentColumn();
    }
    void Click(int row, int column) {
        QTest::mouseClick(m_Control.viewport(), Qt::LeftButton, {},
                          m_Control.visualItemRect(m_Control.item(row, column)).center());
    }
    QString Address(int row) const { return m_Control.verticalHeaderItem(row)->text(); }
    bool IsRed(int row, int column) const {
        return m_Control.item(row, column)->foreground().color() == QColor(Qt::red);
    }

    std::array<uint8_t, 256> m_Image;
    TStringGrid m_Control;
    TFPlaneGrid m_Grid;
};

} // namespace

TEST_F(FPlaneGrid, ShowsMissingAndChangedBytes) {
    m_Grid.MarkInvalidRange(0, 0x1F);
    m_Grid.MarkInvalidRange(0x80, 0xFF);
    m_Grid.UpdateData(m_Image.data(), 128, false);
    EXPECT_EQ(m_Control.Cell(3, 7), "--");
    EXPECT_EQ(m_Control.Cell(4, 0), "20");
    EXPECT_EQ(m_Control.Cell(16, 0), "--");
    EXPECT_EQ(Address(5), "28");
    EXPECT_EQ(m_Control.rowAt(1), 4); // the grid has scrolled to the first byte that exists

    m_Image[0x2A] = 0;
    m_Grid.UpdateData(m_Image.data(), 128, true);
    EXPECT_TRUE(IsRed(5, 2));
    EXPECT_FALSE(IsRed(5, 3));
    m_Grid.UpdateData(m_Image.data(), 128, true);
    EXPECT_FALSE(IsRed(5, 2));
}

TEST_F(FPlaneGrid, ColumnsFitWidthAndArrowKeysWrap) {
    const struct { int Width, Columns, Rows; } cases[] = {{500, 16, 16}, {100, 8, 32}, {540 + 40, 24, 11}};
    m_Grid.UpdateData(m_Image.data(), 256, false);
    m_Control.setCurrentCell(5, 2);
    for (const auto &[width, columns, rows] : cases) {
        m_Control.resize(width, 200);
        EXPECT_EQ(m_Control.columnCount(), columns);
        EXPECT_EQ(m_Control.rowCount(), rows);
        EXPECT_EQ(CurrentByte(), 0x2A) << "a typed value would change another byte";
    }
    m_Grid.AttachGrid(&m_Control); // the IDE does this after the project has been reloaded
    EXPECT_EQ(CurrentByte(), 0x2A);
    EXPECT_EQ(m_Control.Cell(10, 15), "FF");
    EXPECT_EQ(m_Control.Cell(10, 16), "--");
    m_Control.setFont(QFont(m_Control.font().family(), 14));
    m_Control.resize(500, 200);
    EXPECT_EQ(m_Control.columnCount(), 8) << "there is not enough space for 16 columns";
    m_Control.setFont({});
    m_Control.resize(580, 200);

    const struct {
        int From, Key, To;
    } keys[] = {{0, Qt::Key_Left, 255}, {23, Qt::Key_Right, 24}, {24, Qt::Key_Left, 23},
                {2, Qt::Key_Up, 242},   {242, Qt::Key_Down, 2},  {30, Qt::Key_Right, 31}};
    for (const auto &[from, key, to] : keys) {
        m_Control.setCurrentCell(from / 24, from % 24);
        QTest::keyClick(&m_Control, Qt::Key(key));
        EXPECT_EQ(CurrentByte(), to) << from;
    }
}

TEST_F(FPlaneGrid, TypingStartsEditAfterClick) {
    m_Grid.UpdateData(m_Image.data(), 256, false);
    Click(5, 2);
    Click(5, 2);
    QTest::keyClick(&m_Control, Qt::Key_7);
    EXPECT_EQ(m_Control.Cell(5, 2), "7");
}

TEST_F(FPlaneGrid, ClickShowsAddressTemporarily) {
    m_Grid.UpdateData(m_Image.data(), 256, false);
    Click(5, 2);
    EXPECT_EQ(Address(5), "2A");
    Click(4, 1);
    EXPECT_EQ(Address(5), "28");
    EXPECT_EQ(Address(4), "21");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Address(4) == "20"; }, 2500));
}
