#include "ide/editor/EditCommands.h"

#include "ide/shell/MainWindow.h"

void TEditCommands::BindCommands() {}
