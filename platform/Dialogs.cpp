#include "platform/Dialogs.h"

#include <QMetaObject>
#include <QObject>
#include <QVariant>

static TDialogs *&Installed() {
    static TDialogs nobody;
    static TDialogs *current = &nobody;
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

TScriptedDialogs::TScriptedDialogs() : m_Before(TDialogs::Install(this)) {}
TScriptedDialogs::~TScriptedDialogs() { TDialogs::Install(m_Before); }

void TScriptedDialogs::Answer(const QString &textPart, int result) {
    m_Steps.push_back({TStep::Box, textPart, result, {}, {}});
}
void TScriptedDialogs::AnswerFiles(const QStringList &files) {
    m_Steps.push_back({TStep::Files, {}, mrOk, files, {}});
}
void TScriptedDialogs::OnForm(const char *className, std::function<int(QObject &)> act) {
    m_Steps.push_back({TStep::Form, className, mrOk, {}, std::move(act)});
}

bool TScriptedDialogs::Next(int kind, const QString &said, TStep &step) {
    Said << said;
    if (m_Steps.empty() || m_Steps.front().Kind != kind || !said.contains(m_Steps.front().What)) {
        Unforeseen << said;
        return false;
    }
    step = std::move(m_Steps.front());
    m_Steps.erase(m_Steps.begin());
    return true;
}

int TScriptedDialogs::ShowMessageBox(const TMessageBox &box) {
    TStep step;
    return Next(TStep::Box, box.Text, step) ? step.Result : mrCancel;
}

QStringList TScriptedDialogs::AskForFiles(const TFileQuestion &question) {
    TStep step;
    return Next(TStep::Files, question.Caption, step) ? step.Paths : QStringList();
}

int TScriptedDialogs::RunForm(QObject &form, const std::function<int()> &) {
    if (const QVariant message = form.property("Message"); message.isValid())
        return ShowMessageBox({{}, message.toString(), {}});
    TStep step;
    return Next(TStep::Form, form.metaObject()->className(), step) ? step.Act(form) : mrCancel;
}
