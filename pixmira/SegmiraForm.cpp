#include "pixmira/SegmiraForm.h"

#include "pixmira/AlignmentDlg.h"
#include "pixmira/DotMatrix.h"
#include "pixmira/LcdImage.h"
#include "pixmira/LcdItemList.h"
#include "pixmira/PatternBrowser.h"
#include "pixmira/PatternPanel.h"
#include "platform/Dialogs.h"
#include "platform/Guard.h"
#include "platform/controls/CloseGuard.h"
#include "platform/controls/Color.h"
#include "platform/controls/Timer.h"

#include <QActionGroup>
#include <QApplication>
#include <QClipboard>
#include <QCloseEvent>
#include <QComboBox>
#include <QDialog>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QMenuBar>
#include <QScopedValueRollback>
#include <QScreen>
#include <QScrollArea>
#include <QSplitter>
#include <QStatusBar>
#include <QStyle>
#include <QTableView>
#include <QToolBar>
#include <QWindow>

#include <algorithm>

TSegmiraForm::TSegmiraForm(const QString &programFolder)
    : LCDImage(new TLcdImage(m_Panel)), StrGrid_LCDList(new TLcdItemTable),
      PatternPanel(new TPatternPanel(programFolder)), m_ProgramFolder(programFolder),
      m_Server(LcdEditorClass, LcdEditorTitle,
               [this](unsigned message, auto value, auto &) { Receive(message, value); }),
      m_MessageTimer(new TTimer(this)), m_IdeWatch(new TTimer(this, 2000, true)),
      m_pItemList(new TLcdItemList(m_Panel)), m_pItemEditor(new TLcdItemEditor) {
    setWindowTitle(LcdEditorTitle);
    setWindowFlags(Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowCloseButtonHint | Qt::WindowStaysOnTopHint);
    MakeMenus();
    MakeToolBar();

    auto *area = new QScrollArea;
    area->setWidget(LCDImage);
    area->setWidgetResizable(true);
    auto *lower = new QWidget;
    auto *columns = new QHBoxLayout(lower);
    columns->setContentsMargins(4, 4, 4, 4);
    columns->addWidget(MakeItemList());
    columns->addWidget(PatternPanel, 1);
    auto *rows = new QSplitter(Qt::Vertical);
    rows->addWidget(area);
    rows->addWidget(lower);
    rows->setSizes({288, 260});
    setCentralWidget(rows);

    for (int i = 0; i < 3; ++i) {
        m_StatusPanels[i] = new QLabel;
        m_StatusPanels[i]->setTextFormat(Qt::PlainText);
        statusBar()->addWidget(m_StatusPanels[i], i == 2 ? 1 : 0); // the last one uses the remaining width
    }
    m_StatusPanels[0]->setFixedWidth(120);
    m_StatusPanels[1]->setFixedWidth(100);
    statusBar()->setSizeGripEnabled(false);
    const QRect room = screen()->availableGeometry();
    const int title = style()->pixelMetric(QStyle::PM_TitleBarHeight);
    // The window is centred without its title bar. So leave room for the title bar above it, and the same
    // room below it.
    setFixedSize(720, std::min(644, room.height() - 2 * title));
    move(room.center() - rect().center());

    m_pPatternBrowser = new TFrm_PatternBrowser(*this, *PatternPanel);
    m_pDotMatrix = new TFrm_DotMatrix(this);
    m_pAlignment = new TAlignmentDlg(this);
    connect(m_MessageTimer, &QTimer::timeout, this, &TSegmiraForm::HandleMessages);
    connect(m_IdeWatch, &QTimer::timeout, this, &TSegmiraForm::HandleIdeExit);
    qApp->installEventFilter(this);
    using T = TSegmiraForm;
    connect(LCDImage, &TLcdImage::Pressed, this, &T::LCDImageMouseDown);
    connect(LCDImage, &TLcdImage::Dragged, this, &T::LCDImageMouseMove);
    connect(LCDImage, &TLcdImage::Released, this, &T::LCDImageMouseUp);
    connect(LCDImage, &TLcdImage::PatternDropped, this, &T::LCDImageDragDrop);
    connect(PatternPanel, &TPatternPanel::FileLoaded, this, &T::PatternsLoaded);
    connect(QApplication::clipboard(), &QClipboard::dataChanged, this, &T::UpdatePasteState);
    ShowPanel();
    UpdatePasteState();
    OnGetChipInfo(); // the IDE may already have written the chip to the shared block
    // Clear the name until the IDE sends the chip of its project, so that the user can open panels for any
    // chip.
    m_ChipType.clear();
}

