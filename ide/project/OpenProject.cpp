#include "ide/project/OpenProject.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"

#include <QScopedValueRollback>

TOpenProject::TOpenProject() = default;
TOpenProject::~TOpenProject() = default;

bool TOpenProject::IsListedInProject(const QString &path) const {
    return Project && (Project->IsFileInProject(path) || Project->IsOtherFileInProject(path));
}

bool TOpenProject::HasLcd() const { return Project && Chip && Chip->Config->SegMax && Chip->Config->ComMax; }

bool TOpenProject::RunAlone(const std::function<bool()> &command) {
    if (m_bBusy) return false;
    const QScopedValueRollback busy(m_bBusy, true);
    return command();
}
