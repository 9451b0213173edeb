#include "tests/ide/IdeTest.h"

#include "ide/editor/ui/EditCommands.h"
#include "ide/project/ui/ProjectCommands.h"
#include "ide/shell/ui/Forms.h"

void IdeTest::Start() {
    Window = std::make_unique<TForm_MainWindow>();
    Window->Edit->CheckLimitMs = 100'000; // time to check all open files for changes, even on a busy machine
    Forms = CreateForms();
}

void IdeTest::Stop() {
    Window.reset();
    Forms.clear();
}

bool IdeTest::OpenProject(const QString &path) {
    return Window->Projects->NewOrOpenProject(true, path, {}, {}, {});
}
void IdeTest::CloseProject() { Window->Projects->CloseProjectWithoutSave(); }
