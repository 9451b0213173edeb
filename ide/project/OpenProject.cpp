#include "ide/project/OpenProject.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"

#include <QScopedValueRollback>

#include <algorithm>

TOpenProject::TOpenProject() = default;
TOpenProject::~TOpenProject() = default;

bool TOpenProject::IsListedInProject(const QString &path) const {
    return Project && (Project->IsFileInProject(path) || Project->IsOtherFileInProject(path));
}

QString TOpenProject::FileRejectionReason(const QString &path) const {
    if (Project->m_Compiler == "ASM" && ExtensionOf(path).toUpper() == ".C")
        return "In ASM project, *.c file is not allowed !";
    if (const QString entry = Project->EntryOf(path); !TProjectManager::IsFileName(entry))
        return "The build tools would mistake " + entry + " for an option. Please choose another name.";
    if (!IsListedInProject(path)) return {};
    const auto containsFile = [&](const TDataList *group) { return Project->IsListed(*group, path); };
    if (std::ranges::any_of(Project->FileGroups(), containsFile))
        return GetLangMessage(g_iLanguage, txFileInProject);
    // For example, the project contains "util.c", and the new file is "util.asm". A build would mix up their
    // products.
    return GetLangMessage(g_iLanguage, txNameInProject).arg(BareNameOf(path));
}

bool TOpenProject::HasLcd() const { return Project && Chip && Chip->Config->SegMax && Chip->Config->ComMax; }

bool TOpenProject::RunExclusively(const std::function<bool()> &command) {
    if (m_bBusy) return false;
    const QScopedValueRollback busy(m_bBusy, true);
    return command();
}
