#include "ide/project/ProjectCommands.h"

#include "ide/shell/MainWindow.h"

void TProjectCommands::BindCommands() {}