TSegmiraForm::~TSegmiraForm() {
    qApp->removeEventFilter(this);
    StrGrid_LCDList->setModel(nullptr); // otherwise an open cell would still write to the panel
}

void TSegmiraForm::LoadLcdConfigure() {
    const QString path = m_ProgramFolder + "LcdConfig.xml";
    if (!QFileInfo::exists(path))
        ShowMessageBox("Notice", "LCD configure File does not exist!");
    else if (!m_Config.LoadLcdConfigure(path))
        ShowMessageBox({}, "TConfigManager::LoadLcdConfigure");
}

// ---- Controls

QAction *TSegmiraForm::AddItem(const char *text, const char *icon, void (TSegmiraForm::*handler)(),
                               QKeySequence key) {
    auto *item = new QAction(QIcon::fromTheme(icon), text, this);
    item->setShortcut(key);
    connect(item, &QAction::triggered, this, [=, this] {
        RunGuarded("TSegmiraForm::" + item->text() + "Click", [&] { (this->*handler)(); });
    });
    return item;
}

void TSegmiraForm::MakeMenus() {
    using T = TSegmiraForm;
    New1 = AddItem("New", "document-new", &T::New1Click, QKeySequence::New);
    Open1 = AddItem("Open", "document-open", &T::Open1Click, QKeySequence::Open);
    Save1 = AddItem("Save", "document-save", &T::Save1Click, QKeySequence::Save);
    SaveAs1 = AddItem("Save As", "document-save-as", &T::SaveAs1Click);
    Edit_Cut = AddItem("Cut", "edit-cut", &T::Edit_CutClick, QKeySequence::Cut);
    Edit_Copy = AddItem("Copy", "edit-copy", &T::Edit_CopyClick, QKeySequence::Copy);
    Edit_Paste = AddItem("Paste", "edit-paste", &T::Edit_PasteClick, QKeySequence::Paste);
    DotMatrix_Menu = AddItem("Dot Matrix", "", &T::DotMatrix_MenuClick);
    Pop_Delete = AddItem("Delete", "edit-delete", &T::LcdItemDeleteClick);
    Align1 = AddItem("Align", "", &T::Align1Click);

    menuBar()->addMenu("File")->addActions({New1, Open1, Save1, SaveAs1});
    menuBar()->addMenu("Edit")->addActions({Edit_Cut, Edit_Copy, Edit_Paste, DotMatrix_Menu});
    PopupMenu_Edit = new QMenu(this);
    PopupMenu_Edit->addActions({Edit_Cut, Edit_Copy, Edit_Paste, Pop_Delete, DotMatrix_Menu, Align1});
}

