#include "ide/variables/ui/VariableCommands.h"

#include "ide/build/BuildVariant.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/editor/ui/Editor.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/Variable.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/WatchVarDlg.h"
#include "platform/Dialogs.h"
#include "platform/controls/VirtualStringTree.h"

#include <QDropEvent>
#include <QFileInfo>
#include <QMimeData>
#include <QMouseEvent>

enum { NameRole = Qt::UserRole, KindRole };

namespace {

// Returns the kind of a name that the user has selected in this editor.
TWatchKind KindOf(const TSynEdit &source) {
    const auto *page = qobject_cast<const TEditor *>(&source);
    const QString extension = page ? ExtensionOf(page->GetFileName()).toLower() : QString();
    if (extension == ".asm") return TWatchKind::Symbol;
    return extension == ".c" || extension == ".h" ? TWatchKind::CExpression : TWatchKind::Undecided;
}

// Handles the mouse in the watch list. The user can drag a word from an editor to the list, which copies the
// word. A double-click below the rows has the same effect as a double-click on the last row, which is empty.
class TWatchListMouse : public QObject {
public:
    TWatchListMouse(QListWidget &list, std::function<void(const QString &, TWatchKind)> add)
        : QObject(&list), m_List(list), m_Add(std::move(add)) {
        list.setAcceptDrops(true);
        list.viewport()->installEventFilter(this);
    }

    bool eventFilter(QObject *, QEvent *event) override {
        const auto type = event->type();
        if (type == QEvent::MouseButtonDblClick &&
            !m_List.itemAt(static_cast<QMouseEvent &>(*event).position().toPoint())) {
            m_List.setCurrentRow(m_List.count() - 1);
            emit m_List.itemDoubleClicked(m_List.currentItem());
            return true;
        }
        if (type != QEvent::DragEnter && type != QEvent::DragMove && type != QEvent::Drop) return false;
        auto &drop = static_cast<QDropEvent &>(*event);
        const auto *editor = qobject_cast<TSynEdit *>(drop.source());
        drop.setDropAction(Qt::CopyAction);
        drop.setAccepted(editor);
        if (editor && type == QEvent::Drop) m_Add(drop.mimeData()->text(), KindOf(*editor));
        return true;
    }

private:
    QListWidget &m_List;
    std::function<void(const QString &, TWatchKind)> m_Add;
};

} // namespace

TVariableCommands::TVariableCommands(TForm_MainWindow &window) : m_Window(window) {}
TVariableCommands::~TVariableCommands() = default;

void TVariableCommands::BindCommands() {
    using T = TVariableCommands;
    TForm_MainWindow &w = m_Window;
    m_pCVariable = std::make_unique<TVariable>(w.VirtualStringTree_C_Variables->Nodes);

    w.Bind(w.EditWatch, this, &T::EditWatchClick);
    w.Bind(w.AddWatch, this, &T::AddWatchClick);
    w.Bind(w.InsertWatch, this, &T::InsertWatchClick);
    w.Bind(w.DeleteWatch, this, &T::DeleteWatchClick);
    w.Bind(w.PopupMenu_AddToWatch, this, &T::PopupMenu_AddToWatchClick);
    w.BindOpening(w.Watch_list, &QListWidget::itemDoubleClicked, this, &T::EditWatchClick);
    for (const auto &[key, item] :
         {std::pair(Qt::Key_Insert, w.InsertWatch), {Qt::Key_Delete, w.DeleteWatch}})
        QObject::connect(new QShortcut(key, w.Watch_list, nullptr, nullptr, Qt::WidgetShortcut),
                         &QShortcut::activated, item, &QAction::trigger);
    w.Watch_list->setContextMenuPolicy(Qt::ActionsContextMenu);
    w.Watch_list->addActions(w.PopupMenu_WatchList->actions());
    new TWatchListMouse(*w.Watch_list,
                        [this](const QString &name, TWatchKind kind) { AppendWatch(name, kind); });
    w.Watch_list->addItem(QString(""));
    UpdateWatchValues();
}

// ---- The C variables

void TVariableCommands::InitialVariables() {
    const TProjectManager &project = *m_Window.Current.Project;
    const TChipProperty &chip = *m_Window.Current.Chip;
    TFPlane fPlane;
    const auto planes = {chip.FPlane1.get(), chip.FPlane2.get(), chip.FPlane3.get(), chip.FPlane4.get()};
    std::transform(planes.begin(), planes.end(), fPlane.Banks.begin(), [](const TRegisterObject *plane) {
        return TFPlane::TBank{plane->StartAddress, plane->Size};
    });
    const auto image = [](auto &bytes, int size) {
        return std::span<const uint8_t>(bytes).first(std::clamp<size_t>(size, 0, bytes.size()));
    };
    const TRamImages &images = m_Window.Target->Images;
    m_pCVariable->SetPlanes(fPlane, image(images.FPlane, fPlane.Size()),
                            image(images.RPlane, chip.RPlane->Size));
    m_pCVariable->SetDoubleSize(project.m_PiccDOUBLE == "32" ? 4 : 3);
    m_pCVariable->SetIsPiccTable(UsesExternalCompiler(project));

    m_pCVariable->Clear();
    const QString table = LatestProduct(ProjectProduct(project.ProjectFile(), ".cfn"));
    const auto *debugger = m_Window.Debugger.get();
    if (QFileInfo::exists(table) &&
        !m_pCVariable->LoadFromFile(table, debugger ? debugger->GetLSTObject() : TLSTObject()))
        ShowMessageBox({}, "Load Fail : " + table);
    FitColumns();
}

