#include "ide/editor/EditorCommands.h"

#include "ide/shell/MainWindow.h"

void TEditorCommands::BindCommands() {}
