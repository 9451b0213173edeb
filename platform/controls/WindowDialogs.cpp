#include "platform/controls/WindowDialogs.h"

#include "platform/Paths.h"
#include "platform/controls/Form.h"
#include "platform/controls/KeyPause.h"

#include <QApplication>
#include <QFileDialog>
#include <QHeaderView>
#include <QMessageBox>
#include <QPushButton>
#include <QRegularExpression>
#include <QTreeView>

#include <optional>

static const struct {
    int Result;
    QMessageBox::StandardButton Button;
} Buttons[] = {{mrOk, QMessageBox::Ok},   {mrCancel, QMessageBox::Cancel}, {mrIgnore, QMessageBox::Ignore},
               {mrYes, QMessageBox::Yes}, {mrNo, QMessageBox::No},         {mrAll, QMessageBox::YesToAll}};

int TWindowDialogs::ShowMessageBox(const TMessageBox &box) {
    QMessageBox window(QMessageBox::NoIcon, box.Caption, box.Text, QMessageBox::NoButton, OwnerOf(nullptr));
    window.setTextFormat(Qt::PlainText);
    for (const auto &[result, button] : Buttons)
        if (box.Buttons.contains(result)) window.addButton(button);
    // Without a Cancel button, Esc and the close box would mean No, and the user might lose his work. The
    // hidden button prevents this.
    if (box.Buttons.contains(mrNo) && !box.Buttons.contains(mrCancel))
        window.addButton(QMessageBox::Cancel)->hide();
    std::optional<TKeyPause> pause;
    if (!box.KeyHint.isEmpty()) pause.emplace(window, box.KeyHint);
    const int pressed = window.exec();
    for (const auto &[result, button] : Buttons)
        if (pressed == button) return result;
    return mrCancel;
}

// Returns the extension that is added if the user types a file name without one: "c" for "C files (*.c *.h)".
static QString Suffix(const QString &filter) {
    static const QRegularExpression first("\\(\\s*\\*\\.(\\w+)");
    return first.match(filter).captured(1);
}

QString WithoutAccessKey(QString text) {
    static const QRegularExpression accessKey("\\(&\\w\\)|&");
    return text.remove(accessKey);
}

QStringList TWindowDialogs::AskForFiles(const TFileQuestion &question) {
    QFileDialog dialog(OwnerOf(nullptr), WithoutAccessKey(question.Caption),
                       question.Folder.isEmpty() ? m_LastFolder : question.Folder);
    switch (question.Kind) {
    case TFileQuestion::OpenFile:
        dialog.setFileMode(QFileDialog::ExistingFile);
        break;
    case TFileQuestion::OpenFiles:
        dialog.setFileMode(QFileDialog::ExistingFiles);
        break;
    case TFileQuestion::PickFolder:
        dialog.setFileMode(QFileDialog::Directory);
        dialog.setOption(QFileDialog::ShowDirsOnly);
        break;
    case TFileQuestion::SaveFile:
        dialog.setAcceptMode(QFileDialog::AcceptSave);
        dialog.setOption(QFileDialog::DontConfirmOverwrite); // the callers ask whether to overwrite a file
        QObject::connect(&dialog, &QFileDialog::filterSelected, &dialog,
                         [&](const QString &filter) { dialog.setDefaultSuffix(Suffix(filter)); });
        break;
    }
    if (!question.Filters.isEmpty()) {
        // In Qt, "*.*" does not match file names without an extension.
        dialog.setNameFilters(QString(question.Filters).replace("*.*", "*").split(";;"));
        dialog.selectNameFilter(dialog.nameFilters().value(question.Filter));
        dialog.setDefaultSuffix(Suffix(dialog.selectedNameFilter()));
    }
    if (!question.Name.isEmpty()) dialog.selectFile(question.Name);
    // In Qt's own file dialog, the user could move a file to another folder by mistake, because dragging the
    // file onto a folder moves it without a question.
    for (const char *name : {"listView", "treeView"})
        if (auto *files = dialog.findChild<QAbstractItemView *>(name))
            files->setDragDropMode(QAbstractItemView::DragOnly);
    // Qt's own file dialog is too narrow: it truncates sizes and dates.
    if (auto *files = dialog.findChild<QTreeView *>("treeView")) {
        files->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        files->header()->setSectionResizeMode(0, QHeaderView::Stretch);
        dialog.resize(860, 520);
    }
    if (!dialog.exec()) return {};
    m_LastFolder = dialog.directory().path();
    QStringList files = dialog.selectedFiles();
    if (question.Kind != TFileQuestion::SaveFile) return files;
    // The user may enter "src\main.c". If a project is open, the IDE writes to "src/main.c", so the callers
    // must get this path. Otherwise, they would not notice that the file exists, and would overwrite it
    // without asking. The name of the open folder may really contain a backslash, so it is not changed.
    const QString folder = m_LastFolder + "/";
    for (QString &file : files) {
        const qsizetype name = file.startsWith(folder) ? folder.size() : 0;
        file = file.left(name) + WithSlashes(file.mid(name));
    }
    return files;
}

int TWindowDialogs::RunForm(QObject &, const std::function<int()> &run) { return run(); }

void InstallWindowDialogs() {
    static TWindowDialogs dialogs;
    TDialogs::Install(&dialogs);
}
