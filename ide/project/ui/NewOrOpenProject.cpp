// Part of TProjectCommands: creating and opening projects.

#include "ide/board/ui/CalibrationCommands.h"
#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugState.h"
#include "ide/debugger/ui/DebugCommands.h"
#include "ide/debugger/ui/PanelCommands.h"
#include "ide/editor/ui/BookmarkCommands.h"
#include "ide/editor/ui/CodeCompletion.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FunctionCommands.h"
#include "ide/lcd/ui/LcdCommands.h"
#include "ide/project/LoadedProject.h"
#include "ide/project/OriginalFolder.h"
#include "ide/project/ProjectManager.h"
#include "ide/project/ui/NewProjectWindow.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/project/ui/ProjectTreeCommands.h"
#include "ide/settings/ui/OptionsWindow.h"
#include "ide/settings/ui/SettingsCommands.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/ui/Messages.h"
#include "ide/variables/ui/SymbolCommands.h"
#include "ide/variables/ui/VariableCommands.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"

#include <QFileInfo>
#include <QScopeGuard>

bool TProjectCommands::NewOrOpenProject(bool open, const QString &path, const QString &chip,
                                        const QString &name, const QString &location) {
    SendTraceString(" NewOrOpenProject = true " + path + "  ---in NewOrOpenProject");
    auto load = [&] {
        return LoadProject(path, m_Window.Brand, Form_NewProjectWindow->m_ChipList,
                           m_Window.Current.PiccSearch);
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
    return ReplaceProject(
        [&] { return MakeProject(wanted, isLibrary, m_Window.Brand, m_Window.Current.PiccSearch); });
}

bool TProjectCommands::OpenDroppedProject(const QStringList &files) {
    for (const QString &file : files) {
        if (!QFileInfo::exists(file)) continue;
        m_Window.Settings.m_bAutoOpenProject = false;
        if (!NewOrOpenProject(true, file, {}, {}, {})) continue;
        m_Window.raise(); // the file manager may cover the window
        m_Window.activateWindow();
        return true;
    }
    return false;
}

bool TProjectCommands::ReplaceProject(const std::function<TLoadedProject()> &open) {
    return m_Window.Current.RunExclusively([&] {
        m_Window.Timer_ReloadFile->SetEnabled(false);
        const auto reloadAgain = qScopeGuard([this] { m_Window.Timer_ReloadFile->SetEnabled(true); });

        if (m_Window.Current.Project && !SaveProjectBeforeClose()) return false;
        TLoadedProject opened = open();
        if (opened.Error) {
            ShowMessageWindow(opened.Error);
            return false;
        }
        ShowProject(std::move(opened));
        return true;
    });
}

void TProjectCommands::ShowProject(TLoadedProject opened) {
    m_Window.Panels->AttachRegisterViews(nullptr); // the views still refer to the previous chip
    m_Window.Current.Project = std::move(opened.Project);
    m_Window.Current.Chip = std::move(opened.Chip);
    TProjectManager &project = *m_Window.Current.Project;
    m_ProjectFile = TFileChangeDetector(project.ProjectFile());
    m_Window.Current.IsLibrary = project.IsLibraryProject();
    m_Window.Current.UsesSegmira = project.ChooseLcdEditor();
    SoftwareEmulatorMode = project.m_SoftwareSimulate;
    m_Window.SettingsCommands->ShowProjectInSettings();

    m_Window.UseSoftwareEmulator->setChecked(SoftwareEmulatorMode);
    m_Window.MainMenu_DebugDebugWithSourceFile->setChecked(project.m_DebugWithSourceCode);
    m_Window.MainMenu_DebugDebugWithListFile->setChecked(!project.m_DebugWithSourceCode);
    m_Window.ListBox_Output->clear();
    m_Window.SetStatusText(spChip, project.m_ChipType);
    m_Window.Tree->ShowProjectTree();
    m_Window.PageControl_PFM->setCurrentWidget(m_Window.TabSheet_Project);

    ShowChip();
    m_Window.Debug->OpenDebugger();
    const bool allShown = OpenPages();
    m_Window.Bookmarks->LoadBookmarksFromProject();
    m_Window.Functions->RefreshFunctionList();
    RememberRecentProject(project.ProjectFile());
    m_Window.UpdateMenuState();
    StoreWorkState();
    // If m_StoredProject is empty, the project file is written when the project is closed. This is necessary
    // if a page could not be opened, because its missing file would otherwise be reported each time the
    // project is opened. It is also necessary if the file contains absolute paths that should become
    // relative, because a copy of the project would still use the original files.
    m_StoredProject = allShown && !project.m_HasPathsToMakeRelative ? ProjectContent() : QByteArray();

    const QString mappedChip = m_Window.Brand.EffectiveChipName(project.m_ChipType);
    for (const QString &error :
         ConfigurationErrors(project.m_ConfigValue, *m_Window.Current.Chip->Config, mappedChip))
        ShowMessageBox(m_Window.Brand.ApTitle, error);
    m_Window.Calibration->OfferIrcfCalibration();
    // Open the LCD editor last. Otherwise, the questions above would bring the IDE in front of it.
    m_Window.Lcd->InitLcdEditorForProject();
}

void TProjectCommands::ShowChip() {
    m_Window.Panels->AttachRegisterViews(m_Window.Current.Chip.get());
    m_Window.Panels->InitMemoryPanels();
    m_Window.Panels->FillIceStatusList();
    m_Window.Panels->InitStackPanel();
    m_Window.Symbols->LoadWatchListsFromProject();
    m_Window.Variables->InitWatchList();
    LoadKeyWords();
    m_Window.Completion->LoadCodeCompletionKeyWords();
}

void TProjectCommands::LoadKeyWords() {
    const auto words =
        ReadLines(FindFile(KeyWordFile(*m_Window.Current.Project, m_Window.Brand)), g_iLanguage);
    for (TSynGeneralSyn *assembler :
         {m_Window.SynGeneralSyn_mainWindow, &Form_OptionsWindow->SynGeneralSyn_EditorKeywordForASM})
        assembler->SetKeyWords(words.value_or(QStringList()));
    if (!words) ShowMessageWindow(txCannotOpenFile);
}

bool TProjectCommands::OpenPages() {
    bool allShown = true;
    m_Window.Pages.ChangeWithHiddenTabs([&] {
        // Some pages may have been opened before the project.
        for (TEditor *editor : m_Window.Pages.Editors())
            m_Window.Pages.RegisterEditor(editor);
        for (const QString &file : QStringList(m_Window.Current.Project->m_OpenedFile)) {
            // A file may be missing because the project comes from another machine. This is not an error.
            const bool isOurs = m_Window.Current.Project->m_OriginalFolder.isEmpty() && !IsForeignPath(file);
            if (!m_Window.Pages.OpenFileInPage(file) && isOurs) allShown = false;
        }
        if (const QString &main = m_Window.Current.Project->m_MainFile; m_Window.Pages.FindEditor(main))
            m_Window.Pages.OpenFileInPage(main); // brings the page to the front
    });
    return allShown;
}