void TSegmiraForm::MakeToolBar() {
    using T = TSegmiraForm;
    SpBut_Edit = AddItem("Edit Mode", "cursor-arrow", &T::SpBut_EditClick);
    SpBut_Select = AddItem("Select Mode", "select-rectangular", &T::SpBut_SelectClick);
    PatternBrowser = AddItem("Pattern Browser", "view-list-icons", &T::PatternBrowserClick);
    PatterEditor = AddItem("Pattern Editor", "draw-brush", &T::PatterEditorClick);
    auto *modes = new QActionGroup(this);
    for (QAction *mode : {SpBut_Edit, SpBut_Select}) {
        mode->setCheckable(true);
        modes->addAction(mode);
    }
    SpBut_Edit->setChecked(true);

    QToolBar *bar = addToolBar("Tools");
    bar->setMovable(false);
    bar->addActions({SpBut_Edit, SpBut_Select});
    bar->addSeparator();
    bar->addActions({PatternBrowser, PatterEditor});
    bar->addSeparator();
    const auto addField = [&](const char *name) {
        auto *field = new QLineEdit;
        field->setReadOnly(true);
        field->setFocusPolicy(Qt::NoFocus);
        field->setFixedWidth(40);
        field->setAccessibleName(name);
        bar->addWidget(new QLabel(QString(" %1 ").arg(name)));
        bar->addWidget(field);
        return field;
    };
    Tool_Com = addField("COM");
    Tool_Seg = addField("SEG");
}

QWidget *TSegmiraForm::MakeItemList() {
    QTableView &list = *StrGrid_LCDList;
    m_pItemList->setParent(this);
    m_pItemEditor->setParent(this);
    list.setAccessibleName("Segments");
    list.setModel(m_pItemList);
    list.setItemDelegate(m_pItemEditor);
    list.setEditTriggers(QTableView::CurrentChanged | QTableView::AnyKeyPressed);
    list.setSelectionMode(QTableView::SingleSelection);
    list.verticalHeader()->hide();
    list.verticalHeader()->setDefaultSectionSize(26);
    const int widths[LcdColumns] = {50, 58, 57, 60, 50};
    for (int column = 0; column < LcdColumns; ++column)
        list.setColumnWidth(column, widths[column]);
    list.setFixedWidth(50 + 58 + 57 + 60 + 50 + 24);

    const auto select = [this](const QModelIndex &cell) {
        if (!cell.isValid() || m_bUpdatingList) return;
        m_Panel.SelectItem(cell.row() + 1);
        ShowPanel();
    };
    connect(&list, &QTableView::pressed, this, [this, select](const QModelIndex &cell) {
        select(cell);
        OpenCell(cell);
    });
    connect(list.selectionModel(), &QItemSelectionModel::currentChanged, this, select);
    connect(m_pItemList, &TLcdItemList::Edited, this, &TSegmiraForm::ShowPanel);
    return &list;
}

// ---- What is shown

void TSegmiraForm::ShowPanel() {
    LCDImage->IsLit = nullptr;
    LCDImage->Refresh();
    {
        // If the current row is deleted, the table selects another one and opens its cell. Prevent that.
        const QScopedValueRollback updating(m_bUpdatingList, true);
        if (!m_Panel.CurrentItem()) StrGrid_LCDList->setCurrentIndex({});
        m_pItemList->Refresh();
    }
    const _LCD item = m_Panel.Store().GetLcdData(m_Panel.CurrentItem());
    const bool isItem = m_Panel.CurrentItem() > 0;
    Tool_Com->setText(isItem ? QString::number(item.Com) : QString());
    Tool_Seg->setText(isItem ? QString::number(item.Seg) : QString());
    UpdateCommands();
}

void TSegmiraForm::UpdateCommands() {
    const bool mayEdit = !m_bDebugging;
    LCDImage->setEnabled(mayEdit);
    StrGrid_LCDList->setEnabled(mayEdit);
    Edit_Cut->setEnabled(mayEdit && m_Panel.CanCopy());
    Edit_Copy->setEnabled(mayEdit && m_Panel.CanCopy());
    Edit_Paste->setEnabled(mayEdit && m_bItemsCopied);
    Pop_Delete->setEnabled(mayEdit && m_Panel.Store().GetCount() > 0);
    DotMatrix_Menu->setEnabled(mayEdit && PatternPanel->CurrentNumber() > 0);
    Align1->setEnabled(mayEdit && m_Panel.IsSelectMode());
}

