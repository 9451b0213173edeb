#pragma once

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"

class TChipList;
struct TNewProject;
struct TPiccSearch;

// A project and the description of its chip, ready to be shown. If the project could not be loaded or
// created, both pointers are null, and Error is the message that explains why.
struct TLoadedProject {
    std::unique_ptr<TProjectManager> Project;
    std::unique_ptr<TChipProperty> Chip;
    int Error = txNone;
};

TLoadedProject LoadProject(const QString &path, const TUiProcess &ui, TChipList &chips,
                           const TPiccSearch &compiler);

// Creates the project's folder, its first source files and its project file.
TLoadedProject MakeProject(const TNewProject &wanted, bool isLibrary, const TUiProcess &ui,
                           TPiccSearch &compiler);

// Checks the settings in the project's configuration word. Returns a message for each setting that is not
// valid for the chip. mappedChip is the result of TUiProcess::EffectiveChipName().
QStringList ConfigurationErrors(int configValue, const TConfigObject &chip, const QString &mappedChip);

// Returns the notices that the user should read when he opens a project for this chip, for example that the
// chip now resets at a different voltage. The numbers are indexes for GetLangImportantMessage().
std::vector<int> ChipNotices(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui);

// Returns the path of the file that lists the keywords for syntax highlighting in assembler sources.
QString KeyWordFile(const TProjectManager &project, const TUiProcess &ui);
