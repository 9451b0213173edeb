#include "ide/editor/Editor.h"
#include "ide/project/NewProjectWindow.h"
#include "ide/project/OpenedProject.h"
#include "ide/settings/OptionsWindow.h"
#include "ide/shell/MainWindow.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"

#include <QFileInfo>
#include <QScopeGuard>
#include <QTabBar>

bool TProjectCommands::NewOrOpenProject(bool open, const QString &path, const QString &chip,
                                        const QString &name, const QString &location) {
    SendTraceString(" NewOrOpenProject = true " + path + "  ---in NewOrOpenProject");
    auto load = [&] {
        return LoadProject(path, m_Window.m_UiProcess, Form_NewProjectWindow->m_ChipList, m_PiccSearch);
    };
    const bool isOpen = open ? ReplaceProject(load) : CreateProject(chip, name, location, false);
    if (isOpen) SendTraceText("Ended   ---in NewOrOpenProject");
    return isOpen;
}

bool TProjectCommands::NewOrOpenLibraryProject(const QString &chip, const QString &name,
                                               const QString &location) {
    return CreateProject(chip, name, location, true);
}

bool TProjectCommands::CreateProject(const QString &chip, const QString &name, const QString &location,
                                     bool isLibrary) {
    TNewProject wanted = Form_NewProjectWindow->m_NewProject;
    wanted.Chip = chip;
    wanted.Name = name;
    wanted.Location = location;
    return ReplaceProject([&] { return MakeProject(wanted, isLibrary, m_Window.m_UiProcess, m_PiccSearch); });
}

bool TProjectCommands::OpenDroppedProject(const QStringList &files) {
    for (const QString &file : files) {
        if (ExtensionOf(file).toLower() != ".prj" || !QFileInfo::exists(file)) continue;
        m_Window.m_Settings.m_bAutoOpenProject = false;
        if (!NewOrOpenProject(true, file, {}, {}, {})) continue;
        m_Window.raise(); // above the program that the file came from
        m_Window.activateWindow();
        return true;
    }
    return false;
}

bool TProjectCommands::ReplaceProject(const std::function<TOpenedProject()> &open) {
    return RunAlone([&] {
        m_Window.Timer_ReloadFile->SetEnabled(false);
        const auto reloadAgain = qScopeGuard([this] { m_Window.Timer_ReloadFile->SetEnabled(true); });

        if (m_pProjectManager && !SaveProjectBeforeClose()) return false;
        TOpenedProject opened = open();
        if (opened.Fault) {
            m_Window.ShowMessageWindow(opened.Fault);
            return false;
        }
        ShowProject(std::move(opened));
        return true;
    });
}

void TProjectCommands::ShowProject(TOpenedProject opened) {
    m_Window.AttachRegisterViews(nullptr); // they hold the chip of the project before
    m_pProjectManager = std::move(opened.Project);
    m_pChipProperty = std::move(opened.Chip);
    TProjectManager &project = *m_pProjectManager;
    LibraryMode = project.IsLibraryProject();
    m_bUseLcdPanelLibrary = project.UsesOlderLcdEditor();
    SoftwareEmulatorMode = project.m_SoftwareSimulate;
    DebugState = dsStopped;
    m_Window.ShowProjectInSettings();

    m_Window.UseSoftwareEmulator->setChecked(SoftwareEmulatorMode);
    m_Window.MainMenu_DebugDebugWithSourceFile->setChecked(project.m_DebugWithSourceCode);
    m_Window.MainMenu_DebugDebugWithListFile->setChecked(!project.m_DebugWithSourceCode);
    m_Window.ListBox_Output->clear();
    m_Window.SetStatusText(spChip, project.m_ChipType);
    m_Window.ShowDebugStatusMessage(dsStopped);
    m_Window.ShowProjectTree();
    m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Project);

    ShowChip();
    m_Window.OpenDebugger();
    const bool allShown = OpenPages();
    m_Window.UpdateBreakpoint(false);
    m_Window.LoadBookmarksFromProject();
    m_Window.RefreshFunctionList();
    m_Window.InitLcdEditorForProject();
    m_Window.RememberRecentProject(project.ProjectFile());
    m_Window.UpdateMenuState();
    StoreWorkState();
    // A file that is gone is told once: closing writes the project without it.
    m_StoredProject = allShown ? ProjectContent() : QByteArray();
    m_ProjectFileAge = TEditor::FileAge(project.ProjectFile());

    const QString mappedChip = m_Window.m_UiProcess.EffectiveChipName(project.m_ChipType);
    for (const QString &fault :
         ConfigurationFaults(project.m_ConfigValue, *m_pChipProperty->Config, mappedChip))
        ShowMessageBox(m_Window.m_UiProcess.ApTitle, fault);
    m_Window.OfferIrcfCalibration();
}

void TProjectCommands::ShowChip() {
    m_Window.AttachRegisterViews(m_pChipProperty.get());
    m_Window.InitMemoryPanels();
    m_Window.FillIceStatusList();
    m_Window.InitStackPanel();
    LoadWatchListsFromProject();
    m_Window.InitWatchList();
    LoadKeyWords();
    m_Window.LoadCodeCompletionKeyWords();
}

void TProjectCommands::LoadKeyWords() {
    const auto words =
        ReadLines(FindFile(KeyWordFile(*m_pProjectManager, m_Window.m_UiProcess)), g_iLanguage);
    for (TSynGeneralSyn *assembler :
         {m_Window.SynGeneralSyn_mainWindow, &Form_OptionsWindow->SynGeneralSyn_EditorKeywordForASM})
        assembler->SetKeyWords(words.value_or(QStringList()));
    if (!words) m_Window.ShowMessageWindow(txCannotOpenFile);
}

bool TProjectCommands::OpenPages() {
    for (TEditor *editor : m_Window.Editors()) { // opened while there was no project
        editor->SetInProject(m_Window.IsListedInProject(editor->GetFileName()));
        m_Window.RegisterEditor(editor);
    }
    QWidget &tabs = *m_Window.PageControl_Edit->tabBar();
    tabs.hide(); // while they are seen, all are arranged anew for each page that comes
    const auto showTabs = qScopeGuard([&] { tabs.show(); });
    bool allShown = true;
    for (const QString &file : QStringList(m_pProjectManager->m_OpenedFile))
        if (!m_Window.OpenFileInPage(file)) allShown = false;
    if (const QString &main = m_pProjectManager->m_MainFile; m_Window.FindEditor(main))
        m_Window.OpenFileInPage(main); // work goes on there, not in the last name of the alphabet
    m_Window.AttachCodeCompletion();
    return allShown;
}
