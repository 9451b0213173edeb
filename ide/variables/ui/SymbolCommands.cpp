#include "ide/variables/ui/SymbolCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/ui/EQUWatchSelectData.h"
#include "platform/controls/VirtualStringTree.h"

#include <QLineEdit>

TVirtualStringTree &TSymbolCommands::Tree(size_t plane) const {
    TVirtualStringTree *const trees[] = {
        m_Window.VirtualStringTree_ASM_F_Plane1, m_Window.VirtualStringTree_ASM_F_Plane2,
        m_Window.VirtualStringTree_ASM_F_Plane3, m_Window.VirtualStringTree_ASM_F_Plane4,
        m_Window.VirtualStringTree_ASM_R_Plane};
    return *trees[plane];
}

void TSymbolCommands::BindCommands() {
    for (size_t i = 0; i < m_SymbolViews.size(); ++i)
        BindTree(TMemoryPlane(i));
}

void TSymbolCommands::BindTree(TMemoryPlane plane) {
    using TView = TEQUWatchVirtualTreeView;
    TForm_MainWindow &w = m_Window;
    TVirtualStringTree &tree = Tree(size_t(plane));
    m_SymbolViews[size_t(plane)].SetVirtualStringTree(&tree.Nodes);
    tree.SetGridLines(true);
    tree.SetRowsMovable(true);
    tree.SetPopupMenu(w.PopupMenu_EQUWatch);
    w.BindColumn(w.PopupMenu_EQUWatch_Binary, tree, TView::BinColumn);
    w.BindColumn(w.PopupMenu_EQUWatch_Hexadecimal, tree, TView::HexColumn);
    w.BindColumn(w.PopupMenu_EQUWatch_Value, tree, TView::ValueColumn);

    QObject::connect(&tree, &TVirtualStringTree::DoubleClicked, &w, [this, plane] {
        RunGuarded("TEQUWatchVirtualTreeView::DoubleClick", [&] { SelectSymbols(plane); });
    });
    auto *remove = new QShortcut(Qt::Key_Delete, &tree, nullptr, nullptr, Qt::WidgetShortcut);
    QObject::connect(remove, &QShortcut::activated, &tree, [&tree] {
        if (tree.FocusedNode() && tree.SelectedNodes().size() == 1) tree.Nodes.Delete(tree.FocusedNode());
    });

    tree.FirstValueColumn = TView::BinColumn;
    tree.CanEdit = [&w](const TVirtualNode &, int column) {
        return column >= TView::BinColumn && w.Panels->PrepareEdit();
    };
    tree.OnCreateEditor = [](QWidget *parent, const TVirtualNode &node, int column) {
        auto *editor = new QLineEdit(parent);
        if (const auto limit = TView::EditLimit(node.Data<STRUCT_EQU_WATCH_DATA>(), column))
            editor->setMaxLength(*limit);
        return editor;
    };
    tree.Nodes.OnNewText = [&w, plane](TVirtualNode &node, int column, const QString &text) {
        if (!w.Panels->CanWrite()) return;
        const auto &symbol = node.Data<STRUCT_EQU_WATCH_DATA>();
        if (const auto bytes = TView::EditedBytes(symbol, column, text))
            w.Panels->WriteMemory(plane, symbol.ByteAddress, *bytes);
    };
}

void TSymbolCommands::SelectSymbols(TMemoryPlane plane) {
    TEQUWatchVirtualTreeView &view = m_SymbolViews[size_t(plane)];
    Form_EQUWatchSelectData->SetCodeDefinedList(view.DefinedTitles());
    Form_EQUWatchSelectData->SetSelectedList(view.WatchedTitles());
    if (Form_EQUWatchSelectData->ShowModal() != mrOk) return;
    view.ShowSelectedSymbols(Form_EQUWatchSelectData->SelectedList());
    view.UpdateValues();
}

