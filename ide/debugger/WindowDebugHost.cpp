#include "ide/debugger/WindowDebugHost.h"

#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"

#include <QCoreApplication>
#include <QFileInfo>

bool TWindowDebugHost::IsListMode() { return m_Window.MainMenu_DebugDebugWithListFile->isChecked(); }

QString TWindowDebugHost::GetCompiler() {
    return m_Window.m_pProjectManager ? m_Window.m_pProjectManager->m_Compiler : QString();
}

std::optional<int> TWindowDebugHost::GetSymbolAddress(const QString &name) {
    return m_Window.m_SymbolViews[int(TMemoryPlane::F1)].GetSymbolAddress(name);
}

bool TWindowDebugHost::FileExists(const QString &path) { return QFileInfo::exists(path); }
TTarget &TWindowDebugHost::GetTarget() { return m_Window.GetTarget(); }

bool TWindowDebugHost::WarnsOfStackErrors() {
    return !m_Window.m_pProjectManager || m_Window.m_pProjectManager->m_StackWarnMsg;
}

void TWindowDebugHost::ProcessEvents() { QCoreApplication::processEvents(); }
void TWindowDebugHost::Tell(const QString &message) { m_Window.ShowMessageWindow(message); }
bool TWindowDebugHost::Ask(const QString &question) { return m_Window.AskYesNo(question) == mrYes; }
void TWindowDebugHost::ResetTarget() { m_Window.MainMenu_DebugResetICEClick(); }
