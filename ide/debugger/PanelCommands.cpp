#include "ide/debugger/PanelCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugTarget.h"
#include "ide/debugger/StatusLists.h"
#include "ide/shell/MainWindow.h"
#include "ide/variables/EQUWatchSelectData.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/ValueListEditor.h"
#include "platform/controls/VirtualStringTree.h"

#include <QLineEdit>
#include <QShortcut>

using C = TMainWindowControls;

struct TPanelCommands::TPlaneRow {
    std::unique_ptr<TRegisterObject> TChipProperty::*Plane;
    TStringGrid *C::*Grid;
    TVirtualStringTree *C::*Registers, *C::*Symbols;
};

const std::array<TPanelCommands::TPlaneRow, 6> TPanelCommands::Planes = {{
    {&TChipProperty::FPlane1, &C::StringGrid_F_Plane1, &C::VirtualStringTree_Registers_F0,
     &C::VirtualStringTree_ASM_F_Plane1},
    {&TChipProperty::FPlane2, &C::StringGrid_F_Plane2, &C::VirtualStringTree_Registers_F1,
     &C::VirtualStringTree_ASM_F_Plane2},
    {&TChipProperty::FPlane3, &C::StringGrid_F_Plane3, &C::VirtualStringTree_Registers_F2,
     &C::VirtualStringTree_ASM_F_Plane3},
    {&TChipProperty::FPlane4, &C::StringGrid_F_Plane4, &C::VirtualStringTree_Registers_F3,
     &C::VirtualStringTree_ASM_F_Plane4},
    {&TChipProperty::RPlane, &C::StringGrid_R_Plane, &C::VirtualStringTree_Registers_R,
     &C::VirtualStringTree_ASM_R_Plane},
    {&TChipProperty::EEPROM, &C::StringGrid_EEPROM, nullptr, nullptr},
}};

TPanelCommands::~TPanelCommands() = default;

void TPanelCommands::BindCommands() {
    for (int i = 0; i < 6; ++i) {
        const auto plane = TMemoryPlane(i);
        BindGrid(plane);
        if (!Planes[i].Registers) continue;
        BindRegisterTree(plane);
        BindSymbolTree(plane);
    }
    BindFormatItems();
}

// The popup items that show and hide the number columns of the register and symbol trees.
void TPanelCommands::BindFormatItems() {
    const struct {
        QAction *Item;
        TVirtualStringTree *C::*TPlaneRow::*Trees;
        int Column;
    } items[] = {
        {m_Window.PopupMenu_Register_Binary, &TPlaneRow::Registers, 1},
        {m_Window.PopupMenu_Register_Hexadecimal, &TPlaneRow::Registers, 2},
        {m_Window.PopupMenu_Register_Value, &TPlaneRow::Registers, 3},
        {m_Window.PopupMenu_EQUWatch_Binary, &TPlaneRow::Symbols, 3},
        {m_Window.PopupMenu_EQUWatch_Hexadecimal, &TPlaneRow::Symbols, 4},
        {m_Window.PopupMenu_EQUWatch_Value, &TPlaneRow::Symbols, 5},
    };
    for (const auto &item : items) {
        C::MarkCommandPresent(item.Item);
        item.Item->setChecked(true);
        // Not triggered: the settings check the items too.
        QObject::connect(item.Item, &QAction::toggled, &m_Window, [this, item](bool on) {
            for (const TPlaneRow &plane : Planes)
                if (const auto tree = plane.*item.Trees) (m_Window.*tree)->setColumnHidden(item.Column, !on);
        });
    }
}

static void ShowPopupMenu(TVirtualStringTree &tree, QMenu *menu) {
    tree.setContextMenuPolicy(Qt::CustomContextMenu);
    QObject::connect(&tree, &QWidget::customContextMenuRequested, menu, [&tree, menu](const QPoint &point) {
        menu->popup(tree.viewport()->mapToGlobal(point));
    });
}

