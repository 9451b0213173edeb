#include "netfresh/UpdateSelectDialog.h"

#include "netfresh/Download.h"
#include "netfresh/Netfresh.h"
#include "platform/Process.h"
#include "platform/controls/KeyPause.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QProgressBar>
#include <QPushButton>
#include <QTextEdit>

TUpdateSelectDialog::TUpdateSelectDialog(const TUpdateAnswer &update, QWidget *owner)
    : TForm(owner), Result(nfCancelled), Message(new QTextEdit), Progress(new QProgressBar),
      Execute(new QPushButton("Execute")), SaveAs(new QPushButton("Save as...")),
      Cancel(new QPushButton("Cancel")), m_Update(update) {
    setWindowTitle("There are new version");
    Message->setReadOnly(true);
    Message->document()->setDefaultTextOption(QTextOption(Qt::AlignHCenter));
    Message->setPlainText(QString("New Version Is : v%1build%2   If you want to update, please press "
                                  "\"Execute\" or \"Save as...\" else press \"Cancel\".")
                              .arg(update.VerNo, update.BuildNo));
    Progress->setValue(0);
    Progress->setFormat({});
    Execute->setDefault(true);

    auto *buttons = new QHBoxLayout;
    for (QPushButton *button : {Execute, SaveAs, Cancel})
        buttons->addWidget(button);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(Message);
    rows->addWidget(Progress);
    rows->addLayout(buttons);
    resize(420, 200);
    Execute->setFocus();

    connect(Execute, &QPushButton::clicked, this, &TUpdateSelectDialog::ExecuteClick);
    connect(SaveAs, &QPushButton::clicked, this, &TUpdateSelectDialog::SaveAsClick);
    connect(Cancel, &QPushButton::clicked, this, &TUpdateSelectDialog::reject);
}

void TUpdateSelectDialog::reject() {
    if (Cancel->isEnabled()) TForm::reject(); // Esc and the close box must not interrupt a download
}

// The user may press Return twice in the previous dialog, so the question ignores keys at first (PauseHint).
static bool ConfirmOverwrite(const QString &path) {
    const QString question = QDir::toNativeSeparators(path) + " already exists.\nDo you want to replace it?";
    return !QFileInfo::exists(path) ||
           TDialogs::Current().ShowMessageBox({"Save As", question, {mrYes, mrNo}, PauseHint}) == mrYes;
}

// Downloads the file to the current folder and starts it if its signature is valid.
void TUpdateSelectDialog::ExecuteClick() {
    if (m_Update.FileName.isEmpty())
        return End(nfCannotWrite, "The server did not send a valid file name. Please try again, and use "
                                  "\"Save as...\" to choose a name.");
    const QString path = QDir::current().filePath(m_Update.FileName);
    if (!ConfirmOverwrite(path)) return;
    const TDownload download = Fetch(path);
    if (download.Failure) return;

    const QString saved = "The file was saved as " + QDir::toNativeSeparators(path);
    if (!download.IsSigned) return End(nfNotStarted, saved + ", but was not started.\n" + download.Reason);
    QFile::setPermissions(path, QFile::permissions(path) | QFile::ExeOwner);
    if (!StartProgram(path, {})) return End(nfNotStarted, saved + ", but could not be started.");
    End(nfExecuted);
}

void TUpdateSelectDialog::SaveAsClick() {
    const QString &name = m_Update.FileName;
    const QString path = AskForFile({.Caption = "Save As",
                                     .Folder = QDir::currentPath(),
                                     .Name = name.size() < 256 ? name : QString(),
                                     .Filters = "EXE Files (*.exe);;All Files (*.*)",
                                     .Kind = TFileQuestion::SaveFile});
    if (path.isEmpty() || !ConfirmOverwrite(path)) return;
    if (!Fetch(path).Failure) End(nfNewer);
}

// Downloads the file. If this fails, shows the reason and closes the dialog.
TDownload TUpdateSelectDialog::Fetch(const QString &path) {
    Message->setPlainText(
        QString(" Download \"%1\" to  \"%2\"").arg(m_Update.FileURL, QDir::toNativeSeparators(path)));
    setWindowTitle("Please wait moment.....");
    for (QPushButton *button : {Cancel, SaveAs, Execute})
        button->setEnabled(false);
    QElapsedTimer time;
    time.start();
    const TDownload download = DownloadUrlToFile(m_Update.FileURL, path, [&](qint64 received, qint64 total) {
        ShowProgress(received, total, std::max<qint64>(time.elapsed(), 10));
    });
    if (download.Failure) End(download.Failure, "The download has failed.\n" + download.Reason);
    return download;
}

void TUpdateSelectDialog::ShowProgress(qint64 received, qint64 total, qint64 milliseconds) {
    if (total > 0) Progress->setValue(int(received * 100 / total));
    Progress->setFormat(QString::asprintf("%lld KB / %lld KB @ %1.1f KB/s", received / 1024, total / 1024,
                                          double(received) / double(milliseconds) * 1000 / 1024));
}

void TUpdateSelectDialog::End(int result, const QString &failure) {
    if (!failure.isEmpty()) ShowMessageBox("Update", failure);
    Result = result;
    accept();
}
