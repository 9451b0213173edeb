#include "segmira/Segmira.h"

#include "platform/controls/WindowDialogs.h"
#include "platform/controls/WindowMessages.h"
#include "segmira/EditorWindow.h"

#include <QCoreApplication>
#include <QPointer>

static TLcdState State;
static QPointer<TEditorWindow> Editor;

QWidget *Orl8LCDeditor_CreateWindow(QWidget *owner) {
    if (Editor) return Editor;
    InstallWindowDialogs();
    State.Chip.SegCount = 20;
    State.Chip.ComCount = 8;
    State.Chip.LcdRamStart = 0x20;
    State.Memory.fill(0);
    TLcdDataRequest request(State.Memory.data());
    if (owner) QCoreApplication::sendEvent(owner, &request);
    Editor = new TEditorWindow(State);
    QObject::connect(Editor, &TEditorWindow::Closed, [] {
        Editor.clear();
        State.IsDebugDisplay = false;
    });
    // Function keys control the IDE, even while the editor window has the keyboard focus.
    if (owner)
        QObject::connect(Editor, &TEditorWindow::FunctionKeyPressed, owner,
                         [owner](int key) { PressFunctionKey(*owner, key); });
    Editor->show();
    return Editor;
}

void Orl8LCDeditor_ChipInfo(const LcdChipInfo *chip) {
    State.Chip = *chip;
    State.Chip.ChipName[sizeof chip->ChipName - 1] = 0;
    if (Editor) Editor->ShowChip();
}

int Orl8LCDeditor_OpenFile(const char *path) {
    if (Editor) return Editor->OpenFile(QString::fromUtf8(path));
    ShowMessageBox({}, "Pattern file not find ?");
    return 0;
}

bool Orl8LCDeditor_IsModified() { return Editor && Editor->IsModified(); }

void Orl8LCDeditor_StartDebug(int mode) {
    State.IsDebugDisplay = true;
    if (Editor) Editor->ShowDebugDisplay(mode < 0);
}

void Orl8LCDeditor_UpdateLCDPanel(const uint8_t *lcdMemory) {
    std::copy_n(lcdMemory, UsedLcdMemory(State.Chip), State.Memory.begin());
    if (Editor) Editor->ShowMemory();
}

int Orl8LCDeditor_EndDebug() {
    State.IsDebugDisplay = false;
    if (Editor) Editor->EndDebugDisplay();
    return !!Editor;
}
