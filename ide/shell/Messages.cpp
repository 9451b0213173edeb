#include "ide/shell/MainWindow.h"
#include "ide/texts/MessageWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/YesNoWindow.h"
#include "platform/Dialogs.h"

#include <QDir>
#include <QFileInfo>

void TShellCommands::ShowMessageWindow(const QString &message) {
    m_Window.NotifyLcdEditorEndDebug();
    Form_MessageWindow->ShowModalMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
                                         TForm_MessageWindow::Plain, message);
    m_Window.NotifyLcdEditorStartDebug();
}

void TShellCommands::ShowMessageWindow(int message) {
    ShowMessageWindow(GetLangMessage(g_iLanguage, message));
}

static QString MessageAbout(const QString &file, int message) {
    return GetLangMessage(g_iLanguage, message) + "\n" + QDir::toNativeSeparators(file);
}

void TShellCommands::ShowFileNotFoundMessage(const QString &file) {
    ShowMessageWindow(MessageAbout(file, txFileNotFound));
}

void TShellCommands::ShowCannotWriteMessage(const QString &file) {
    ShowMessageWindow("Can not write " + QDir::toNativeSeparators(file));
}

int TShellCommands::AskOverwriteFile(const QString &path) {
    if (!QFileInfo::exists(path)) return mrYes;
    // The Enter that chose the name, pressed twice, must not replace the file.
    Form_YesNoWindow->SetDefault(Form_YesNoWindow->Button_YesNoWindowNo);
    return AskYesNo(MessageAbout(path, txOverwriteFile));
}

// The LCD view leaves its debug display while a question is open.
int TShellCommands::Ask(TMessageForm &form, const QString &caption, const QString &question) {
    form.SetMessage(g_iLanguage, caption, question);
    m_Window.NotifyLcdEditorEndDebug();
    const int answer = form.ShowModal();
    m_Window.NotifyLcdEditorStartDebug();
    return answer;
}

int TShellCommands::AskYesNo(const QString &question) {
    return Ask(*Form_YesNoWindow, GetLangMessage(g_iLanguage, txNotice), question);
}

int TShellCommands::AskYesNo(int question) { return AskYesNo(GetLangMessage(g_iLanguage, question)); }
