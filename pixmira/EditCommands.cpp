// Part of TSegmiraForm: the edit commands.
#include "pixmira/AlignmentDlg.h"
#include "pixmira/DotMatrix.h"
#include "pixmira/LcdImage.h"
#include "pixmira/LcdItemList.h"
#include "pixmira/PatternBrowser.h"
#include "pixmira/PatternPanel.h"
#include "pixmira/SegmiraForm.h"
#include "platform/Process.h"

#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QLabel>
#include <QMenu>
#include <QMimeData>

// ---- The mouse on the panel

void TSegmiraForm::ShowMousePosition(QPoint position) {
    m_StatusPanels[0]->setText(QString("X:%1 Y:%2").arg(position.x()).arg(position.y()));
}

void TSegmiraForm::LCDImageMouseDown(QPoint position, Qt::MouseButton button) {
    ShowMousePosition(position);
    const bool showsLastRun = LCDImage->IsLit != nullptr; // if so, a left click only restores the panel
    Patmap pattern;
    if (button == Qt::RightButton)
        m_Panel.Pick(position);
    else if (button == Qt::LeftButton && m_bDotMatrixPending)
        m_DotMatrixPosition = position;
    else if (button != Qt::LeftButton || showsLastRun)
        return ShowPanel();
    else
        m_Panel.Press(position, PatternPanel->GetCurrent(pattern) ? &pattern : nullptr);
    ShowPanel();
    ShowCurrentItem();
    if (button == Qt::RightButton) PopupMenu_Edit->popup(LCDImage->mapToGlobal(position));
}

void TSegmiraForm::LCDImageMouseMove(QPoint position) {
    ShowMousePosition(position);
    m_Panel.Drag(position);
    ShowPanel();
}

void TSegmiraForm::LCDImageMouseUp() {
    Patmap pattern;
    if (m_bDotMatrixPending && PatternPanel->GetCurrent(pattern))
        m_Panel.PlaceDotMatrix(m_DotMatrixPosition, pattern, m_DotMatrix);
    m_bDotMatrixPending = false;
    m_Panel.Release();
    ShowPanel();
}

void TSegmiraForm::LCDImageDragDrop(QPoint position) {
    Patmap pattern;
    if (PatternPanel->GetCurrent(pattern)) m_Panel.PlacePattern(position, pattern);
    ShowPanel();
}

void TSegmiraForm::SetSelectMode(bool on) {
    // Cancel a dot matrix that has not been placed yet. Otherwise, the next click would place it on top of
    // the items that the user wants to select.
    if (on) m_bDotMatrixPending = false;
    m_Panel.SetSelectMode(on);
    (on ? SpBut_Select : SpBut_Edit)->setChecked(true);
    ShowPanel();
}

// ---- Menus

void TSegmiraForm::LcdItemDeleteClick() {
    m_pItemEditor->Close();
    m_Panel.Delete();
    ShowPanel();
}

static const char ClipboardFormat[] = "OrlIceLcdPat";

// Remembers whether the clipboard contains items. UpdateCommands() needs this information at each mouse move,
// and it would take too long to ask the program that owns the clipboard each time.
void TSegmiraForm::UpdatePasteState() {
    const QMimeData *data = QApplication::clipboard()->mimeData();
    m_bItemsCopied = data && data->hasFormat(ClipboardFormat);
    UpdateCommands();
}

static void ToClipboard(const QByteArray &items) {
    if (items.isEmpty()) return;
    auto *data = new QMimeData; // the clipboard takes ownership of it
    data->setData(ClipboardFormat, items);
    QApplication::clipboard()->setMimeData(data);
}

void TSegmiraForm::Edit_CopyClick() {
    ToClipboard(m_Panel.Copy());
    ShowPanel();
}

void TSegmiraForm::Edit_CutClick() {
    m_pItemEditor->Close();
    ToClipboard(m_Panel.Cut());
    ShowPanel();
}

void TSegmiraForm::Edit_PasteClick() {
    const QMimeData *data = QApplication::clipboard()->mimeData();
    // In select mode, the user can move all pasted items together.
    if (data && m_Panel.Paste(data->data(ClipboardFormat))) SetSelectMode(true);
}

void TSegmiraForm::DotMatrix_MenuClick() {
    m_pDotMatrix->SetCounts(m_ComCount, m_SegCount);
    if (m_pDotMatrix->ShowModal() != mrOk) return;
    m_DotMatrix = m_pDotMatrix->GetValues();
    m_bDotMatrixPending = true;
    ShowPanel();
}

void TSegmiraForm::Align1Click() {
    if (m_Panel.Store().GetSelect().empty() || m_pAlignment->ShowModal() != mrOk) return;
    m_Panel.Align(m_pAlignment->Horizontal(), m_pAlignment->Vertical());
    ShowPanel();
}

// ---- Patterns

void TSegmiraForm::PatternsLoaded() {
    m_pPatternBrowser->hide();
    UpdateCommands();
}

void TSegmiraForm::PatternBrowserClick() {
    if (!PatternPanel->CurrentNumber() || m_pPatternBrowser->isVisible()) return m_pPatternBrowser->hide();
    m_pPatternBrowser->Dock();
    m_pPatternBrowser->show();
    m_pPatternBrowser->ShowPatterns();
}

// Starts the editor for pattern files, a separate program. From then on, this window no longer stays on top,
// because it would cover the pattern editor.
void TSegmiraForm::PatterEditorClick() {
    const QString folder = m_ProgramFolder + "lib";
    if (!StartProgram(FindProgram(folder, "patsmith.exe"), {})) {
        ShowMessageBox("Notice",
                       QString("The pattern editor could not be started.\nPlease check that the program "
                               "patsmith is in this folder:\n%1")
                           .arg(QDir::toNativeSeparators(folder)));
        return;
    }
    const QPoint position = pos();
    setWindowFlag(Qt::WindowStaysOnTopHint, false); // Qt also hides the window
    move(position);
    show();
}
