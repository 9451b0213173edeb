#include "segmira/EditorWindow.h"

#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/controls/FocusKeeper.h"
#include "platform/controls/KeyPause.h"
#include "segmira/PanelFiles.h"

#include <QBuffer>
#include <QClipboard>
#include <QCloseEvent>
#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QPainter>
#include <QScreen>
#include <QStatusBar>
#include <QTimer>
#include <QWindow>

// If there is a message, shows it and returns true.
static bool ShowError(const std::optional<TMessageBox> &error) {
    if (error) TDialogs::Current().ShowMessageBox(*error);
    return error.has_value();
}

TEditorWindow::TEditorWindow(TLcdState &state)
    : m_State(state), m_pView(new TPanelView(m_Editor)),
      m_pAttributes(new TAttributeWindow(this, m_Settings)), m_pStatus(new QLabel) {
    setWindowFlags(Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowMinMaxButtonsHint);
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_QuitOnClose, false);
    setAttribute(Qt::WA_ShowWithoutActivating); // the IDE keeps the keyboard focus
    setCentralWidget(m_pView);
    statusBar()->addWidget(m_pStatus, 3);
    statusBar()->addWidget(new QLabel, 1);
    CreateCommands();
    installEventFilter(this);
    m_pAttributes->installEventFilter(this);

    connect(m_pView, &TPanelView::Status, m_pStatus, &QLabel::setText);
    connect(m_pView, &TPanelView::Selected, this, &TEditorWindow::ShowLines);
    connect(m_pView, &TPanelView::PlaceRequested, this, &TEditorWindow::Place);
    connect(m_pView, &TPanelView::Edited, this, &TEditorWindow::UpdateCommands);
    connect(m_pView, &TPanelView::AttributesRequested, m_pAttributes, &TAttributeWindow::EditLines);
    connect(m_pAttributes, &TAttributeWindow::PatternFileRequested, this, &TEditorWindow::ChoosePatternFile);
    connect(m_pAttributes, &TAttributeWindow::PatternChosen, this,
            [this](int pattern) { m_Editor.CurrentPattern = pattern; });
    connect(m_pAttributes, &TAttributeWindow::LinesEdited, this, [this](int seg, int com) {
        m_Editor.SetLines(seg, com);
        UpdateCommands();
    });

    const QScreen &screen = *QGuiApplication::primaryScreen();
    const QRect stored = m_Settings.Window, all = screen.virtualGeometry(), room = screen.availableGeometry();
    if (stored.isValid() && stored.intersects(all)) { // the monitor may have been disconnected
        move(stored.topLeft());
        resize(std::min(stored.right(), all.right()) - stored.left() + 1,
               std::min(stored.bottom(), all.bottom()) - stored.top() + 1);
    } else { // the position at the right edge does not cover the IDE's menus and tool bars
        resize(std::min(800, room.width()), std::min(520, room.height()));
        move(room.right() - width(), std::min(room.top() + 100, room.bottom() - height()));
    }
    LoadPatterns(m_Settings.PatternFile, false);
    ShowChip();
    ShowTitle();
    ShowLines();
}

void TEditorWindow::ShowTitle() {
    const QString name = m_Path.isEmpty() ? "UnName" : QDir::toNativeSeparators(m_Path);
    setWindowTitle("LCD Panel Editor -- " + name);
}

void TEditorWindow::ShowLines() { m_pAttributes->ShowLines(m_Editor.Seg, m_Editor.Com); }

void TEditorWindow::ShowChip() { m_pAttributes->SetChip(m_State.Chip, m_State.Memory); }

void TEditorWindow::showEvent(QShowEvent *event) {
    QMainWindow::showEvent(event);
    if (event->spontaneous()) return;
    // Open the attribute window a little later. Desktops only keep it in front of the editor window if the
    // editor window became visible first.
    QTimer::singleShot(0, m_pAttributes,
                       [this] { m_pAttributes->setVisible(isVisible() && m_pShowAttributes->isChecked()); });
}

void TEditorWindow::hideEvent(QHideEvent *event) {
    QMainWindow::hideEvent(event);
    if (event->spontaneous()) return;
    // Block the signal Hidden(), so that the menu item of the attribute window stays checked. showEvent()
    // then opens the attribute window again.
    const QSignalBlocker blocker(m_pAttributes);
    m_pAttributes->hide();
}

void TEditorWindow::closeEvent(QCloseEvent *event) {
    event->setAccepted(!event->spontaneous());
    if (!event->isAccepted()) return;
    SaveOrDiscardPanel(false);
    if (!isMinimized()) {
        m_Settings.Window = {pos(), size()};
        m_Settings.StoreWindow();
    }
    m_pAttributes->StoreColumnWidths();
    emit Closed();
}

