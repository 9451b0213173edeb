#pragma once

#include "platform/Dialogs.h"

// A menu's text for another place: "&Open" and, in Chinese, the word with "(&O)" after it.
QString WithoutAccessKey(QString text);

// The real windows behind the door; a program with windows installs one at start.
class TWindowDialogs : public TDialogs {
public:
    int ShowMessageBox(const TMessageBox &box) override;
    QStringList AskForFiles(const TFileQuestion &question) override;
    int RunForm(QObject &form, const std::function<int()> &run) override;

private:
    QString m_LastFolder; // of the last choice; a question that names no folder begins there
};

// For a library, which has a door of its own to the user.
void OpenDialogs();
