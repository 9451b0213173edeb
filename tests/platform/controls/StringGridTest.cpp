#include "platform/controls/ValueListEditor.h"
#include "tests/Printers.h"

#include <QApplication>
#include <QClipboard>
#include <QHeaderView>
#include <QLineEdit>
#include <QTest>

TEST(StringGrid, FiltersAndReportsTypedText) {
    TStringGrid grid;
    grid.setRowCount(2);
    grid.setColumnCount(2);
    grid.SetCell(0, 1, "FF");
    grid.OnKeyPress = [](QChar key) {
        return QString("0123456789ABCDEF").contains(key.toUpper()) ? key.toUpper() : QChar();
    };
    QStringList typed;
    QObject::connect(&grid, &TStringGrid::EditStarted, &grid,
                     [&](int row, int column) { typed << "was " + grid.Cell(row, column); });
    QObject::connect(&grid, &TStringGrid::TextTyped, &grid, [&](int row, int column, const QString &text) {
        EXPECT_EQ(grid.Cell(row, column), text);
        typed << text;
    });
    int keys = 0;
    grid.OnKeyDown = [&](const QKeyEvent &) { return ++keys, false; };

    grid.show();
    grid.setCurrentCell(0, 1);
    QTest::keyClick(&grid, Qt::Key_A, Qt::NoModifier);
    auto *editor = grid.viewport()->findChild<QLineEdit *>();
    ASSERT_TRUE(editor);
    QTest::keyClicks(editor, "g5");
    EXPECT_EQ(typed, QStringList({"was FF", "A", "A5"}));
    QApplication::clipboard()->setText("xy");
    editor->paste();
    QTest::keyClick(editor, Qt::Key_Return);
    EXPECT_EQ(grid.Cell(0, 1), "A5");
    EXPECT_EQ(keys, 1);

    grid.CanEdit = [] { return false; };
    grid.setCurrentCell(1, 1);
    QTest::keyClick(&grid, Qt::Key_A, Qt::NoModifier);
    EXPECT_EQ(grid.currentRow(), 1) << "the next digit would change the cell with the text A5";
}

TEST(ValueListEditor, HasOneRowForEachKey) {
    TValueListEditor list;
    list.SetTitles("ICE Register Status", "Value");
    list.SetValue("PC", "0000");
    list.SetValue("W", "0012");
    list.SetValue("PC", "0100", true);
    EXPECT_EQ(list.rowCount(), 2);
    EXPECT_EQ(list.Value("PC"), "0100");
    EXPECT_EQ(list.item(0, 1)->foreground().color(), QColor(Qt::red));
    list.SetValue("PC", "0100");
    EXPECT_EQ(list.item(0, 1)->foreground().style(), Qt::NoBrush);
    EXPECT_EQ(list.Value("SP"), "");

    list.show();
    list.selectRow(0);
    auto picture = [&](bool changed) {
        list.SetValue("PC", "0100", changed);
        return list.grab().toImage();
    };
    EXPECT_NE(picture(true), picture(false)) << "the red colour must be visible in a selected row";

    for (const int width : {140, 80}) {
        list.resize(width, 100);
        const QRect value = list.visualItemRect(list.item(0, 1));
        EXPECT_TRUE(list.viewport()->rect().contains(value)) << "the value must not be truncated";
        EXPECT_GT(value.width(), list.fontMetrics().horizontalAdvance("0100"));
    }
}

TEST(ValueListEditor, NarrowListTruncatesTitleBeforeNames) {
    struct : TValueListEditor {
        using TValueListEditor::sizeHintForColumn;
    } list;
    list.SetTitles("Stack Level", "Address");
    list.SetValue("Stack0", "0012");
    list.show();
    const int name = list.sizeHintForColumn(0), title = list.horizontalHeader()->sectionSizeHint(1);
    const int frame = list.width() - list.viewport()->width();
    list.resize(frame + name + title, 100);
    EXPECT_EQ(list.columnWidth(0), name);
    EXPECT_EQ(list.columnWidth(1), title) << "there is enough room for the names and this title";
    list.resize(frame + name + title - 5, 100);
    EXPECT_EQ(list.columnWidth(0), name) << "the name must not be truncated";
}
