#include "ide/production/ui/OfferDocument.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/YesNoWindow.h"

#include <QDesktopServices>
#include <QDir>
#include <QUrl>

bool OfferDocument(const QString &document, bool isCreated) {
    const QString name = "\"" + QDir::toNativeSeparators(document) + "\"";
    if (!isCreated) {
        ShowMessageBox({}, name + " create fail !\n\n");
        return false;
    }
    Form_YesNoWindow->SetMessage(g_iLanguage, GetLangMessage(g_iLanguage, txNotice),
                                 name + " create success.\nDo you want to open this file? ");
    if (Form_YesNoWindow->ShowModal() == mrYes && !QDesktopServices::openUrl(QUrl::fromLocalFile(document)))
        ShowMessageBox({}, GetLangMessage(g_iLanguage, txCannotOpenFile));
    return true;
}
