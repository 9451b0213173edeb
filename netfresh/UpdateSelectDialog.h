#pragma once

#include "netfresh/UpdateService.h"
#include "platform/controls/Form.h"

class QProgressBar;
class QPushButton;
class QTextEdit;
struct TDownload;

// Offers a newer file. The user can download and start it, or save it.
class TUpdateSelectDialog : public TForm {
    Q_OBJECT
public:
    TUpdateSelectDialog(const TUpdateAnswer &update, QWidget *owner);

    int Result; // a TNetfreshResult, valid after the dialog has been closed

    QTextEdit *Message;
    QProgressBar *Progress;
    QPushButton *Execute, *SaveAs, *Cancel;

    void reject() override;

private:
    void ExecuteClick();
    void SaveAsClick();
    TDownload Fetch(const QString &path);
    void ShowProgress(qint64 received, qint64 total, qint64 milliseconds);
    void End(int result, const QString &failure = {});

    const TUpdateAnswer m_Update;
};
