#include "ide/chip/MessageWindow.h"
#include "ide/chip/Multilanguage.h"
#include "ide/editor/YesNoWindow.h"
#include "ide/shell/MainWindow.h"

void TFileCommands::ShowMessageWindow(const QString &message) {
    m_Window.NotifyLcdEditorEndDebug();
    Form_MessageWindow->ShowModalMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
                                         TForm_MessageWindow::Plain, message);
    m_Window.NotifyLcdEditorStartDebug();
}

void TFileCommands::ShowMessageWindow(int, int message) {
    ShowMessageWindow(GetLangMessage(g_iLanguage, message));
}

void TFileCommands::ShowFileNotFoundMessage() { ShowMessageWindow(txNotice, txFileNotFound); }

int TFileCommands::AskYesNo(const QString &question) {
    m_Window.NotifyLcdEditorEndDebug();
    Form_YesNoWindow->SetMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice), question);
    int answer = Form_YesNoWindow->ShowModal();
    m_Window.NotifyLcdEditorStartDebug();
    return answer;
}

int TFileCommands::AskYesNo(int question) { return AskYesNo(GetLangMessage(g_iLanguage, question)); }
