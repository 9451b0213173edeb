#include "platform/Dialogs.h"

#include <utility>

static TDialogs *&Installed() {
    static TDialogs cancelsEverything;
    static TDialogs *current = &cancelsEverything;
    return current;
}

TDialogs &TDialogs::Current() { return *Installed(); }
TDialogs *TDialogs::Install(TDialogs *dialogs) { return std::exchange(Installed(), dialogs); }

int TDialogs::ShowMessageBox(const TMessageBox &) { return mrCancel; }
QStringList TDialogs::AskForFiles(const TFileQuestion &) { return {}; }
int TDialogs::RunForm(QObject &, const std::function<int()> &) { return mrCancel; }

int ShowMessageBox(const QString &caption, const QString &text, const QList<int> &buttons) {
    return TDialogs::Current().ShowMessageBox({caption, text, buttons});
}

QString AskForFile(const TFileQuestion &question) {
    return TDialogs::Current().AskForFiles(question).value(0);
}
