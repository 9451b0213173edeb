#include "ide/build/WindowBuildHost.h"

#include "ide/editor/Editor.h"
#include "ide/editor/FileCommands.h"
#include "ide/shell/MainWindow.h"
#include "ide/shell/Messages.h"
#include "platform/controls/QuietWait.h"

void TWindowBuildHost::ClearOutput() { m_Window.ListBox_Output->clear(); }

void TWindowBuildHost::AddOutput(const QStringList &lines) {
    m_Window.ListBox_Output->addItems(lines);
    m_Window.ListBox_Output->scrollToBottom();
    PaintWindows();
}

void TWindowBuildHost::Tell(const QString &message) { ShowMessageWindow(message); }
void TWindowBuildHost::WhileToolRuns() { PaintWindows(); }

bool TWindowBuildHost::SaveWork() {
    for (TEditor *editor : m_Window.Pages.Editors())
        if (!m_Window.Files->SaveEditorBeforeBuild(editor)) return false;
    m_Window.SaveIDESettingFile();
    return m_Window.Open.SaveProject() && ReloadPages();
}

// What the tools read is what the user sees, also when another program has changed a file.
bool TWindowBuildHost::ReloadPages() {
    for (TEditor *editor : m_Window.Pages.Editors()) {
        const QString path = editor->GetFileName();
        const qint64 age = TEditor::FileAge(path);
        if (!editor->GetInProject() || age == -1 || age == editor->GetFileAge()) continue;
        if (!editor->LoadFromFile(path)) return false;
    }
    return true;
}