void TSymbolCommands::LoadEquRamSymbols() {
    const TProjectManager &project = *m_Window.Current.Project;
    const TChipProperty &chip = *m_Window.Current.Chip;
    const TRegisterObject &f1 = *chip.FPlane1, &f2 = *chip.FPlane2, &f3 = *chip.FPlane3, &f4 = *chip.FPlane4;
    const int sizes[] = {f1.Size, f2.Size, f3.Size, f4.Size, chip.RPlane->Size};
    for (size_t i = 0; i < m_SymbolViews.size(); ++i) {
        const auto image = PlaneImage(m_Window.Target->Images, TMemoryPlane(i));
        m_SymbolViews[i].SetRamData(image.first(std::min<size_t>(sizes[i], image.size())));
    }

    const auto symbols = TEQUWatchVirtualTreeView::ReadSymbols(project.m_ProjectFolder, project.m_AsmFiles,
                                                               project.m_IncludeFiles);
    const bool fourBanks = f3.Size || f4.Size;
    for (int bank = 0; bank < 4; ++bank) {
        TEQUWatchVirtualTreeView &view = m_SymbolViews[bank];
        view.SetFPlaneBank01Range(f1.StartAddress, f1.Size, f2.StartAddress, f2.Size);
        view.SetFPlaneBank23Range(f3.StartAddress, f3.Size, f4.StartAddress, f4.Size);
        if (bank < 2 && !fourBanks)
            view.LoadSymbols(symbols, bank);
        else if (bank < 2 || sizes[bank])
            view.LoadSymbolsWithBanks(symbols, bank);
        else
            view.LoadSymbols({}, bank); // removes the symbols of the previous chip
    }
    m_SymbolViews[size_t(TMemoryPlane::R)].LoadSymbols(symbols, 2);
}

void TSymbolCommands::RefreshEquWatchViews() {
    LoadEquRamSymbols();
    for (TEQUWatchVirtualTreeView &view : m_SymbolViews)
        view.SyncWatchedSymbols();
    FitColumns();
}

// Makes the columns wide enough for values of four bytes. Arrays have longer values, which are cut off.
void TSymbolCommands::FitColumns() {
    constexpr int hexColumn = TEQUWatchVirtualTreeView::HexColumn;
    for (size_t i = 0; i < m_SymbolViews.size(); ++i) {
        TVirtualStringTree &tree = Tree(i);
        const auto widthOf = [&](int digits, char digit) { // including the margins of the cell
            return tree.fontMetrics().horizontalAdvance(QString(digits + 2, digit));
        };
        tree.WidenColumns(widthOf(32, '0'));
        // The values change later, and "D" is wider than other digits.
        tree.setColumnWidth(hexColumn, std::max(tree.columnWidth(hexColumn), widthOf(8, 'D')));
    }
}

void TSymbolCommands::ClearEquWatchViews() {
    for (TEQUWatchVirtualTreeView &view : m_SymbolViews) {
        view.LoadSymbols({}, 0);
        view.ShowSelectedSymbols({});
    }
}

void TSymbolCommands::ShowMemory() {
    for (TEQUWatchVirtualTreeView &view : m_SymbolViews)
        view.UpdateValues();
}

static QStringList TProjectManager::*const WatchLists[] = {
    &TProjectManager::m_FPlane1, &TProjectManager::m_FPlane2, &TProjectManager::m_FPlane3,
    &TProjectManager::m_FPlane4, &TProjectManager::m_RPlane};

void TSymbolCommands::StoreWatchListsInProject() {
    for (size_t i = 0; i < m_SymbolViews.size(); ++i) {
        const TEQUWatchVirtualTreeView &view = m_SymbolViews[i];
        // An empty list means all symbols, including those that the next build adds.
        (*m_Window.Current.Project).*WatchLists[i] = view.ShowsAll() ? QStringList() : view.GetWatchedNames();
    }
}

void TSymbolCommands::LoadWatchListsFromProject() {
    LoadEquRamSymbols();
    for (size_t i = 0; i < m_SymbolViews.size(); ++i) {
        const QStringList &names = (*m_Window.Current.Project).*WatchLists[i];
        TEQUWatchVirtualTreeView &view = m_SymbolViews[i];
        // If the project has been reloaded and the view already shows these names, its rows are kept. Unlike
        // the project, the rows also contain the source file of each symbol.
        if (names == view.GetWatchedNames())
            view.SyncWatchedSymbols();
        else
            view.ShowSelectedSymbols(names);
    }
    FitColumns();
}
