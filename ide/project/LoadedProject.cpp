#include "ide/project/LoadedProject.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ConfigurationBits.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/PiccSearch.h"
#include "ide/project/ChipList.h"
#include "ide/project/NewProject.h"
#include "ide/project/NewProjectFiles.h"
#include "ide/settings/ConfigurationWord.h"
#include "platform/Paths.h"
#include "platform/TraceSink.h"

#include <QDir>

static TLoadedProject Failed(int error) { return {nullptr, nullptr, error}; }

static std::unique_ptr<TChipProperty> LoadChip(const QString &name) {
    auto chip = std::make_unique<TChipProperty>();
    return chip->Load(TChipProperty::FilePath(name)) ? std::move(chip) : nullptr;
}

static bool MakeFolders(const TProjectManager &project) {
    return QDir().mkpath(project.AbsolutePath("DEBUGFILE")); // also creates the project folder
}

static void AddCompilerPaths(TProjectManager &project, const char *key, const QStringList &found) {
    if (found.isEmpty()) project.AddPath(key, FolderOf(ProgramFolder()));
    for (const QString &folder : found)
        project.AddPath(key, FolderOf(folder));
}

// Sets the fields that depend on the chip's description and on this installation of the IDE.
static void CompleteProject(TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                            const TPiccSearch &compiler) {
    project.SetChipSeriesFromName(chip.Config->Category, ui);
    for (const char *key : {"HeaderPath", "LibPath"})
        project.AddPath(key, project.EntryOf(FolderOf(ProgramFolder())));
    if (project.m_Compiler != "PICC") return;
    AddCompilerPaths(project, "PiccPath", compiler.m_PiccFolderList);
    AddCompilerPaths(project, "PiccIncPath", compiler.m_PiccIncludeList);
}

TLoadedProject LoadProject(const QString &path, const TUiProcess &ui, TChipList &chips,
                           const TPiccSearch &compiler) {
    auto project = std::make_unique<TProjectManager>();
    if (!project->LoadFromFile(path)) return Failed(txCannotLoadProject);
    if (!chips.IsChipInList(project->m_ChipType)) return Failed(txProjectChipNotSupported);
    SendTraceString("2-1.1 chipname = " + project->m_ChipType);
    auto chip = LoadChip(project->m_ChipType);
    if (!chip) return Failed(txCannotReadChipList);
    if (!MakeFolders(*project)) return Failed(txCannotCreateDirectory);
    CompleteProject(*project, *chip, ui, compiler);
    return {std::move(project), std::move(chip)};
}

TLoadedProject MakeProject(const TNewProject &wanted, bool isLibrary, const TUiProcess &ui,
                           TPiccSearch &compiler) {
    auto chip = LoadChip(wanted.Chip);
    if (!chip) return Failed(txCannotReadChipList);

    auto project = std::make_unique<TProjectManager>();
    if (isLibrary) project->SetLibraryProject();
    project->m_ProjectFolder = FolderOf(wanted.ProjectFile());
    project->m_ProjectName = FileNameOf(wanted.ProjectFile());
    project->m_Version = "Ver C 1.0";
    project->m_LCDVesion = "v20";
    project->m_ChipType = wanted.Chip;
    project->m_ConfigValue = chip->Config->DefaultConfigValue;
    project->m_ChipSize = chip->RomSize;
    if (!MakeFolders(*project)) return Failed(txCannotCreateDirectory);
    if (int error = AddNewProjectFiles(*project, wanted, *chip, ui, compiler)) return Failed(error);
    project->NameLibraryGroup(); // depends on the compiler, which AddNewProjectFiles() has chosen
    CompleteProject(*project, *chip, ui, compiler);
    if (!project->SaveToFile(project->ProjectFile(), chip->FPlane3->Size, chip->FPlane4->Size))
        return Failed(txCannotOpenFile);
    return {std::move(project), std::move(chip)};
}

QStringList ConfigurationErrors(int configValue, const TConfigObject &chip, const QString &mappedChip) {
    QStringList errors;
    const bool savesPowerWithLvr = (On(12) + Off(11)).AreIn(configValue);
    if (chip.SpecialCase1 == 9 && chip.SYSCFGSize > 12 && savesPowerWithLvr)
        errors
            << "[ Error ] :\"Configuration setting error...\" \n\n Since LVR is \"2.3V, Always Enable\" or "
               "\"2.9V, Always Enable\". PWRSAV should be changed to \"Disable\"\n";
    const int set = chip.SystemConfigOrValue, free = chip.DefaultConfigValue;
    if (IsCorvo62Line(mappedChip) && (configValue & set) == set && (configValue | free) != free)
        errors << "[Error Nitice ] :\"Configuration setting error...\" \n\nPlease reset CFG word! \n";
    return errors;
}

std::vector<int> ChipNotices(const TProjectManager &project, const TChipProperty &chip,
                             const TUiProcess &ui) {
    std::vector<int> found;
    if (const int notice = LowVoltageResetNotice(chip.ChipName)) found.push_back(notice);

    const QString mapped = ui.EffectiveChipName(project.m_ChipType);
    if (project.m_Compiler == "PICC" && !SupportsReuseInC(chip.ChipName, mapped))
        found.push_back(imNoReuseInC);
    return found;
}

QString KeyWordFile(const TProjectManager &project, const TUiProcess &ui) {
    const QString mapped = ui.EffectiveChipName(project.m_ChipType);
    QString name = project.IsLibraryProject() ? mapped : project.m_ChipType;
    const bool hasOwnWordsForC = mapped.startsWith("Brant") || IsJolo02Line(mapped);
    if (project.m_Compiler == "PICC" && hasOwnWordsForC && !project.IsLibraryProject()) name += "_C";
    return ProgramFolder() + "KeyWords/CorvoKeyWords_" + name + ".kws";
}