void TPanelCommands::BindRegisterTree(TMemoryPlane plane) {
    TVirtualStringTree &tree = *(m_Window.*Planes[int(plane)].Registers);
    auto &view = m_RegisterTrees[int(plane)];
    view = std::make_unique<TRegisterTree>(tree);
    ShowPopupMenu(tree, m_Window.PopupMenu_Registers);

    const auto edit = [this, plane, &tree, &view](TVirtualNode *node, int column) {
        if (!m_pChip || !CanWrite()) return;
        PlaneOfChip(plane)->RefreshAddressNodes();
        if (view->CanEdit(*node, column)) tree.Edit(node, column);
    };
    QObject::connect(&tree, &TVirtualStringTree::CellClicked, &m_Window,
                     [edit](TVirtualNode *node, int column, bool again) {
                         if (again) edit(node, column);
                     });
    QObject::connect(&tree, &QTreeView::doubleClicked, &m_Window,
                     [edit](const QModelIndex &index) { edit(TNodeTree::Node(index), index.column()); });
    tree.Nodes.OnNewText = [this, plane](TVirtualNode &node, int column, const QString &text) {
        if (!m_pChip || !CanWrite()) return;
        const auto &data = node.Data<_RegNode>();
        if (const auto byte = TRegisterTree::EditedByte(*PlaneOfChip(plane), data, column, text))
            WriteMemory(plane, data.Address, QByteArray(1, char(*byte)));
    };
}

void TPanelCommands::BindSymbolTree(TMemoryPlane plane) {
    TVirtualStringTree &tree = *(m_Window.*Planes[int(plane)].Symbols);
    m_SymbolViews[int(plane)].SetVirtualStringTree(&tree.Nodes);
    tree.SetGridLines(true);
    tree.SetRowsMovable(true);
    ShowPopupMenu(tree, m_Window.PopupMenu_EQUWatch);

    QObject::connect(&tree, &TVirtualStringTree::DoubleClicked, &m_Window, [this, plane] {
        Guarded("TEQUWatchVirtualTreeView::DoubleClick", [&] { SelectSymbols(plane); });
    });
    auto *remove = new QShortcut(Qt::Key_Delete, &tree, nullptr, nullptr, Qt::WidgetShortcut);
    QObject::connect(remove, &QShortcut::activated, &tree, [&tree] {
        if (tree.FocusedNode() && tree.SelectedNodes().size() == 1) tree.Nodes.Delete(tree.FocusedNode());
    });

    QObject::connect(&tree, &TVirtualStringTree::CellClicked, &m_Window,
                     [this, &tree](TVirtualNode *node, int column, bool again) {
                         if (again && column >= TEQUWatchVirtualTreeView::BinColumn && CanWrite())
                             tree.Edit(node, column);
                     });
    tree.OnCreateEditor = [](QWidget *parent, const TVirtualNode &node, int column) {
        auto *editor = new QLineEdit(parent);
        if (const auto limit =
                TEQUWatchVirtualTreeView::EditLimit(node.Data<STRUCT_EQU_WATCH_DATA>(), column))
            editor->setMaxLength(*limit);
        return editor;
    };
    tree.Nodes.OnNewText = [this, plane](TVirtualNode &node, int column, const QString &text) {
        if (!CanWrite()) return;
        const auto &symbol = node.Data<STRUCT_EQU_WATCH_DATA>();
        if (const auto bytes = TEQUWatchVirtualTreeView::EditedBytes(symbol, column, text))
            WriteMemory(plane, symbol.ByteAddress, *bytes);
    };
}

void TPanelCommands::SelectSymbols(TMemoryPlane plane) {
    TEQUWatchVirtualTreeView &view = m_SymbolViews[int(plane)];
    Form_EQUWatchSelectData->SetCodeDefinedList(view.GetDefinedNames());
    Form_EQUWatchSelectData->SetSelectedList(view.GetWatchedNames());
    if (Form_EQUWatchSelectData->ShowModal() != mrOk) return;
    view.ShowSelectedSymbols(Form_EQUWatchSelectData->SelectedList());
    view.UpdateValues();
}

