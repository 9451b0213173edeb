#include "ide/lcd/ui/PanelLibrary.h"

#include "ide/chip/ConfigObject.h"
#include "ide/debugger/RamImages.h"
#include "platform/controls/FocusKeeper.h"
#include "segmira/Segmira.h"

#include <QTimer>
#include <QWindow>

#include <algorithm>

TPanelLibrary::~TPanelLibrary() { delete m_pEditor; }

void TPanelLibrary::Open(bool visible) {
    m_pEditor = Orl8LCDeditor_CreateWindow(&m_Owner);
    if (m_pEditor && !visible) m_pEditor->hide();
}

void TPanelLibrary::SetProject(const TConfigObject &chip, const QString &) {
    m_LcdStart = chip.LCDStartAddress;
    LcdChipInfo info{};
    info.ChipId = uint32_t(chip.ICType);
    info.SegCount = int16_t(chip.SegMax);
    info.ComCount = int16_t(chip.ComMax);
    info.LcdRamStart = uint16_t(chip.LCDStartAddress);
    const QByteArray name = chip.ChipName.toLatin1().left(sizeof info.ChipName - 1);
    std::copy(name.begin(), name.end(), info.ChipName);
    Orl8LCDeditor_ChipInfo(&info);
}

void TPanelLibrary::OpenFile(const QString &path) { Orl8LCDeditor_OpenFile(path.toUtf8()); }

// Hides a window in such a way that show() creates a new native window in the same position.
static void DestroyNativeWindow(QWidget &window) {
    const QByteArray geometry = window.saveGeometry();
    window.hide();
    window.windowHandle()->destroy();
    window.restoreGeometry(geometry);
}

void TPanelLibrary::Show() {
    if (!m_pEditor) return;
    // GNOME does not unmap a minimized window, and does not restore it if the program asks for it.
    if (m_pEditor->isMinimized() && m_pEditor->windowHandle()->isExposed()) DestroyNativeWindow(*m_pEditor);
    m_pEditor->setWindowState(m_pEditor->windowState() & ~Qt::WindowMinimized);
    m_pEditor->show();
    // Raise the editor a little later. When the IDE starts, its main window appears at the same time, and
    // would otherwise cover the editor.
    QTimer::singleShot(0, m_pEditor, [editor = m_pEditor.data()] { RaiseWithoutFocus(*editor); });
}

void TPanelLibrary::Hide() {
    EndDebug(); // also after a pause, because a hidden editor is not informed when debugging ends
    if (m_pEditor && m_pEditor->isVisible()) m_pEditor->showMinimized();
}

void TPanelLibrary::Close() {
    // Clear m_pEditor last. While close() asks whether to save, IsOpen() must still return true, so that
    // TDialogRaiser keeps the question in front.
    if (m_pEditor) m_pEditor->close();
    m_pEditor = nullptr;
}

void TPanelLibrary::StartDebug() { Orl8LCDeditor_StartDebug(0); }
void TPanelLibrary::EndDebug() { Orl8LCDeditor_EndDebug(); }

void TPanelLibrary::ShowMemory(const TRamImages &images) {
    uint8_t memory[LcdMemorySize] = {}; // the library expects an array of this size
    const int start = std::clamp(m_LcdStart, 0, int(images.RPlane.size()));
    std::copy_n(images.RPlane.begin() + start, std::min(images.RPlane.size() - start, sizeof memory), memory);
    Orl8LCDeditor_UpdateLCDPanel(memory);
}
