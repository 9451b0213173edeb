#include "ide/project/ProjectCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/editor/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

TProjectCommands::TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
TProjectCommands::~TProjectCommands() = default;

void TProjectCommands::BindCommands() {}

bool TProjectCommands::NewOrOpenProject(bool, const QString &, const QString &, const QString &,
                                        const QString &) {
    return false;
}

bool TProjectCommands::SaveProject() {
    return m_pProjectManager->SaveToFile(m_pProjectManager->ProjectFile(), m_pChipProperty->FPlane3->Size,
                                         m_pChipProperty->FPlane4->Size);
}

bool TProjectCommands::SaveAllPages() {
    for (TEditor *editor : m_Window.Editors())
        if (editor->IsModified() && !m_Window.SaveEditorPage(editor)) return false;
    return true;
}

void TProjectCommands::CloseProjectWithoutSave() {
    (void)m_Window.SaveAndCloseAllEditors(false);
    m_pProjectManager.reset();
    m_Window.UpdateMenuState();
}
