#include "ide/board/ui/FormIRCF.h"

#include "ide/texts/Multilanguage.h"
#include "platform/controls/QuietWait.h"

#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

TFormIRCF *FormIRCF = nullptr;

TFormIRCF::TFormIRCF() : Label_meg(new QLabel), ButOk(new QPushButton("OK")) {
    setWindowTitle("Calculate The Best IRCF");
    setMinimumSize(309, 144);
    Label_meg->setAlignment(Qt::AlignCenter);
    auto *rows = new QVBoxLayout(this);
    rows->addWidget(Label_meg, 1);
    rows->addWidget(ButOk, 0, Qt::AlignCenter);
    connect(ButOk, &QPushButton::clicked, this, &TFormIRCF::accept);
}

void TFormIRCF::CalculateBestIRCF(const std::function<bool()> &calibrate) {
    Label_meg->setText("The value of best IRCF is calculating...");
    ButOk->hide();
    show();
    PaintWindows();
    const bool isDone = calibrate();
    hide();
    if (!isDone) return;
    Label_meg->setText(GetLangMessage(g_iLanguage, txIrcfCalculated));
    ButOk->show();
    ShowModal();
}
