// Part of TEditorWindow: the menus, the tool bars and the edit commands.
#include "platform/Paths.h"
#include "platform/Process.h"
#include "platform/ProgramLink.h"
#include "segmira/EditorWindow.h"
#include "segmira/GridWindow.h"

#include <QActionGroup>
#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QLabel>
#include <QMenu>
#include <QMenuBar>
#include <QMimeData>
#include <QToolBar>

// Returns a menu item's text without "&", and without the number that the items of the popup menu have.
// Example: "&1. Add Component" becomes "Add Component".
static QString ToolTip(const QString &text) {
    return text.mid(2).startsWith(". ") ? text.mid(4) : QString(text).remove('&');
}

QAction *TEditorWindow::Command(const char *text, const char *icon, void (TEditorWindow::*run)(),
                                QKeySequence shortcut) {
    auto *action = new QAction(QIcon::fromTheme(icon), text, this);
    action->setToolTip(ToolTip(text));
    action->setShortcut(shortcut);
    connect(action, &QAction::triggered, this, run);
    return action;
}

QAction *TEditorWindow::ModeCommand(const char *text, const char *icon, TEditMode mode) {
    auto *action = new QAction(QIcon::fromTheme(icon), text, this);
    action->setToolTip(ToolTip(text));
    action->setCheckable(true);
    connect(action, &QAction::triggered, this, [=, this] { SetMode(mode); });
    return m_Modes[mode] = action;
}

void TEditorWindow::CreateCommands() {
    using T = TEditorWindow;
    m_pCopy = Command("&Copy", "edit-copy", &T::Copy);
    m_pCut = Command("Cu&t", "edit-cut", &T::Cut);
    m_pPaste = Command("&Paste", "edit-paste", &T::Paste);
    m_pUndo = Command("&Undo", "edit-undo", &T::Undo);
    m_pRedo = Command("&Redo", "edit-redo", &T::Redo);

    m_pShowAttributes = new QAction(QIcon::fromTheme("document-properties"), "LCD attribute dialog", this);
    m_pShowAttributes->setCheckable(true);
    m_pShowAttributes->setChecked(true);
    connect(m_pShowAttributes, &QAction::toggled, m_pAttributes, &QWidget::setVisible);
    connect(m_pAttributes, &TAttributeWindow::Hidden, m_pShowAttributes,
            [this] { m_pShowAttributes->setChecked(false); });

    const QList<QAction *> files = FileCommands(), modes = ModeCommands(), grid = GridCommands();
    CreateMenus(files, modes, grid);
    CreateToolBars(files, modes, grid);
    m_pAttributes->addActions(files); // their shortcuts also work in the attribute window

    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, &T::UpdatePasteState);
    UpdatePasteState();
    SetMode(TEditMode::AddComponent);
}

QList<QAction *> TEditorWindow::FileCommands() {
    using T = TEditorWindow;
    auto *create = Command("&New", "document-new", &T::New, QKeySequence::New);
    auto *open = Command("&Open...", "document-open", &T::Open, QKeySequence::Open);
    m_pSave = Command("&Save", "document-save", &T::Save, QKeySequence::Save);
    m_pSaveAs = Command("Save &As...", "document-save-as", &T::SaveAsNewFile);
    create->setToolTip("New File");
    open->setToolTip("Open File...");
    m_pSave->setToolTip("Save File");
    m_pSaveAs->setToolTip("Save File As...");
    return {create, open, m_pSave, m_pSaveAs};
}

QList<QAction *> TEditorWindow::ModeCommands() {
    const QList<QAction *> modes{
        ModeCommand("&1. Add Component", "list-add", TEditMode::AddComponent),
        ModeCommand("&2. Query Attribute", "edit-select", TEditMode::QueryAttribute),
        ModeCommand("&3. Select Pattern", "select-rectangular", TEditMode::SelectPattern)};
    auto *group = new QActionGroup(this);
    for (QAction *mode : modes)
        group->addAction(mode);
    return modes;
}

QList<QAction *> TEditorWindow::GridCommands() {
    auto *show = new QAction(QIcon::fromTheme("view-grid"), "&4. Display grid", this);
    show->setToolTip(ToolTip(show->text()));
    show->setCheckable(true);
    connect(show, &QAction::toggled, m_pView, &TPanelView::ShowGrid);
    return {show, Command("&5. Set Grid...", "configure", &TEditorWindow::SetGrid)};
}

void TEditorWindow::CreateMenus(const QList<QAction *> &files, const QList<QAction *> &modes,
                                const QList<QAction *> &grid) {
    menuBar()->addMenu("&File")->addActions(files);
    QMenu *edit = menuBar()->addMenu("&Edit");
    edit->addActions({m_pCopy, m_pCut, m_pPaste, m_pUndo, m_pRedo});

    auto *popup = new QMenu(this);
    popup->addActions(modes);
    popup->addSeparator();
    popup->addActions(grid);
    connect(m_pView, &TPanelView::MenuRequested, this, [=, this](QPoint point) {
        (m_pView->Mode() == TEditMode::SelectPattern ? edit : popup)->popup(point);
    });
    setContextMenuPolicy(Qt::NoContextMenu); // with Qt's own menu, the user could hide the tool bars
}

