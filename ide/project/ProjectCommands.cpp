#include "ide/project/ProjectCommands.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"

TProjectCommands::TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
TProjectCommands::~TProjectCommands() = default;

void TProjectCommands::BindCommands() {}
