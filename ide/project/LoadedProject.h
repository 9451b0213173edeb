#pragma once

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"

class TChipList;
struct TNewProject;
struct TPiccSearch;

// A project together with its chip, ready to be shown. With a fault, the message that tells it, there is
// neither.
struct TLoadedProject {
    std::unique_ptr<TProjectManager> Project;
    std::unique_ptr<TChipProperty> Chip;
    int Error = txNone;
};

TLoadedProject LoadProject(const QString &path, const TUiProcess &ui, TChipList &chips,
                           const TPiccSearch &compiler);

// Its folder, its first files and its project file exist afterwards.
TLoadedProject MakeProject(const TNewProject &wanted, bool isLibrary, const TUiProcess &ui,
                           TPiccSearch &compiler);

// What speaks against the project's configuration word on its chip, for the user to read.
QStringList ConfigurationErrors(int configValue, const TConfigObject &chip, const QString &mappedChip);

// What changed for some chips since their first projects were made: entries of GetLangImportantMessage.
std::vector<int> ChipNotices(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui);

// The file with the key words of the project's assembler sources.
QString KeyWordFile(const TProjectManager &project, const TUiProcess &ui);
