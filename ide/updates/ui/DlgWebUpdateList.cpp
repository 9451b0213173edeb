#include "ide/updates/ui/DlgWebUpdateList.h"

#include "ide/texts/ui/FormParts.h"

#include <QPushButton>

TDlgWebUpdateList *DlgWebUpdateList = nullptr;

TDlgWebUpdateList::TDlgWebUpdateList() {
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint); // no close box
    resize(425, 340);
}

void TDlgWebUpdateList::FormShow() {
    ShowTexts(GetLangSmallDialogs, {this, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, ButCancel,
                                    nullptr, nullptr, nullptr, ButOk});
}

void TDlgWebUpdateList::reject() {
    IsAccepted = false;
    TForm::reject();
}
