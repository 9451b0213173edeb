#include "ide/chip/ChipProperty.h"
#include "ide/shell/MainWindow.h"
#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"

// The LCD pattern editor shows the target's display while a program runs.
enum : unsigned {
    lcdStartDebug = ProgramMessage::User + 1,
    lcdEndDebug,
    lcdMemoryChanged,
};

static TProgramWindow LcdEditor() { return TProgramWindow::Find({}, "LCD Editor"); }

bool TDebugCommands::HasLcdView() const {
    const TChipProperty *chip = m_Window.m_pChipProperty.get();
    return chip && chip->Config->SegMax && chip->Config->ComMax && !m_Window.m_bUseLcdPanelLibrary;
}

void TDebugCommands::NotifyLcdEditor(unsigned message) {
    if (HasLcdView() && m_Window.MainMenu_ViewLCDEditor->isChecked()) LcdEditor().Post(message);
}

static bool IsDebugDisplayOn() {
    return DebugState == dsGo || DebugState == dsFreeRun || DebugState == dsSingleStep ||
           DebugState == dsStepOver || DebugState == dsRunToCursor;
}

void TDebugCommands::NotifyLcdEditorStartDebug() {
    if (IsDebugDisplayOn()) NotifyLcdEditor(lcdStartDebug);
}
void TDebugCommands::NotifyLcdEditorEndDebug() {
    if (IsDebugDisplayOn()) NotifyLcdEditor(lcdEndDebug);
}
void TDebugCommands::EndLcdDebugDisplay() { NotifyLcdEditor(lcdEndDebug); }

void TDebugCommands::ShowLcdMemory() {
    if (!HasLcdView()) return;
    const TProgramWindow editor = LcdEditor();
    if (!editor.IsValid()) return;
    constexpr int size = 256;
    static TSharedStruct<_ShareData> rPlane("shareRPlaneRameData"), fPlane("shareFPlaneRameData");
    rPlane.Write(m_RamImages.RPlane.data(), size);
    fPlane.Write(m_RamImages.FPlane.data(), size);
    editor.Post(lcdMemoryChanged, size);
}
