#include "ide/updates/ui/DlgQuery.h"

#include "ide/texts/ui/FormParts.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

TDlgQuery *DlgQuery = nullptr;

TDlgQuery::TDlgQuery()
    : Label1(new QLabel), Label2(new QLabel("Name : ")), Label3(new QLabel), ButExecute(new QPushButton),
      ButSaveAs(new QPushButton), ButCancel(new QPushButton) {
    for (QLabel *label : {Label2, Label3})
        label->setIndent(36);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(GroupOf({Label1, Label2, Label3}));
    rows->addLayout(ButtonRow({ButExecute, ButSaveAs, ButCancel}));
    setMinimumWidth(434);

    connect(ButExecute, &QPushButton::clicked, this, [this] { Choose(Execute); });
    connect(ButSaveAs, &QPushButton::clicked, this, &TDlgQuery::ButSaveAsClick);
    connect(ButCancel, &QPushButton::clicked, this, [this] { Choose(Cancelled); });
}

void TDlgQuery::FormShow() {
    Choice = Nothing;
    ShowTexts(GetLangSmallDialogs,
              {nullptr, this, Label1, nullptr, Label3, ButExecute, ButSaveAs, ButCancel});
}

void TDlgQuery::Choose(TChoice choice) {
    Choice = choice;
    close();
}

void TDlgQuery::ButSaveAsClick() {
    const QString path = AskForFile({.Folder = InitialFolder,
                                     .Name = FileName,
                                     .Filters = "exe file (*.exe);;all files (*.*)",
                                     .Kind = TFileQuestion::SaveFile});
    if (!path.isEmpty()) FileName = path;
    Choose(path.isEmpty() ? Cancelled : Saved);
}
