#include "ide/project/ProjectTreeCommands.h"

#include "ide/shell/MainWindow.h"

void TProjectTreeCommands::BindCommands() {}
