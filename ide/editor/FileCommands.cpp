#include "ide/editor/FileCommands.h"

#include "ide/shell/MainWindow.h"

void TFileCommands::BindCommands() {}
