#include "ide/texts/ui/MessageWindow.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"

#include <QLabel>

TForm_MessageWindow *Form_MessageWindow = nullptr;

TForm_MessageWindow::TForm_MessageWindow()
    : Image_MessageWindowPicture(new QLabel), Button_MessageWindowOK(AddAnswer(txNotice, mrOk)) {
    AddBelowMessage(Image_MessageWindowPicture);
}

static QPixmap Picture(int style) {
    static const char *const endings[] = {"_E", "_SC", "_TC"};
    QString name;
    if (style == TForm_MessageWindow::Corvo95ToCorvo96 && g_iLanguage < std::size(endings))
        name = QString("Corvo95_vs_Corvo96_diff%1.bmp").arg(endings[g_iLanguage]);
    else if (style == TForm_MessageWindow::Corvo75ToCorvo76)
        name = "Corvo75_vs_Corvo76_diff.bmp";
    return name.isEmpty() ? QPixmap() : QPixmap(FindFile(ProgramFolder() + "icon/Others/" + name));
}

void TForm_MessageWindow::ShowModalMessage(quint32, const QString &caption, int style, const QString &text) {
    SetMessage(g_iLanguage, caption, text);
    const QPixmap picture = Picture(style);
    Image_MessageWindowPicture->setPixmap(picture);
    Image_MessageWindowPicture->setHidden(picture.isNull());
    ShowModal();
}
