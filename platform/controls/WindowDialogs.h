#pragma once

#include "platform/Dialogs.h"

// Removes the access key from a menu text, so that it can be used outside of menus. The access key is marked
// with "&" as in "&Open", or is appended to a Chinese text as "(&O)".
QString WithoutAccessKey(QString text);

// Shows the windows for everything that the program asks through TDialogs. Programs with windows install an
// instance of this class when they start.
class TWindowDialogs : public TDialogs {
public:
    int ShowMessageBox(const TMessageBox &box) override;
    QStringList AskForFiles(const TFileQuestion &question) override;
    int RunForm(QObject &form, const std::function<int()> &run) override;

private:
    // The folder of the last selected file. The file dialog opens in this folder if the question does not
    // specify one.
    QString m_LastFolder;
};

// Installs a TWindowDialogs for a shared library, which has its own TDialogs::Current().
void InstallWindowDialogs();
