#include "ide/debugger/ui/WindowDebugHost.h"

#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/TargetViews.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/ui/Messages.h"
#include "ide/variables/ui/SymbolCommands.h"

#include <QCoreApplication>
#include <QFileInfo>

bool TWindowDebugHost::IsListMode() { return m_Window.MainMenu_DebugDebugWithListFile->isChecked(); }

QString TWindowDebugHost::GetCompiler() {
    return m_Window.Current.Project ? m_Window.Current.Project->m_Compiler : QString();
}

std::optional<int> TWindowDebugHost::GetSymbolAddress(const QString &name) {
    return m_Window.Symbols->m_SymbolViews[int(TMemoryPlane::F1)].GetSymbolAddress(name);
}

bool TWindowDebugHost::FileExists(const QString &path) { return QFileInfo::exists(path); }
TTarget &TWindowDebugHost::GetTarget() { return m_Window.Target->Active(); }

bool TWindowDebugHost::WarnsOfStackErrors() {
    return !m_Window.Target->m_bStackWarningDeclined &&
           (!m_Window.Current.Project || m_Window.Current.Project->m_StackWarnMsg);
}

void TWindowDebugHost::ProcessEvents() { QCoreApplication::processEvents(); }
void TWindowDebugHost::ShowMessage(const QString &message) { ShowMessageWindow(message); }

bool TWindowMemoryAccess::IsStopped() const {
    return m_Window.Debugger && m_Window.Target->Active().IsStopped();
}

void TWindowMemoryAccess::WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) {
    WritePlane(m_Window.Target->Active(), plane, address, bytes);
    UpdateViews();
}

void TWindowMemoryAccess::UpdateViews() { m_Window.Views->GetDeviceStatus(); }