bool TEditorWindow::eventFilter(QObject *, QEvent *event) {
    if (event->type() != QEvent::KeyPress) return false;
    const int key = static_cast<QKeyEvent *>(event)->keyCombination().toCombined();
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12) emit FunctionKeyPressed(112 + key - Qt::Key_F1);
    return false;
}

// ---- Files

static const QString Filter = "LCD files (*.lcd)";

bool TEditorWindow::CheckLcdChip() const {
    const LcdChipInfo &chip = m_State.Chip;
    if (chip.SegCount > 0 && *chip.ChipName) return true;
    ShowMessageBox(" ", QString("Chip %1 NO Support LCD function !").arg(chip.ChipName));
    return false;
}

// Call this after a panel has been read from the path or written to it.
void TEditorWindow::SetPath(const QString &path) {
    m_Path = path;
    m_OnDisk = ReadFile(path).value_or(QByteArray());
    m_Folder = FolderOf(path);
    ShowTitle();
}

void TEditorWindow::New() {
    if (m_State.Chip.SegCount < 1 || !SaveOrDiscardPanel(true)) return;
    m_Editor.Replace({});
    m_Path.clear();
    ShowTitle();
    EndDebugDisplay();
    SetMode(TEditMode::AddComponent);
}

void TEditorWindow::Open() {
    const QString path = AskForFile({.Folder = m_Folder, .Name = FileNameOf(m_Path), .Filters = Filter});
    if (ExtensionOf(path).toUpper() == ".LCD") OpenFile(path);
}

bool TEditorWindow::OpenFile(const QString &path) {
    if (!CheckLcdChip()) return false;
    if (m_Editor.Patterns.empty()) {
        ShowMessageBox({}, "Pattern file not find ?");
        return false;
    }
    TPanel panel;
    const auto read = [&] { return ReadPanel(path, m_State.Chip, m_Editor.Patterns.size(), panel); };
    if (path.isEmpty() || ShowError(read())) return false;
    if (!SaveOrDiscardPanel(true)) return true;
    if (ShowError(read())) return false; // again, because the user may just have saved this file
    m_Editor.Replace(std::move(panel));
    SetPath(path);
    ShowLines();
    SetMode(TEditMode::QueryAttribute);
    if (m_State.IsDebugDisplay) {
        ComputeLitSegments();
        ShowDebugDisplay(false);
    }
    if (!WereSavedTogether(path, m_Editor.Panel))
        ShowMessageBox(QDir::toNativeSeparators(path),
                       "The files of this panel do not match, or one of them "
                       "is missing.\nPlease check the panel before you save it.");
    return true;
}

bool TEditorWindow::ConfirmOverwrite(const QString &path, const QString &question) {
    return TDialogs::Current().ShowMessageBox(
               {QDir::toNativeSeparators(path), question, {mrYes, mrNo}, PauseHint}) == mrYes;
}

bool TEditorWindow::SaveAs(QString path) {
    if (m_Editor.Panel.Components.empty()) return false;
    if (const auto content = ReadFile(path); content && *content != m_OnDisk)
        if (!ConfirmOverwrite(path, "Another program has changed this file. Do you want to overwrite it?"))
            path.clear();
    const auto confirmOther = [&] {
        const QString other = OtherFileToReplace(path);
        return other.isEmpty() ||
               ConfirmOverwrite(other, "This file does not belong to a panel. Do you want to overwrite it?");
    };
    if (!path.isEmpty() && !confirmOther()) path.clear();
    while (path.isEmpty()) {
        path = AskForFile({.Folder = m_Folder, .Filters = Filter, .Kind = TFileQuestion::SaveFile});
        if (path.isEmpty()) return false;
        path = PanelFileName(path);
        const bool isConfirmed =
            !QFileInfo::exists(path) || ConfirmOverwrite(path, "Dose exists, Overwrite ?");
        if (!isConfirmed || !confirmOther()) path.clear();
    }
    m_Editor.Panel.Sort();
    if (ShowError(WritePanel(path, m_State.Chip, m_Editor.Panel))) return false;
    SetPath(path);
    m_Editor.IsModified = false;
    UpdateCommands();
    return true;
}

bool TEditorWindow::SaveOrDiscardPanel(bool mayCancel) {
    while (IsModified()) {
        const QString name = m_Path.isEmpty() ? "Untitled file" : QDir::toNativeSeparators(m_Path);
        const int answer = TDialogs::Current().ShowMessageBox(
            {"Save LCD Panel", name + "\nhas not been saved.\nSave file before closing ?",
             mayCancel ? QList<int>{mrYes, mrNo, mrCancel} : QList<int>{mrYes, mrNo}, PauseHint});
        if (answer == mrNo) return true;
        const bool isSaved = answer == mrYes && SaveAs(m_Path);
        if (!isSaved && mayCancel) return false;
    }
    return true;
}

// ---- Patterns and pictures