void TPanelCommands::BindGrid(TMemoryPlane plane) {
    TStringGrid &grid = *(m_Window.*Planes[int(plane)].Grid);
    grid.CanEdit = [this] { return CanWrite(); };
    QObject::connect(&grid, &TStringGrid::EditStarted, &m_Window,
                     [this, &grid](int row, int column) { m_asEditCellText = grid.Cell(row, column); });
    QObject::connect(&grid, &TStringGrid::TextTyped, &m_Window,
                     [this, plane](int row, int column, const QString &text) {
                         Guarded("TForm_MainWindow::StringGrid_F_Plane1SetEditText",
                                 [&] { GridTextTyped(plane, row, column, text); });
                     });
    QObject::connect(&grid, &TStringGrid::EditEnded, &m_Window, [this, &grid](int row, int column) {
        if (grid.Cell(row, column).size() < 2) grid.SetCell(row, column, m_asEditCellText);
    });
}

// Two digits make a byte. It is written at once; typing the same byte again goes on to the next one.
void TPanelCommands::GridTextTyped(TMemoryPlane plane, int row, int column, const QString &text) {
    TStringGrid &grid = *(m_Window.*Planes[int(plane)].Grid);
    if (!CanWrite() || text.size() > 2) {
        grid.SetCell(row, column, m_asEditCellText);
        return;
    }
    if (text.size() < 2) return;
    const int byte = row * grid.columnCount() + column;
    grid.setFocus(); // ends the edit
    if (text != m_asEditCellText) {
        grid.SetCell(row, column, m_asEditCellText); // until the target is seen to hold the new byte
        WriteMemory(plane, byte, QByteArray::fromHex(text.toLatin1()));
        return;
    }
    const int next = (byte + 1) % 256;
    grid.setCurrentCell(next / grid.columnCount(), next % grid.columnCount());
}

// Called by cell editors, which let no fault of the target pass.
void TPanelCommands::WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) {
    Guarded("TForm_MainWindow::WriteMemory", [&] { m_pMemoryAccess->WriteMemory(plane, address, bytes); });
}

TRegisterObject *TPanelCommands::PlaneOfChip(TMemoryPlane plane) const {
    return (m_pChip->*Planes[int(plane)].Plane).get();
}

void TPanelCommands::AttachRegisterViews(TChipProperty *chip) {
    m_pChip = chip;
    for (size_t i = 0; i < m_RegisterTrees.size(); ++i) {
        if (!chip) {
            (m_Window.*Planes[i].Registers)->Nodes.Clear();
            continue;
        }
        const auto plane = TMemoryPlane(i);
        const auto image = PlaneImage(m_Window.Target->Images, plane);
        PlaneOfChip(plane)->AttachView(m_RegisterTrees[i].get());
        m_SymbolViews[i].SetRamData(image.first(std::min<size_t>(PlaneOfChip(plane)->Size, image.size())));
    }
}

void TPanelCommands::DeleteMemoryPanels() {
    for (auto &panel : m_MemoryPanels)
        panel.reset();
}

void TPanelCommands::InitMemoryPanels() {
    if (!m_pChip) return;
    DeleteMemoryPanels();
    std::array<uint8_t, 256> unknown;
    unknown.fill(0xFF);
    for (size_t i = 0; i < m_MemoryPanels.size(); ++i) {
        const TRegisterObject &plane = *PlaneOfChip(TMemoryPlane(i));
        m_MemoryPanels[i] = std::make_unique<TFPlaneGrid>();
        TFPlaneGrid &panel = *m_MemoryPanels[i];
        panel.MarkInvalidRange(plane.Size, 255);
        panel.MarkInvalidRange(0, plane.StartAddress - 1);
        panel.MarkInvalidRange(plane.ReservedStart, plane.ReservedStart + plane.ReservedCount - 1);
        panel.AttachGrid(m_Window.*Planes[i].Grid);
        panel.SetReadOnly(false);
        panel.UpdateData(unknown.data(), plane.Size, false);
    }
}

void TPanelCommands::FillIceStatusList() {
    m_IceStatus = m_PrevIceStatus = {};
    ::FillIceStatusList(*m_Window.ValueListEditor_ICE);
}