void TEditorWindow::CreateToolBars(const QList<QAction *> &files, const QList<QAction *> &modes,
                                   const QList<QAction *> &grid) {
    QToolBar *commands = addToolBar("Commands"), *bar = addToolBar("Files");
    commands->addActions(modes);
    commands->addSeparator();
    commands->addActions(grid);
    commands->addActions(
        {m_pShowAttributes, Command("LCD Pattern Editor", "draw-brush", &TEditorWindow::EditPatterns)});
    bar->addActions(files);
    bar->addSeparator();
    bar->addActions({m_pCut, m_pCopy, m_pPaste, m_pUndo, m_pRedo});
    commands->setMovable(false);
    bar->setMovable(false);

    auto *strip = new QWidget;
    strip->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    strip->setPalette(QColor(0, 192, 0));
    strip->setAutoFillBackground(true);
    bar->addWidget(strip);
}

// Remembers whether the clipboard contains a picture. UpdateCommands() needs this information at each mouse
// move, and it would take too long to ask the program that owns the clipboard each time.
void TEditorWindow::UpdatePasteState() {
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    m_bPictureCopied = copied && copied->hasImage();
    UpdateCommands();
}

void TEditorWindow::UpdateCommands() {
    const bool isEditing = !m_pView->IsDebugDisplay(), hasPanel = !m_Editor.Panel.Components.empty();
    const bool isSelecting = isEditing && m_pView->Mode() == TEditMode::SelectPattern;
    const bool hasBlock = isSelecting && m_Editor.HasBlock();
    m_pAttributes->EnableLines(isEditing && !hasBlock); // the selected component may be outside of the block
    m_pSave->setEnabled(hasPanel && m_Editor.IsModified);
    m_pSaveAs->setEnabled(hasPanel);
    m_pCopy->setEnabled(hasBlock);
    m_pCut->setEnabled(hasBlock);
    const bool isAdding = m_pView->Mode() == TEditMode::AddComponent;
    m_pPaste->setEnabled(isEditing && (isAdding ? m_bPictureCopied : m_Editor.CanPaste()));
    m_pUndo->setEnabled(isSelecting && m_Editor.CanUndo());
    m_pRedo->setEnabled(isSelecting && m_Editor.CanRedo());
}

void TEditorWindow::ShowPanel() {
    m_pView->update();
    ShowLines();
    UpdateCommands();
}

void TEditorWindow::SetMode(TEditMode mode) {
    if (mode != m_pView->Mode()) m_Editor.EndBlock();
    m_Modes[mode]->setChecked(true);
    m_pView->SetMode(mode);
    UpdateCommands();
}

void TEditorWindow::SetGrid() {
    TGridWindow window(m_Editor.Grid);
    if (window.ShowModal() != mrOk) return;
    m_Editor.Grid = window.Grid();
    m_pView->update();
}

// Starts the editor for pattern files, a separate program. If it is already running, brings it to the front.
void TEditorWindow::EditPatterns() {
    const TProgramWindow running = TProgramWindow::Find("LCD_MEMMAP_EDITOR", {});
    if (running.Post(ProgramMessage::Restore) && running.Post(ProgramMessage::BringToFront)) return;
    if (!StartProgram(FindProgram(ProgramFolder(), "patsmith.exe"), {}))
        ShowMessageBox("Notice",
                       QString("The pattern editor could not be started.\nPlease check that the program "
                               "patsmith is in this folder:\n%1")
                           .arg(QDir::toNativeSeparators(ProgramFolder())));
}

// ---- Blocks

void TEditorWindow::Copy() {
    m_Editor.CopyBlock();
    UpdateCommands();
}

void TEditorWindow::Cut() {
    m_Editor.CutBlock();
    ShowPanel();
}

void TEditorWindow::Paste() {
    if (m_pView->Mode() == TEditMode::AddComponent)
        return PlacePicture({1, 1}, [this] { return AddClipboardPicture(); });
    switch (m_Editor.PasteBlock()) {
    case TPanelEditor::Pasted:
        m_Modes[TEditMode::SelectPattern]->setChecked(true); // in this mode, the user can move the block
        m_pView->SetMode(TEditMode::SelectPattern);
        m_pView->setFocus();
        break;
    case TPanelEditor::Duplicate:
        m_pStatus->setText("Duplicate");
        QApplication::beep();
        break;
    case TPanelEditor::TooMany:
        TDialogs::Current().ShowMessageBox(TooManyComponents());
        break;
    case TPanelEditor::Nothing:
        break;
    }
    ShowPanel();
}

void TEditorWindow::Undo() {
    m_Editor.Undo();
    ShowPanel();
}

void TEditorWindow::Redo() {
    m_Editor.Redo();
    ShowPanel();
}
