#pragma once

#include <QStringList>

#include <functional>

class TMessageForm;

// Messages and questions in the user's language. An int parameter is the TMessageText of the message. The
// questions return the result of the pressed button, or mrCancel if the window is closed without an answer.
void ShowMessageWindow(int message);
void ShowMessageWindow(const QString &message);
void ShowFileNotFoundMessage(const QString &file);
void ShowCannotWriteMessage(const QString &file);
// For a message that may open while the user is typing. Ignores all keys until he pauses for a second.
void ShowInterruptingMessage(const QString &message);
int AskYesNo(int message);
int AskYesNo(const QString &message);
// For a question that may open while the user is typing. Ignores all keys until he pauses for a second.
int AskInterrupting(const QString &message);
// Like AskInterrupting(), but the default button is No.
int AskWithDefaultNo(int message);
int AskWithDefaultNo(const QString &message, const QString &caption = {});
int AskRecreateFile(const QString &path);  // asks whether to create a deleted file again
int AskOverwriteFile(const QString &path); // returns mrYes without asking if the file does not exist
// Asks whether to overwrite a file that another program has changed.
int AskOverwriteChanged(const QString &path);
// Asks whether to reload files that another program has changed. Asks only one question for all files. The
// warning is shown below their paths.
bool AskUpdateFiles(const QStringList &paths, const QString &warning = {});
// Asks a question in any other window with buttons, such as Form_ConfirmWindow.
int Ask(TMessageForm &form, const QString &caption, const QString &question);

// Calls "ask", which shows a message or a question, and returns its result. All functions above use
// WhileAsking(). Commands must also use it if they open a message box in any other way.
int WhileAsking(const std::function<int()> &ask);
// WhileAsking() calls Begin before the message opens, and End after the message has been closed. The main
// window sets these callbacks, so that the LCD view pauses in the meantime.
struct TQuestionHooks {
    std::function<void()> Begin, End;
};
inline TQuestionHooks QuestionHooks;
