#include "ide/texts/Notice.h"

#include "ide/texts/Multilanguage.h"

int ShowNotice(const QString &text, const QList<int> &buttons) {
    return ShowMessageBox(GetLangMessage(g_iLanguage, txNotice), text, buttons);
}