void TPanelCommands::InitStackPanel() {
    m_StackWords.clear();
    m_PrevStackWords.clear();
    ::InitStackPanel(*m_Window.ValueListEditor_Stack, m_pChip ? m_pChip->StackSize : 0);
}

void TPanelCommands::ShowMemory() {
    if (!m_pChip) return;
    for (size_t i = 0; i < m_MemoryPanels.size(); ++i) {
        const auto image = PlaneImage(m_Window.Target->Images, TMemoryPlane(i));
        TRegisterObject &plane = *PlaneOfChip(TMemoryPlane(i));
        if (plane.Size && m_MemoryPanels[i]) m_MemoryPanels[i]->UpdateData(image.data(), plane.Size, true);
        if (!Planes[i].Registers) continue;
        plane.UpdateFromImage(image.data(), int(image.size()));
        m_SymbolViews[i].UpdateValues();
    }
}

void TPanelCommands::ShowRegisterState(const SimRegisterState &state) {
    if (!m_pChip) return;
    m_PrevIceStatus = m_IceStatus;
    m_IceStatus.W = state.W;
    m_IceStatus.PC = state.PC;
    m_IceStatus.StackOverFlow.Value = state.StackOverflow;
    m_IceStatus.StackUnderFlow.Value = state.StackUnderflow;
    ShowIceStatus(*m_Window.ValueListEditor_ICE, m_IceStatus, m_PrevIceStatus);
    ShowIceRegisters(*m_Window.ValueListEditor_ICE, *m_pChip->Config, m_Window.Target->Images.RPlane);

    const int levels = std::clamp<int>(m_pChip->StackSize, 0, state.Stack.size());
    m_PrevStackWords = std::exchange(m_StackWords, {state.Stack.begin(), state.Stack.begin() + levels});
    ShowStack(*m_Window.ValueListEditor_Stack, m_StackWords, m_PrevStackWords);
}

void TPanelCommands::LoadEquRamSymbols(const QString &projectFolder, const QStringList &sources) {
    if (!m_pChip || sources.isEmpty()) return;
    const auto files = TEQUWatchVirtualTreeView::FindSymbolFiles(projectFolder, sources);
    const TRegisterObject &f1 = *m_pChip->FPlane1, &f2 = *m_pChip->FPlane2, &f3 = *m_pChip->FPlane3,
                          &f4 = *m_pChip->FPlane4;
    const int sizes[] = {f1.Size, f2.Size, f3.Size, f4.Size};
    const bool fourBanks = f3.Size || f4.Size;
    for (int bank = 0; bank < 4; ++bank) {
        TEQUWatchVirtualTreeView &view = m_SymbolViews[bank];
        view.SetFPlaneBank01Range(f1.StartAddress, f1.Size, f2.StartAddress, f2.Size);
        view.SetFPlaneBank23Range(f3.StartAddress, f3.Size, f4.StartAddress, f4.Size);
        if (bank < 2 && !fourBanks)
            view.LoadSymbols(files, bank);
        else if (bank < 2 || sizes[bank])
            view.LoadSymbolsWithBanks(files, bank);
    }
    m_SymbolViews[int(TMemoryPlane::R)].LoadSymbols(files, 2);
}

void TPanelCommands::RefreshEquWatchViews(const QString &projectFolder, const QStringList &sources) {
    LoadEquRamSymbols(projectFolder, sources);
    for (TEQUWatchVirtualTreeView &view : m_SymbolViews)
        view.SyncWatchedSymbols();
    ShowWholeSymbols();
}

// Arrays have values that no column can hold.
void TPanelCommands::ShowWholeSymbols() {
    for (const auto &plane : Planes)
        if (plane.Symbols) (m_Window.*plane.Symbols)->WidenColumns(160);
}

void TPanelCommands::ClearEquWatchViews() {
    for (TEQUWatchVirtualTreeView &view : m_SymbolViews) {
        view.LoadSymbols({}, 0);
        view.ShowSelectedSymbols({});
    }
}
