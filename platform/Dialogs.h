#pragma once

#include <QList>
#include <QString>

#include <functional>

class QObject;

// What a modal form or message box returns.
enum TModalResult { mrNone = 0, mrOk = 1, mrCancel = 2, mrIgnore = 5, mrYes = 6, mrNo = 7, mrAll = 8 };

struct TMessageBox {
    QString Caption, Text;
    QList<int> Buttons{mrOk};
    QString KeyHint{}; // for one that may open while somebody types: see KeyPause.h
};

struct TFileQuestion {
    QString Caption{}, Folder{}, Name{};
    QString Filters{}; // as Qt writes them: "C files (*.c);;All files (*)"
    enum { OpenFile, OpenFiles, SaveFile, PickFolder } Kind = OpenFile;
    int Filter = 0; // the one that is chosen at first
};

// The one door through which anything modal goes, so that a test can answer and read what was said.
// The program installs its windows' door at start; without one nobody can be asked, and everything is
// cancelled.
class TDialogs {
public:
    virtual ~TDialogs() = default;
    static TDialogs &Current();
    static TDialogs *Install(TDialogs *dialogs); // gives back the one before; the caller owns both

    virtual int ShowMessageBox(const TMessageBox &box);
    virtual QStringList AskForFiles(const TFileQuestion &question); // empty when cancelled
    // Form is a TForm that stands ready; run shows it and returns its result.
    virtual int RunForm(QObject &form, const std::function<int()> &run);
};

int ShowMessageBox(const QString &caption, const QString &text, const QList<int> &buttons = {mrOk});
QString AskForFile(const TFileQuestion &question); // "" when cancelled
