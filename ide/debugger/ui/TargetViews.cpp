#include "ide/debugger/ui/TargetViews.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/VariableCommands.h"

void TTargetViews::BindCommands() {
    m_Window.Bind(m_Window.Timer_DebugStatusDisplay, &QTimer::timeout, this,
                  &TTargetViews::Timer_DebugStatusDisplayTimer);
}

void TTargetViews::ShowProgram() {
    TProjectManager &project = *m_Window.Current.Project;
    const TChipProperty &chip = *m_Window.Current.Chip;
    m_Window.Target->m_bStackWarningDeclined = false;
    if (project.m_ChipSize <= 0 || project.m_ChipSize > 0x8001) project.m_ChipSize = chip.RomSize;
    if (chip.RomSize <= 16384)
        m_Window.Variables->InitialVariables();
    else
        m_Window.ShowOutputLine("C variables are not shown for chips with more than 16384 words of ROM.");
    GetDeviceStatus();
    // Do not move the caret, because the user may already be typing again after a build.
    m_Window.Source->ShowExecutionLine(m_Window.Target->Registers.PC, false);
    m_Window.Lcd->EndLcdDebugDisplay();
    ShowVariables();
}

void TTargetViews::ShowVariables() {
    const TProjectManager &project = *m_Window.Current.Project;
    const bool isAssembler = project.m_Compiler == "ASM";
    const QStringList report = isAssembler ? QStringList() : m_Window.Variables->RamUsageReport();
    if (!report.isEmpty()) {
        const QString border(42, '=');
        m_Window.ListBox_Output->addItems(QStringList(border) + report);
        m_Window.ShowOutputLine(border);
    }
    m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Memory);
    // Programs for banked chips have no symbols in the R-plane.
    QTabWidget &symbols = *m_Window.PageControl_CVAV;
    SetPageVisible(symbols, m_Window.TabSheet_ASM_R_Plane,
                   !IsBankedChip(m_Window.Brand.EffectiveChipName(project.m_ChipType)));
    symbols.setCurrentWidget(isAssembler ? m_Window.TabSheet_ASM_F_Plane1 : m_Window.TabSheet_CVariables);
}

template <size_t Size> static void Copy(const QByteArray &memory, std::array<uint8_t, Size> &image) {
    image.fill(0);
    std::copy_n(memory.begin(), std::min<size_t>(memory.size(), Size), image.begin());
}

void TTargetViews::GetDeviceStatus(bool goToLine) {
    if (!m_Window.Debugger) return;
    TTarget &target = m_Window.Target->Active();
    const SimRegisterState state = target.GetRegisterState();
    const QByteArray fPlane = target.ReadMemory(TMemorySpace::FPlane),
                     rPlane = target.ReadMemory(TMemorySpace::RPlane),
                     eeprom = target.ReadMemory(TMemorySpace::Eeprom);
    m_Window.Target->Registers = state;
    Copy(fPlane, m_Window.Target->Images.FPlane);
    Copy(rPlane, m_Window.Target->Images.RPlane);
    Copy(eeprom, m_Window.Target->Images.Eeprom);
    m_Window.Panels->ShowMemory();
    m_Window.Symbols->ShowMemory();
    if (goToLine || TargetState.HasProgram()) m_Window.Source->ShowExecutionLine(state.PC, goToLine);
    m_Window.Variables->UpdateVariables(state.PC);
    m_Window.Panels->ShowRegisterState();
    m_Window.Lcd->ShowLcdMemory();
}

void TTargetViews::ClearRunStatus() {
    m_Window.Lcd->EndLcdDebugDisplay();
    ShowDebugStatusMessage(dsStopped);
}

// The switch has no default case, so that the compiler warns if a new command is missing here.
static QString TextOf(TDebugState state, bool isAutomatic) {
    switch (state) {
    case dsGo:
        return "Go ...";
    case dsFreeRun:
        return "Free Run ...";
    case dsSingleStep:
        return isAutomatic ? "Auto Single Step ..." : "Single Step ...";
    case dsPause:
        return "Pause";
    case dsStepOver:
        return isAutomatic ? "Auto Step Over ..." : "Step Over ...";
    case dsStepOut:
        return "Step Out ...";
    case dsStopped:
    case dsRunToCursor:
        break;
    }
    return {};
}

void TTargetViews::ShowDebugStatusMessage(TDebugState state, bool isAutomatic) {
    const bool isRun = state == dsGo || state == dsFreeRun;
    QLabel &panel = *m_Window.StatusBar_Edit_Panels[spDebugStatus];
    QPalette colors;
    if (isRun) {
        colors.setColor(QPalette::Window, Qt::blue);
        colors.setColor(QPalette::WindowText, Qt::white);
    }
    panel.setPalette(colors);
    panel.setAutoFillBackground(isRun);
    panel.setText(TextOf(state, isAutomatic));
    m_Window.Timer_DebugStatusDisplay->SetEnabled(isRun);
}

// Hides or shows the text in the status bar, so that it blinks while the program runs.
void TTargetViews::Timer_DebugStatusDisplayTimer() {
    if (!TargetState.IsRunning()) return EndStatusBlinking();
    QLabel &panel = *m_Window.StatusBar_Edit_Panels[spDebugStatus];
    const bool isShown = !panel.text().isEmpty();
    if (isShown) m_asDebugStatus = panel.text();
    panel.setText(isShown ? QString() : m_asDebugStatus);
    panel.setAutoFillBackground(!isShown);
}

void TTargetViews::EndStatusBlinking() {
    if (!m_Window.Timer_DebugStatusDisplay->Enabled()) return;
    m_Window.Timer_DebugStatusDisplay->SetEnabled(false);
    QLabel &panel = *m_Window.StatusBar_Edit_Panels[spDebugStatus];
    if (panel.text().isEmpty()) panel.setText(m_asDebugStatus);
    panel.setPalette({});
    panel.setAutoFillBackground(false);
}
