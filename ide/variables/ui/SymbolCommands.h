#pragma once

#include "ide/debugger/MemoryAccess.h"
#include "ide/variables/EQUWatchVirtualTreeView.h"

#include <array>

class TForm_MainWindow;
class TVirtualStringTree;

// Shows the assembler symbols and their values. Each plane or bank of the data memory has its own view.
class TSymbolCommands {
public:
    explicit TSymbolCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // These functions load and store the names of the symbols that the user watches.
    void LoadWatchListsFromProject();
    void StoreWatchListsInProject(); // does not write the project file
    void RefreshEquWatchViews();     // loads the symbols again; call this after each build
    void ClearEquWatchViews();
    void ShowMemory(); // updates the values from the target's images; call this after each stop

    std::array<TEQUWatchVirtualTreeView, 5> m_SymbolViews; // indexed by TMemoryPlane

private:
    TVirtualStringTree &Tree(size_t plane) const;
    void BindTree(TMemoryPlane plane);
    void SelectSymbols(TMemoryPlane plane); // opens the dialog in which the user chooses the symbols
    void LoadEquRamSymbols();
    void FitColumns();

    TForm_MainWindow &m_Window;
};
