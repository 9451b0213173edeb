#include "ide/debugger/ui/PanelCommands.h"

#include "ide/board/IceBoard.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/StatusLists.h"
#include "ide/shell/ui/MainWindow.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/ValueListEditor.h"
#include "platform/controls/VirtualStringTree.h"

#include <QLineEdit>
#include <QShortcut>

using C = TMainWindowControls;

struct TPanelCommands::TPlaneRow {
    std::unique_ptr<TRegisterObject> TChipProperty::*Plane;
    TStringGrid *C::*Grid;
    TVirtualStringTree *C::*Registers;
};

const std::array<TPanelCommands::TPlaneRow, 6> TPanelCommands::Planes = {{
    {&TChipProperty::FPlane1, &C::StringGrid_F_Plane1, &C::VirtualStringTree_Registers_F0},
    {&TChipProperty::FPlane2, &C::StringGrid_F_Plane2, &C::VirtualStringTree_Registers_F1},
    {&TChipProperty::FPlane3, &C::StringGrid_F_Plane3, &C::VirtualStringTree_Registers_F2},
    {&TChipProperty::FPlane4, &C::StringGrid_F_Plane4, &C::VirtualStringTree_Registers_F3},
    {&TChipProperty::RPlane, &C::StringGrid_R_Plane, &C::VirtualStringTree_Registers_R},
    {&TChipProperty::EEPROM, &C::StringGrid_EEPROM, nullptr},
}};

TPanelCommands::~TPanelCommands() = default;

void TPanelCommands::BindCommands() {
    for (int i = 0; i < 6; ++i) {
        const auto plane = TMemoryPlane(i);
        BindGrid(plane);
        if (Planes[i].Registers) BindRegisterTree(plane);
    }
}

void TPanelCommands::BindRegisterTree(TMemoryPlane plane) {
    TVirtualStringTree &tree = *(m_Window.*Planes[int(plane)].Registers);
    auto &view = m_RegisterTrees[int(plane)];
    view = std::make_unique<TRegisterTree>(tree);
    tree.SetPopupMenu(m_Window.PopupMenu_Registers);
    C::BindColumn(m_Window.PopupMenu_Register_Binary, tree, TRegisterTree::BinColumn);
    C::BindColumn(m_Window.PopupMenu_Register_Hexadecimal, tree, TRegisterTree::HexColumn);
    C::BindColumn(m_Window.PopupMenu_Register_Value, tree, TRegisterTree::ValueColumn);

    tree.FirstValueColumn = TRegisterTree::BinColumn;
    tree.CanEdit = [this, plane, &view](const TVirtualNode &node, int column) {
        if (!m_pChip || !CanWrite()) return false;
        PlaneOfChip(plane)->RefreshAddressNodes();
        return view->CanEdit(node, column) && PrepareEdit();
    };
    QObject::connect(&tree, &QTreeView::doubleClicked, &m_Window, [&tree](const QModelIndex &index) {
        tree.Edit(TNodeTree::Node(index), index.column());
    });
    tree.Nodes.OnNewText = [this, plane](TVirtualNode &node, int column, const QString &text) {
        if (!m_pChip || !CanWrite()) return;
        const auto &data = node.Data<_RegNode>();
        const auto editedBytes = [&] {
            return TRegisterTree::EditedBytes(*PlaneOfChip(plane), data, column, text);
        };
        // Check this before the tree is updated, because a text that the user has not changed must not be
        // written.
        if (!editedBytes()) return;
        RunGuarded("TForm_MainWindow::WriteMemory", [&] {
            // The user may have initialized the board, or switched to it, while the cell editor was open.
            // Read the register again, because an edit of one bit must not change the other bits.
            if (!TargetState.HasProgram()) m_pMemoryAccess->UpdateViews();
            if (const auto bytes = editedBytes()) WriteMemory(plane, data.Address, *bytes);
        });
    };
}

void TPanelCommands::BindGrid(TMemoryPlane plane) {
    TStringGrid &grid = *(m_Window.*Planes[int(plane)].Grid);
    grid.CanEdit = [this] { return PrepareEdit(); };
    QObject::connect(&grid, &TStringGrid::EditStarted, &m_Window,
                     [this, &grid](int row, int column) { m_asEditCellText = grid.Cell(row, column); });
    QObject::connect(&grid, &TStringGrid::TextTyped, &m_Window,
                     [this, plane](int row, int column, const QString &text) {
                         RunGuarded("TForm_MainWindow::StringGrid_F_Plane1SetEditText",
                                    [&] { GridTextTyped(plane, row, column, text); });
                     });
    QObject::connect(&grid, &TStringGrid::EditEnded, &m_Window, [this, &grid](int row, int column) {
        if (grid.Cell(row, column).size() < 2) grid.SetCell(row, column, m_asEditCellText);
    });
}

// Writes a byte as soon as the user has typed both digits. If the value has not changed, selects the next
// cell instead.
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
        grid.SetCell(row, column, m_asEditCellText); // the new value appears after it has been read back
        WriteMemory(plane, byte, QByteArray::fromHex(text.toLatin1()));
        return;
    }
    const int next = (byte + 1) % 256;
    grid.setCurrentCell(next / grid.columnCount(), next % grid.columnCount());
}

bool TPanelCommands::PrepareEdit() {
    if (!CanWrite()) return false;
    // If the board is not ready, the user can open the editor anyway. A message explains the error when he
    // enters a new value.
    if (TargetState.HasProgram() || (!SoftwareEmulatorMode && m_Window.Target->Board->Status() != 1))
        return true;
    bool isUpdated = false;
    RunGuarded("TForm_MainWindow::GetDeviceStatus", [&] {
        m_pMemoryAccess->UpdateViews();
        isUpdated = true;
    });
    return isUpdated;
}

// Catches errors of the target, because the event handlers of cell editors call this function, and no
// exception may leave a Qt event handler.
void TPanelCommands::WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) {
    RunGuarded("TForm_MainWindow::WriteMemory", [&] { m_pMemoryAccess->WriteMemory(plane, address, bytes); });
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
        PlaneOfChip(TMemoryPlane(i))->AttachView(m_RegisterTrees[i].get());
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
        if (Planes[i].Registers) plane.UpdateFromImage(image.data(), int(image.size()));
    }
}

void TPanelCommands::ShowRegisterState() {
    if (!m_pChip) return;
    const SimRegisterState &state = m_Window.Target->Registers;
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
