#include "ide/debugger/ui/PanelCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/VirtualStringTree.h"
#include "tests/ide/IdeTest.h"

#include <QLineEdit>
#include <QTest>

namespace {

static QLineEdit *Editor(QAbstractItemView &view) {
    const auto editors = view.viewport()->findChildren<QLineEdit *>();
    // A closed editor is hidden first and deleted later.
    return editors.isEmpty() || editors.last()->isHidden() ? nullptr : editors.last();
}

// Types up to two keys into the cell of this byte.
static void TypeInGrid(TStringGrid &grid, int byte, const char *keys) {
    grid.setCurrentCell(byte / grid.columnCount(), byte % grid.columnCount());
    QTest::keyClick(&grid, keys[0]);
    if (keys[1] && Editor(grid)) QTest::keyClick(Editor(grid), keys[1]);
    QCoreApplication::processEvents();
}

// Records the written bytes as "plane address bytes", but does not update any view.
class TRecordingMemory : public TMemoryAccess {
public:
    bool IsStopped() const override { return Stopped; }
    void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) override {
        Written << QString("%1 %2 %3").arg(int(plane)).arg(address, 2, 16, QChar('0')).arg(bytes.toHex());
    }
    void UpdateViews() override {}
    bool Stopped = true;
    QStringList Written;
};

class Panels : public IdeTest {
protected:
    Panels() {
        EXPECT_TRUE(Chip.Load(PROGRAM_FOLDER "/ChipList/Brant02.ic"));
        Window->show();
        Window->Panels->AttachRegisterViews(&Chip);
        Window->Panels->InitMemoryPanels();
        Window->Panels->FillIceStatusList();
        Window->Panels->InitStackPanel();
        Target = std::exchange(Window->Panels->m_pMemoryAccess, &Memory);
    }
    ~Panels() override { Window->Panels->AttachRegisterViews(nullptr); }

    // Clicks a cell twice, but too slowly for a double-click. Then types the text and presses Enter. Returns
    // false if no cell editor opens.
    static bool EditCell(TVirtualStringTree &tree, TVirtualNode *node, int column, const char *text) {
        const auto click = [&] {
            QTest::mouseClick(tree.viewport(), Qt::LeftButton, {},
                              tree.visualRect(tree.Nodes.IndexOf(node, column)).center());
        };
        QCoreApplication::processEvents(); // the panel may just have been moved
        tree.scrollTo(tree.Nodes.IndexOf(node, column));
        click();
        QTest::qWait(QApplication::doubleClickInterval() + 1);
        click();
        QLineEdit *editor = Editor(tree);
        if (!editor) return false;
        QTest::keyClicks(editor, text);
        QTest::keyClick(editor, Qt::Key_Return);
        QCoreApplication::processEvents();
        return true;
    }

    TChipProperty Chip;
    TRecordingMemory Memory;
    TMemoryAccess *Target;
};

} // namespace

TEST_F(Panels, EditedRegisterIsWritten) {
    Window->MainMenu_ViewRegistersViewer->trigger();
    Window->MainMenu_ViewMemoryWindow->trigger();
    TVirtualStringTree &tree = *Window->VirtualStringTree_Registers_F0;
    TVirtualNode *field = tree.Nodes.First()->Next();
    while (!field->Data<_RegNode>().Name.startsWith("03.2"))
        field = field->Next();
    std::array<uint8_t, 128> image{};
    image[3] = 0x81;
    Chip.FPlane1->UpdateFromImage(image.data(), int(image.size()));
    EXPECT_TRUE(EditCell(tree, field, 3, "1"));
    EXPECT_EQ(Memory.Written, QStringList("0 03 85"));

    Memory.Stopped = false;
    EXPECT_FALSE(EditCell(tree, field, 3, "1"));
    EXPECT_EQ(Memory.Written.size(), 1);
    SavePicture(*Window, "Panels");
    SavePicture(*Window->Panel_Registers, "Registers");
}

TEST_F(Panels, TypedTextFindsNamesButNoValues) {
    TVirtualStringTree &tree = *Window->VirtualStringTree_Registers_F0;
    TVirtualNode *first = tree.Nodes.First();
    const auto type = [&](int column, const char *text) {
        tree.Focus(first, column);
        QTest::keyClicks(&tree, text);
        return tree.FocusedNode();
    };
    EXPECT_EQ(type(2, "0"), first) << "the user could change another register by mistake";
    EXPECT_EQ(type(0, "04")->Data<_RegNode>().Name, "04 FSR");
}