// Makes the columns wide enough for their texts. Rows with file paths extend over all columns, so that the
// first column only has to be wide enough for the names of variables.
void TVariableCommands::FitColumns() {
    TVirtualStringTree &tree = *m_Window.VirtualStringTree_C_Variables;
    for (TVirtualNode *node = tree.Nodes.First(); node; node = node->Next())
        if (node->Data<DBG_WATCH_TREEDATA>().AddressText.isEmpty() && node->ChildCount())
            tree.setFirstColumnSpanned(node->Index(), tree.Nodes.IndexOf(node->Parent()), true);
    tree.WidenColumns();
}

void TVariableCommands::ClearVariables() {
    m_pCVariable->Clear();
    m_bHasValues = false;
    UpdateWatchValues();
}

void TVariableCommands::UpdateVariables(int address) {
    m_nAddress = address;
    m_bHasValues = true;
    m_pCVariable->UpdateDataText();
    UpdateWatchValues();
}

QStringList TVariableCommands::RamUsageReport() {
    const QString map = ProjectProduct(m_Window.Current.Project->ProjectFile(), ".mem");
    return m_pCVariable->ReportFPlaneUsage(m_Window.LastBuild.StartAddress, map);
}

QString TVariableCommands::ValueHint(const QString &expression, const TScope &scope) const {
    const QString name = expression.trimmed();
    const auto value = ValueInSource(name, scope, m_nAddress, *m_pCVariable, m_Window.Symbols->m_SymbolViews);
    return value ? name + ": " + *value : QString();
}

// ---- The watch list

int TVariableCommands::LastRow() const { return m_Window.Watch_list->count() - 1; }

QStringList TVariableCommands::WatchNames() const {
    QStringList names;
    for (int row = 0; row < LastRow(); ++row)
        names << m_Window.Watch_list->item(row)->data(NameRole).toString();
    return names;
}

void TVariableCommands::InitWatchList() {
    m_Window.Watch_list->clear();
    m_Window.Watch_list->addItem(QString(""));
    for (const QString &name : m_Window.Current.Project->m_CWatchVarList) // only C projects store names here
        AppendWatch(name, TWatchKind::CExpression);
    m_Window.Watch_list->setCurrentRow(-1);
    UpdateWatchValues();
}

void TVariableCommands::AppendWatch(const QString &name, TWatchKind kind) {
    SetWatch(LastRow(), true, name, kind);
}

void TVariableCommands::SetWatch(int row, bool isNew, const QString &name, TWatchKind kind) {
    const QString trimmed = name.simplified();
    if (trimmed.isEmpty() || trimmed == "0") return;
    QListWidget &list = *m_Window.Watch_list;
    if (isNew) list.insertItem(row, trimmed);
    list.item(row)->setData(NameRole, trimmed);
    list.item(row)->setData(KindRole, int(kind));
    list.setCurrentRow(row);
    UpdateWatchValues();
}

void TVariableCommands::UpdateWatchValues() {
    for (int row = 0; row < LastRow(); ++row) {
        QListWidgetItem &item = *m_Window.Watch_list->item(row);
        QString text = item.data(NameRole).toString();
        if (m_bHasValues)
            text += ": " + WatchValue(text, TWatchKind(item.data(KindRole).toInt()), m_nAddress,
                                      *m_pCVariable, m_Window.Symbols->m_SymbolViews)
                               .value_or("[Invalid variable]");
        item.setText(text);
    }
    for (QAction *item : {m_Window.EditWatch, m_Window.InsertWatch, m_Window.DeleteWatch})
        m_Window.SetItemEnabled(item, LastRow() > 0);
}

void TVariableCommands::AskWatch(int row, bool isNew) {
    const QListWidget &list = *m_Window.Watch_list;
    const QListWidgetItem *item = isNew ? nullptr : list.item(row);
    WatchVarDlg->SetTexts(item ? item->data(NameRole).toString() : QString(),
                          item ? item->text() : QString());
    // Keys that the user presses while the dialog is opening still reach the list. They may delete rows.
    const QPersistentModelIndex index = list.model()->index(row, 0);
    if (WatchVarDlg->ShowModal() != mrOk) return;
    SetWatch(index.isValid() ? index.row() : std::min(row, LastRow()), isNew || !index.isValid(),
             WatchVarDlg->GetText(), TWatchKind::Undecided);
}

void TVariableCommands::EditWatchClick() {
    const int row = m_Window.Watch_list->currentRow();
    if (row < 0 || row == LastRow()) return AddWatchClick();
    AskWatch(row, false);
}
void TVariableCommands::AddWatchClick() { AskWatch(LastRow(), true); }
void TVariableCommands::InsertWatchClick() {
    const int row = m_Window.Watch_list->currentRow();
    AskWatch(row < 0 ? LastRow() : row, true);
}

void TVariableCommands::DeleteWatchClick() {
    const int row = m_Window.Watch_list->currentRow();
    if (row < 0 || row >= LastRow()) return;
    delete m_Window.Watch_list->takeItem(row);
    // Selects the next watch, so that the user can delete several watches in succession.
    m_Window.Watch_list->setCurrentRow(std::max(std::min(row, LastRow() - 1), 0));
    UpdateWatchValues();
}

void TVariableCommands::PopupMenu_AddToWatchClick() {
    if (const TEditor *editor = m_Window.Pages.GetEditor())
        AppendWatch(editor->GetSelText(), KindOf(*editor));
}
