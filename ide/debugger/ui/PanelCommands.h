#pragma once

#include "ide/debugger/MemoryAccess.h"
#include "ide/debugger/ui/FPlaneGrid.h"
#include "ide/debugger/ui/RegisterTree.h"
#include "probelink/BoardRecords.h"

#include <memory>

class TChipProperty;
class TForm_MainWindow;

// The panels that show the chip's registers, its data memory, the CPU state and the call stack.
class TPanelCommands {
public:
    explicit TPanelCommands(TForm_MainWindow &window) : m_Window(window) {}
    ~TPanelCommands();
    void BindCommands();

    // Call AttachRegisterViews(), InitMemoryPanels(), FillIceStatusList() and InitStackPanel() in this order
    // after a project has been opened. The panels keep a pointer to the chip, so call
    // AttachRegisterViews(nullptr) before the chip is deleted.
    void AttachRegisterViews(TChipProperty *chip);
    void InitMemoryPanels();
    void FillIceStatusList();
    void InitStackPanel();
    void DeleteMemoryPanels();

    // Call these functions after each stop, reset, download and edit. Values that have changed since the
    // previous call are shown in red.
    void ShowMemory();        // updates the registers and the memory grids
    void ShowRegisterState(); // updates the CPU state and the call stack

    // ---- The user's edits
    TMemoryAccess *m_pMemoryAccess = nullptr; // null: the user cannot edit values
    bool CanWrite() const { return m_pMemoryAccess && m_pMemoryAccess->IsStopped(); }
    // Call this before the editor of a cell opens. If it returns false, the editor must not open. Until a
    // program is loaded, the views may still be empty, or show the values of the other target. Then this
    // function updates them, because a user who only changes one digit also writes the others.
    bool PrepareEdit();
    void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes);

private:
    struct TPlaneRow;
    static const std::array<TPlaneRow, 6> Planes;

    TRegisterObject *PlaneOfChip(TMemoryPlane plane) const;
    void BindRegisterTree(TMemoryPlane plane);
    void BindGrid(TMemoryPlane plane);
    void GridTextTyped(TMemoryPlane plane, int row, int column, const QString &text);

    TForm_MainWindow &m_Window;
    TChipProperty *m_pChip = nullptr;
    std::array<std::unique_ptr<TRegisterTree>, 5> m_RegisterTrees;
    std::array<std::unique_ptr<TFPlaneGrid>, 6> m_MemoryPanels; // one for each TMemoryPlane
    IceBoardStatus m_IceStatus, m_PrevIceStatus; // W, PC and the stack flags at the last two stops
    std::vector<int> m_StackWords, m_PrevStackWords;
    QString m_asEditCellText; // the text of the grid cell before the user edited it
};
