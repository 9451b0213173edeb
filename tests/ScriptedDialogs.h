#pragma once

#include "platform/Dialogs.h"

#include <QMetaObject>
#include <QObject>
#include <QVariant>

#include <utility>
#include <vector>

#include <gtest/gtest.h>

// Answers all messages, questions and forms in place of the user. The test first specifies the expected
// dialogs in the right order, and the answer to each of them. Unexpected dialogs are cancelled. Finished()
// returns true if exactly the expected dialogs were shown. The destructor reports expected dialogs that did
// not appear.
class TScriptedDialogs : public TDialogs {
public:
    TScriptedDialogs();
    ~TScriptedDialogs() override;

    // Expects a message box, or a form with the property "Message", whose text contains textPart.
    void Answer(const QString &textPart, int result);
    // Expects a file dialog in which the user chooses these files.
    void AnswerFiles(const QStringList &files);
    // Expects a form of this class. "act" fills in the form and returns its result.
    void OnForm(const char *className, std::function<int(QObject &)> act);

    int ShowMessageBox(const TMessageBox &box) override;
    QStringList AskForFiles(const TFileQuestion &question) override;
    int RunForm(QObject &form, const std::function<int()> &run) override;

    // The texts of all messages, the titles of all file dialogs and the classes of all forms, in order.
    QStringList Said;
    QStringList Unforeseen; // the entries of Said that the test did not expect
    QString Filters;        // the file filters of the last file dialog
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

inline TScriptedDialogs::TScriptedDialogs() : m_Before(TDialogs::Install(this)) {}
inline TScriptedDialogs::~TScriptedDialogs() {
    TDialogs::Install(m_Before);
    for (const TStep &step : m_Steps)
        ADD_FAILURE() << "this dialog did not appear: " << step.What.toStdString();
}

inline void TScriptedDialogs::Answer(const QString &textPart, int result) {
    m_Steps.push_back({TStep::Box, textPart, result, {}, {}});
}
inline void TScriptedDialogs::AnswerFiles(const QStringList &files) {
    m_Steps.push_back({TStep::Files, {}, mrOk, files, {}});
}
inline void TScriptedDialogs::OnForm(const char *className, std::function<int(QObject &)> act) {
    m_Steps.push_back({TStep::Form, className, mrOk, {}, std::move(act)});
}

inline bool TScriptedDialogs::Next(int kind, const QString &said, TStep &step) {
    Said << said;
    if (m_Steps.empty() || m_Steps.front().Kind != kind || !said.contains(m_Steps.front().What)) {
        Unforeseen << said;
        return false;
    }
    step = std::move(m_Steps.front());
    m_Steps.erase(m_Steps.begin());
    return true;
}

inline int TScriptedDialogs::ShowMessageBox(const TMessageBox &box) {
    TStep step;
    return Next(TStep::Box, box.Text, step) ? step.Result : mrCancel;
}

inline QStringList TScriptedDialogs::AskForFiles(const TFileQuestion &question) {
    TStep step;
    Filters = question.Filters;
    return Next(TStep::Files, question.Caption, step) ? step.Paths : QStringList();
}

inline int TScriptedDialogs::RunForm(QObject &form, const std::function<int()> &) {
    if (const QVariant message = form.property("Message"); message.isValid())
        return ShowMessageBox({{}, message.toString(), {}});
    TStep step;
    return Next(TStep::Form, form.metaObject()->className(), step) ? step.Act(form) : mrCancel;
}