void TEditorWindow::LoadPatterns(const QString &path, bool isChosen) {
    TPatternFile file = ReadPatternFile(path);
    ShowError(file.Error);
    if (isChosen) {
        if (!file.HasHeader) return;
        m_Settings.PatternFile = path;
        m_Settings.StorePatternFile();
    }
    m_Editor.Patterns = std::move(file.Patterns);
    m_pAttributes->ShowPatterns(m_Editor.Patterns, m_Editor.CurrentPattern);
    m_pView->update();
}

void TEditorWindow::ChoosePatternFile() {
    const QString path = AskForFile({.Folder = FolderOf(m_Settings.PatternFile),
                                     .Name = FileNameOf(m_Settings.PatternFile),
                                     .Filters = "Pattern Files (*.pat)"});
    if (!path.isEmpty()) LoadPatterns(path, true);
}

int TEditorWindow::AddPatternPicture() {
    const auto &patterns = m_Editor.Patterns;
    const size_t current = m_Editor.CurrentPattern;
    if (current >= patterns.size() || patterns[current].Size.isEmpty()) return -1;
    return m_Editor.Panel.Pictures.Add(TPicture::FromPattern, PatternBitmap(patterns[current]));
}

int TEditorWindow::AddFilePicture() {
    const QString path = AskForFile({.Filters = "Bitmap Files (*.bmp)"});
    if (path.isEmpty()) return -1;
    const QByteArray bitmap = ReadFile(path).value_or(QByteArray());
    const int picture = m_Editor.Panel.Pictures.Add(TPicture::FromFile, bitmap);
    if (!picture)
        ShowMessageBox(" ", QString("%1, %2").arg(TPicture::StoredLength(bitmap)).arg(bitmap.size()));
    return picture;
}

int TEditorWindow::AddClipboardPicture() {
    QImage image = QGuiApplication::clipboard()->image();
    if (image.isNull()) return -1;
    if (image.hasAlphaChannel()) { // transparent pixels would become black in a .bmp file
        QImage onWhite(image.size(), QImage::Format_RGB32);
        onWhite.fill(Qt::white);
        QPainter(&onWhite).drawImage(0, 0, image);
        image = onWhite;
    }
    QByteArray bitmap;
    QBuffer buffer(&bitmap);
    image.save(&buffer, "BMP");
    return m_Editor.Panel.Pictures.Add(TPicture::FromFile, bitmap);
}

void TEditorWindow::Place(QPoint point) {
    PlacePicture(
        point, [this] { return m_pAttributes->WantsBitmapFile() ? AddFilePicture() : AddPatternPicture(); });
}

// Places a component if there is room for it. Only in this case, calls addPicture(), which adds the
// component's picture and returns the same values as AddPatternPicture().
void TEditorWindow::PlacePicture(QPoint point, const std::function<int()> &addPicture) {
    const TPanelEditor::TRoom room = m_Editor.FindRoom(point);
    if (room == TPanelEditor::Full) ShowError(TooManyComponents());
    if (room == TPanelEditor::Overlap) m_pStatus->setText("PATTERNS CAN'T OVERLAP");
    if (room != TPanelEditor::Free) return;
    if (const int picture = addPicture(); picture >= 0) m_Editor.Add(point, picture);
    m_pView->update();
    UpdateCommands();
}

// ---- The debug display

void TEditorWindow::ComputeLitSegments() {
    for (PanelComponent &component : m_Editor.Panel.Components) {
        const bool isLit = IsSegmentLit(m_State.Chip, m_State.Memory, component.Seg, component.Com);
        if (component.IsLit == isLit) continue;
        component.IsLit = isLit;
        m_pView->UpdateComponent(component);
    }
}

// Changes the flag of the QWindow, because QWidget::setWindowFlag() would hide the window for a moment.
static void StayOnTop(QWidget &window, bool on) {
    if (QWindow *handle = window.windowHandle()) handle->setFlag(Qt::WindowStaysOnTopHint, on);
}

// An empty panel does not get a debug display, so the user can still draw it.
void TEditorWindow::ShowDebugDisplay(bool recompute) {
    if (m_pView->IsDebugDisplay() || m_Editor.Panel.Components.empty()) return;
    m_Editor.EndBlock();
    m_Editor.Panel.Sort();
    if (recompute) ComputeLitSegments();
    m_pView->SetDebugDisplay(true);
    UpdateCommands();
    StayOnTop(*this, true);
}

void TEditorWindow::ShowMemory() {
    ComputeLitSegments();
    m_pAttributes->ShowMemory(m_State.Memory);
}

void TEditorWindow::EndDebugDisplay() {
    if (!m_pView->IsDebugDisplay()) return;
    m_pView->SetDebugDisplay(false);
    UpdateCommands();
    StayOnTop(*this, false);
    RaiseWithoutFocus(*this); // otherwise, the active window would now cover the LCD editor
}
