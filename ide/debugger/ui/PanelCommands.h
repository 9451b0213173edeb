#pragma once

#include "ide/debugger/MemoryAccess.h"
#include "ide/debugger/ui/FPlaneGrid.h"
#include "ide/debugger/ui/RegisterTree.h"
#include "probelink/BoardRecords.h"

#include <memory>

class TChipProperty;
class TForm_MainWindow;

// The panels that show the chip's state: registers, memory grids, CPU and stack.
class TPanelCommands {
public:
    explicit TPanelCommands(TForm_MainWindow &window) : m_Window(window) {}
    ~TPanelCommands();
    void BindCommands();

    // Called for each opened project, in this order. The views hold the chip until they are given another or
    // none; that comes before the chip is freed.
    void AttachRegisterViews(TChipProperty *chip);
    void InitMemoryPanels();
    void FillIceStatusList();
    void InitStackPanel();
    void DeleteMemoryPanels();

    // After each stop, reset, load and edit, in this order. What has changed since the call before is red.
    void ShowMemory();        // registers and grids, from the target's images
    void ShowRegisterState(); // CPU and stack

    // ---- the user's edits
    TMemoryAccess *m_pMemoryAccess = nullptr; // without one nothing can be edited
    bool CanWrite() const { return m_pMemoryAccess && m_pMemoryAccess->IsStopped(); }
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
    std::array<std::unique_ptr<TFPlaneGrid>, 6> m_MemoryPanels; // by TMemoryPlane
    IceBoardStatus m_IceStatus, m_PrevIceStatus; // W, PC and the stack flags, as shown now and before
    std::vector<int> m_StackWords, m_PrevStackWords;
    QString m_asEditCellText; // of the grid's cell before it was edited
};
