#include "ide/project/ProjectCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

#include <QScopedValueRollback>

TProjectCommands::TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
TProjectCommands::~TProjectCommands() = default;

bool TProjectCommands::RunAlone(const std::function<bool()> &command) {
    if (m_bProjectBusy) return false;
    QScopedValueRollback busy(m_bProjectBusy, true);
    return command();
}
