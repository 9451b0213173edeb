#pragma once

#include <QList>
#include <QString>

#include <functional>
#include <vector>

class QObject;

// What a modal form or message box returns.
enum TModalResult { mrNone = 0, mrOk = 1, mrCancel = 2, mrIgnore = 5, mrYes = 6, mrNo = 7, mrAll = 8 };

struct TMessageBox {
    QString Caption, Text;
    QList<int> Buttons{mrOk};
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

// Answers from a script, in its order. What was not foreseen is cancelled and noted, so that the test sees
// it.
class TScriptedDialogs : public TDialogs {
public:
    TScriptedDialogs();
    ~TScriptedDialogs() override;

    // A message box, or a form with the property "Message", whose text holds this.
    void Answer(const QString &textPart, int result);
    void AnswerFiles(const QStringList &files); // the next file question
    void OnForm(const char *className,
                std::function<int(QObject &)> act); // fills the form in, gives its result

    int ShowMessageBox(const TMessageBox &box) override;
    QStringList AskForFiles(const TFileQuestion &question) override;
    int RunForm(QObject &form, const std::function<int()> &run) override;

    QStringList Said;       // every message text and form class, in order
    QStringList Unforeseen; // those that the script did not expect
    bool Finished() const { return m_Steps.empty() && Unforeseen.isEmpty(); }

private:
    struct TStep {
        enum { Box, Files, Form } Kind;
        QString What;
        int Result;
        QStringList Paths;
        std::function<int(QObject &)> Act;
    };
    bool Next(int kind, const QString &said, TStep &step);

    std::vector<TStep> m_Steps;
    TDialogs *m_Before;
};
