#include "tests/ide/IdeTest.h"

#include "ide/project/ProjectCommands.h"
#include "ide/shell/Forms.h"

void IdeTest::Start() {
    Window = std::make_unique<TForm_MainWindow>();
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
