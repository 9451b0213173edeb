#pragma once

#include <QList>
#include <QString>

#include <functional>

class QObject;

// The values that modal forms and message boxes can return.
enum TModalResult { mrNone = 0, mrOk = 1, mrCancel = 2, mrIgnore = 5, mrYes = 6, mrNo = 7, mrAll = 8 };

struct TMessageBox {
    QString Caption, Text;
    QList<int> Buttons{mrOk};
    // Set this hint if the box may open while the user is typing. The box then ignores all keys until he
    // pauses, and shows him the hint. See KeyPause.h.
    QString KeyHint{};
};

struct TFileQuestion {
    QString Caption{}, Folder{}, Name{};
    QString Filters{}; // in Qt's format: "C files (*.c);;All files (*)"
    enum { OpenFile, OpenFiles, SaveFile, PickFolder } Kind = OpenFile;
    int Filter = 0; // index of the filter that is selected when the dialog opens
};

// The current TDialogs object shows all modal dialogs. Programs with windows install an object that really
// shows them; tests install an object that answers instead of the user. If no object is installed, every
// dialog returns immediately, as if the user had cancelled it.
class TDialogs {
public:
    virtual ~TDialogs() = default;
    static TDialogs &Current();
    // Replaces the current object and returns the previous one. Does not take ownership.
    static TDialogs *Install(TDialogs *dialogs);

    virtual int ShowMessageBox(const TMessageBox &box);
    virtual QStringList AskForFiles(const TFileQuestion &question); // empty if cancelled
    // Shows a modal form and returns its TModalResult. Programs with windows call "run", which shows the form
    // and waits until it is closed. Tests fill in the form instead.
    virtual int RunForm(QObject &form, const std::function<int()> &run);
};

int ShowMessageBox(const QString &caption, const QString &text, const QList<int> &buttons = {mrOk});
QString AskForFile(const TFileQuestion &question); // "" if cancelled
