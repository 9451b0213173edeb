#pragma once

#include "ide/debugger/MemoryAccess.h"
#include "ide/variables/EQUWatchVirtualTreeView.h"

#include <array>

class TForm_MainWindow;
class TVirtualStringTree;

// The assembler's symbols with their values, plane by plane.
class TSymbolCommands {
public:
    explicit TSymbolCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // Of the open project: which symbols its user watches.
    void LoadWatchListsFromProject();
    void StoreWatchListsInProject(); // into the model only
    void RefreshEquWatchViews();     // a build has left other symbols
    void ClearEquWatchViews();
    void ShowMemory(); // after each stop, from the target's images

    std::array<TEQUWatchVirtualTreeView, 5> m_SymbolViews; // by TMemoryPlane

private:
    TVirtualStringTree &Tree(size_t plane) const;
    void BindTree(TMemoryPlane plane);
    void SelectSymbols(TMemoryPlane plane); // the user chooses what the view shows
    void LoadEquRamSymbols();
    void ShowWholeSymbols();

    TForm_MainWindow &m_Window;
};
