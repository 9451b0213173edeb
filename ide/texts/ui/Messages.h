#pragma once

#include <QStringList>

#include <functional>

class TMessageForm;

// Messages and questions in the user's language, by their entries of GetLangMessage.
void ShowMessageWindow(int message);
void ShowMessageWindow(const QString &message);
void ShowFileNotFoundMessage(const QString &file);
void ShowCannotWriteMessage(const QString &file);
void ShowInterruptingMessage(const QString &message); // may open while somebody types
int AskYesNo(int message);
int AskYesNo(const QString &message);
// For one that may open while somebody types: No is the default, and keys count after a pause.
int AskWithDefaultNo(int message);
int AskWithDefaultNo(const QString &message, const QString &caption = {});
int AskRecreateFile(const QString &path);     // a file that is gone
int AskOverwriteFile(const QString &path);    // mrYes also when there is no such file
int AskOverwriteChanged(const QString &path); // another program has changed it since it was read
// The same, for reading it again; one answer for all of them.
bool AskUpdateFiles(const QStringList &paths);
int Ask(TMessageForm &form, const QString &caption, const QString &question); // any other question window

// All of them go through here. What has to rest while a question is open is told by the hooks.
int WhileAsking(const std::function<int()> &ask);
struct TQuestionHooks {
    std::function<void()> Begin, End;
};
inline TQuestionHooks QuestionHooks;