TEST_F(Panels, EditedSymbolIsWritten) {
    Window->MainMenu_ViewASMFPlane2->trigger();
    STRUCT_EQU_WATCH_DATA symbol;
    symbol.ByteAddress = 0x25;
    symbol.ByteSize = 2;
    TVirtualStringTree &tree = *Window->VirtualStringTree_ASM_F_Plane2;
    EXPECT_TRUE(EditCell(tree, tree.Nodes.Add(nullptr, symbol), TEQUWatchVirtualTreeView::HexColumn, "1234"));
    EXPECT_EQ(Memory.Written, QStringList("1 25 3412"));
}

TEST_F(Panels, TwoTypedDigitsWriteAByte) {
    Window->PageControl_PFM->setCurrentWidget(Window->TabSheet_Memory);
    TStringGrid &grid = *Window->StringGrid_F_Plane2;
    const auto type = [&](int byte, const char *keys) { TypeInGrid(grid, byte, keys); };
    const auto current = [&] { return grid.currentRow() * grid.columnCount() + grid.currentColumn(); };
    type(0x12, "5a");
    EXPECT_EQ(Memory.Written, QStringList("1 12 5a"));
    EXPECT_EQ(grid.currentItem()->text(), "FF"); // the new byte has not been read back yet
    EXPECT_EQ(current(), 0x12);
    type(0x13, "ff"); // the old value
    EXPECT_EQ(current(), 0x14);
    type(0x14, "7");
    grid.setCurrentCell(0, 0); // leaves the cell after one digit
    EXPECT_EQ(grid.Cell(0x14 / grid.columnCount(), 0x14 % grid.columnCount()), "FF");
    Memory.Stopped = false;
    type(0x15, "11");
    EXPECT_EQ(grid.Cell(0x15 / grid.columnCount(), 0x15 % grid.columnCount()), "FF");
    EXPECT_EQ(Memory.Written.size(), 1);
}

TEST_F(Panels, FormatMenuHidesColumnInAllTrees) {
    Window->PopupMenu_Register_Binary->trigger();
    Window->PopupMenu_EQUWatch_Value->trigger();
    for (const TVirtualStringTree *tree :
         {Window->VirtualStringTree_Registers_F0, Window->VirtualStringTree_Registers_R})
        EXPECT_TRUE(tree->isColumnHidden(1) && !tree->isColumnHidden(2));
    EXPECT_TRUE(Window->VirtualStringTree_ASM_R_Plane->isColumnHidden(5));
}

TEST_F(Panels, EditedBytesAreWrittenAndReadBack) {
    Window->Panels->m_pMemoryAccess = Target;
    TProjectManager project = NewProject({});
    project.m_ChipType = "Brant02";
    project.m_SoftwareSimulate = 1;
    ASSERT_TRUE(project.SaveToFile(File("Small.prj"), 0, 0));
    ASSERT_TRUE(OpenProject(File("Small.prj")));
    const struct {
        TStringGrid *Grid;
        QWidget *Page;
        TMemorySpace Space;
        int Address;
    } planes[] = {
        {Window->StringGrid_F_Plane1, Window->TabSheet_Memory, TMemorySpace::FPlane, 0x25},
        {Window->StringGrid_F_Plane2, Window->TabSheet_Memory, TMemorySpace::FPlane, 0xA5},
        {Window->StringGrid_F_Plane3, Window->TabSheet_Memory1, TMemorySpace::FPlane, 0x125},
        {Window->StringGrid_F_Plane4, Window->TabSheet_Memory1, TMemorySpace::FPlane, 0x1A5},
        {Window->StringGrid_R_Plane, Window->TabSheet_Memory2, TMemorySpace::RPlane, 0x25},
        {Window->StringGrid_EEPROM, Window->TabSheet_Memory2, TMemorySpace::Eeprom, 0x25},
    };
    Window->Views->GetDeviceStatus();
    for (const auto &[grid, page, space, address] : planes) {
        SCOPED_TRACE(grid->objectName().toStdString());
        Window->PageControl_PFM->setCurrentWidget(page);
        TypeInGrid(*grid, 0x25, "5a");
        EXPECT_EQ(Window->Target->Active().ReadMemory(space)[address], 0x5A);
        const QTableWidgetItem &cell = *grid->item(0x25 / grid->columnCount(), 0x25 % grid->columnCount());
        EXPECT_EQ(cell.text(), "5A");
        EXPECT_EQ(cell.foreground().color(), QColor(Qt::red));
    }
    CloseProject();
}