// Opens the cell's editor. The table itself only does this when the current cell changes.
void TSegmiraForm::OpenCell(const QModelIndex &cell) {
    if (cell.column() != lcNo && !StrGrid_LCDList->isPersistentEditorOpen(cell)) StrGrid_LCDList->edit(cell);
}

void TSegmiraForm::ShowCurrentItem() {
    const QScopedValueRollback updating(m_bUpdatingList, true);
    if (const int number = m_Panel.CurrentItem()) {
        const QModelIndex cell = m_pItemList->index(number - 1, lcCom);
        StrGrid_LCDList->setCurrentIndex(cell);
        OpenCell(cell);
    }
}

// ---- The window

void TSegmiraForm::changeEvent(QEvent *event) {
    QMainWindow::changeEvent(event);
    if (event->type() == QEvent::PaletteChange) UseDesktopColors();
}

void TSegmiraForm::closeEvent(QCloseEvent *event) {
    const TCloseGuard guard(*this);
    event->setAccepted(SaveOrDiscardPanel());
    if (event->isAccepted()) emit Closed();
}

void TSegmiraForm::hideEvent(QHideEvent *event) {
    QMainWindow::hideEvent(event);
    m_pPatternBrowser->hide();
}

void TSegmiraForm::moveEvent(QMoveEvent *event) {
    QMainWindow::moveEvent(event);
    if (m_pPatternBrowser && m_pPatternBrowser->isVisible()) m_pPatternBrowser->Dock();
}

bool TSegmiraForm::eventFilter(QObject *watched, QEvent *event) {
    // While this window is hidden, its dialogs stay on top. Otherwise a click on the IDE would cover them.
    if (event->type() == QEvent::Show && isHidden())
        if (const auto *dialog = qobject_cast<QDialog *>(watched); dialog && dialog->windowHandle())
            dialog->windowHandle()->setFlag(Qt::WindowStaysOnTopHint);
    // Qt sends a key press to the control with the focus, and then to its parents. Handle it only once.
    if (event->type() == QEvent::KeyPress && watched == (focusWidget() ? focusWidget() : this) &&
        isActiveWindow() && !QApplication::activePopupWidget())
        return FormKeyDown(*static_cast<QKeyEvent *>(event));
    return QMainWindow::eventFilter(watched, event);
}

bool TSegmiraForm::FormKeyDown(const QKeyEvent &event) {
    const int key = event.key();
    // Only send function keys without Shift, Ctrl or Alt. In the IDE, Ctrl+F5 is a different command from F5,
    // but AltGr+F5 is the same.
    const bool isPlain = !(event.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier));
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12 && isPlain) SendKeyToIde(key - Qt::Key_F1 + 1);
    // While the user is typing in a text field, Delete and the clipboard keys apply to the text. But a click
    // on an item also opens the combo box of its COM line. As long as the whole text in this combo box is
    // selected, the user has not typed anything, and the keys apply to the item.
    const auto *combo = qobject_cast<QComboBox *>(focusWidget());
    const bool isTyping = combo ? combo->lineEdit()->selectedText() != combo->currentText()
                                : qobject_cast<QLineEdit *>(focusWidget()) != nullptr;
    const bool isEmptied = combo && combo->currentText().isEmpty(); // the user has deleted the last digit
    if (isTyping || isEmptied) return false;

    QAction *command = nullptr;
    if (event.matches(QKeySequence::Cut)) { // also Shift+Delete
        command = Edit_Cut;
        command->setEnabled(Pop_Delete->isEnabled()); // Copy disables Cut, but the key must remove the items
    } else if (key == Qt::Key_Delete)
        command = Pop_Delete;
    else if (event.matches(QKeySequence::Copy))
        command = Edit_Copy;
    else if (event.matches(QKeySequence::Paste) && m_bItemsCopied) // otherwise the cell pastes text
        command = Edit_Paste;
    if (!command) return false;
    command->trigger();
    return true;
}
