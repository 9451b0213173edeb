#pragma once

#include "ide/chip/FPlaneGrid.h"
#include "ide/chip/RegisterTree.h"
#include "ide/variables/EQUWatchVirtualTreeView.h"

#include <memory>

class TChipProperty;
class TForm_MainWindow;

enum class TMemoryPlane { F1, F2, F3, F4, R, EEPROM };

// How the user's edits reach the target's data memory.
class TMemoryAccess {
public:
    virtual ~TMemoryAccess() = default;
    virtual bool IsStopped() const = 0; // a running target is not written to
    // Addresses count from the plane's begin. Brings all views up to date afterwards.
    virtual void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) = 0;
};

// The panels that show the chip's state: registers, memory grids, symbols, CPU and stack.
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

    // Reads the symbols that the last build left for these sources. The views show them with
    // ShowSelectedSymbols or SyncWatchedSymbols.
    void LoadEquRamSymbols(const QString &projectFolder, const QStringList &sources);
    void RefreshEquWatchViews(const QString &projectFolder, const QStringList &sources); // after a build
    void ClearEquWatchViews();

    std::array<std::unique_ptr<TFPlaneGrid>, 6> m_MemoryPanels; // by TMemoryPlane
    std::array<TEQUWatchVirtualTreeView, 5> m_SymbolViews;
    TMemoryAccess *m_pMemoryAccess = nullptr; // without one nothing can be edited

private:
    struct TPlaneRow;
    static const std::array<TPlaneRow, 6> Planes;

    TRegisterObject *PlaneOfChip(TMemoryPlane plane) const;
    bool CanWrite() const { return m_pMemoryAccess && m_pMemoryAccess->IsStopped(); }
    void BindFormatItems();
    void BindRegisterTree(TMemoryPlane plane);
    void BindSymbolTree(TMemoryPlane plane);
    void SelectSymbols(TMemoryPlane plane); // the user chooses what the view shows
    void BindGrid(TMemoryPlane plane);
    void GridTextTyped(TMemoryPlane plane, int row, int column, const QString &text);

    TForm_MainWindow &m_Window;
    TChipProperty *m_pChip = nullptr;
    std::array<std::unique_ptr<TRegisterTree>, 5> m_RegisterTrees;
    QString m_asEditCellText; // of the grid's cell before it was edited
};
