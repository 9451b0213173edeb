#include "ide/texts/ui/Messages.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/MessageWindow.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"
#include "platform/controls/KeyPause.h"

#include <QDir>
#include <QFileInfo>

int WhileAsking(const std::function<int()> &ask) {
    if (QuestionHooks.Begin) QuestionHooks.Begin();
    const int answer = ask();
    if (QuestionHooks.End) QuestionHooks.End();
    return answer;
}

void ShowMessageWindow(const QString &message) {
    WhileAsking([&] {
        Form_MessageWindow->ShowModalMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
                                             TForm_MessageWindow::Plain, message);
        return int(mrOk);
    });
}

void ShowMessageWindow(int message) { ShowMessageWindow(GetLangMessage(g_iLanguage, message)); }

static QString MessageAbout(const QString &file, int message) {
    return GetLangMessage(g_iLanguage, message) + "\n" + QDir::toNativeSeparators(file);
}

void ShowFileNotFoundMessage(const QString &file) { ShowMessageWindow(MessageAbout(file, txFileNotFound)); }

void ShowCannotWriteMessage(const QString &file) {
    ShowInterruptingMessage(GetLangMessage(g_iLanguage, txCannotWrite).arg(QDir::toNativeSeparators(file)));
}

void ShowInterruptingMessage(const QString &message) {
    const TKeyPause pause(*Form_MessageWindow, GetLangMessage(g_iLanguage, txPauseBeforeKeys));
    ShowMessageWindow(message);
}

int AskOverwriteFile(const QString &path) {
    if (!QFileInfo::exists(path)) return mrYes;
    // No is the default button. If the user has confirmed the file name by pressing Enter twice, the second
    // key press must not overwrite the file.
    return AskWithDefaultNo(MessageAbout(path, txOverwriteFile));
}

static QString ChangedFileQuestion(const QString &question) {
    return GetLangMessage(g_iLanguage, txFileChanged) + "\n" + question;
}

int AskOverwriteChanged(const QString &path) {
    return AskWithDefaultNo(ChangedFileQuestion(MessageAbout(path, txOverwriteFile)));
}

int AskRecreateFile(const QString &path) { return AskWithDefaultNo(MessageAbout(path, txRecreateFile)); }

bool AskUpdateFiles(const QStringList &paths, const QString &warning) {
    constexpr qsizetype most = 10;
    QStringList lines{GetLangMessage(g_iLanguage, txUpdateFile)};
    for (const QString &path : paths.mid(0, most))
        lines << QDir::toNativeSeparators(path);
    if (paths.size() > most) lines << QString("... (%1)").arg(paths.size());
    if (!warning.isEmpty()) lines << warning;
    return AskWithDefaultNo(ChangedFileQuestion(lines.join('\n')), FileNameOf(paths.first())) == mrYes;
}

int Ask(TMessageForm &form, const QString &caption, const QString &question) {
    form.SetMessage(g_iLanguage, caption, question);
    return WhileAsking([&] { return form.ShowModal(); });
}

int AskYesNo(const QString &question) {
    return Ask(*Form_YesNoWindow, GetLangMessage(g_iLanguage, txNotice), question);
}

int AskInterrupting(const QString &question) {
    const TKeyPause pause(*Form_YesNoWindow, GetLangMessage(g_iLanguage, txPauseBeforeKeys));
    return AskYesNo(question);
}

int AskWithDefaultNo(const QString &question, const QString &caption) {
    const TKeyPause pause(*Form_YesNoWindow, GetLangMessage(g_iLanguage, txPauseBeforeKeys));
    Form_YesNoWindow->SetDefault(Form_YesNoWindow->Button_YesNoWindowNo);
    return Ask(*Form_YesNoWindow, caption.isEmpty() ? GetLangMessage(g_iLanguage, txNotice) : caption,
               question);
}

int AskYesNo(int question) { return AskYesNo(GetLangMessage(g_iLanguage, question)); }
int AskWithDefaultNo(int question) { return AskWithDefaultNo(GetLangMessage(g_iLanguage, question)); }
