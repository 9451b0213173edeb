#include "ide/debugger/DebugState.h"
#include "ide/editor/EditCommands.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/Messages.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/YesNoWindow.h"
#include "platform/Paths.h"

#include <QApplication>

// The debugger opens them where a program has no other source.
static bool IsBuildProduct(const QString &name) {
    return QStringList{".as", ".lst"}.contains(ExtensionOf(name).toLower());
}

// Looks for pages whose files another program has changed. One question a tick: while it is open, pages may
// come and go.
void TEditCommands::Timer_ReloadFileTimer() {
    if (QApplication::applicationState() != Qt::ApplicationActive || QApplication::activeModalWidget())
        return;
    for (TEditor *editor : m_Window.Pages.Editors()) {
        editor->ShowCaption();
        const qint64 age = TEditor::FileAge(editor->GetFileName());
        if (age == editor->GetDeclinedFileAge() || !editor->HasFileChanged()) continue;

        const QString name = FileNameOf(editor->GetFileName());
        const bool generated = IsBuildProduct(name) && !editor->IsModified();
        editor->SetDeclinedFileAge(age); // unless it is read now
        if (generated) {
            (void)editor->LoadFromFile(editor->GetFileName());
            continue;
        }
        QPointer<TEditor> page = editor;
        int answer = Ask(*Form_YesNoWindow, name, GetLangMessage(g_iLanguage, txUpdateFile));
        if (answer != mrYes || !page) return;
        if (!editor->LoadFromFile(editor->GetFileName())) return ShowMessageWindow(txCannotOpenFile);
        return TargetState.SourcesChanged();
    }
}
