#include "ide/shell/ui/AboutWindow.h"

#include "ide/chip/UiProcess.h"
#include "ide/shell/ui/Banner.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/FileVersion.h"
#include "platform/IniFile.h"
#include "platform/Paths.h"
#include "platform/Process.h"

#include <QCoreApplication>
#include <QLabel>
#include <QVBoxLayout>

TForm_AboutWindow *Form_AboutWindow = nullptr;

static QLabel *VersionOfTool(const QString &tool, int releaseDigits = 1) {
    auto *line = new QLabel;
    const auto version = FileVersionOf(FindProgram(ProgramFolder() + "Library/CHIPLIB", tool));
    line->setVisible(version.has_value());
    if (version)
        line->setText(QString("%1.exe Version : %2.%3.%4")
                          .arg(tool)
                          .arg(version->at(0))
                          .arg(version->at(1))
                          .arg(version->at(2), releaseDigits, 10, QChar('0')));
    return line;
}

TForm_AboutWindow::TForm_AboutWindow()
    : Image_banner(new QLabel), Label_IDEProductNameAndVersion(new QLabel),
      Label_FennasmProductNameAndVersion(VersionOfTool("fennasm")),
      Label_FennccProductNameAndVersion(VersionOfTool("fenncc", 2)),
      Label_FennlinkProductNameAndVersion(VersionOfTool("fennlink")), Label_Velmor(new QLabel),
      Label_VelmorSite(new QLabel), Label_Notice(new QLabel) {
    QFont large = font();
    large.setPointSizeF(large.pointSizeF() * 1.3);
    Label_IDEProductNameAndVersion->setFont(large);
    Label_VelmorSite->setOpenExternalLinks(true);
    Label_Notice->setWordWrap(true);

    auto *lines = new QVBoxLayout;
    lines->setContentsMargins(18, 12, 18, 18);
    for (QLabel *line : {Label_IDEProductNameAndVersion, Label_FennasmProductNameAndVersion,
                         Label_FennccProductNameAndVersion, Label_FennlinkProductNameAndVersion})
        lines->addWidget(line);
    lines->addSpacing(18);
    for (QLabel *line : {Label_Velmor, Label_VelmorSite, Label_Notice})
        lines->addWidget(line);

    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->addWidget(Image_banner);
    rows->addLayout(lines);
    rows->setSizeConstraint(QLayout::SetFixedSize);
}

void TForm_AboutWindow::SetBrand(const TUiProcess &ui) {
    const QPixmap otherBanner(ui.IsOwnBrand ? QString() : FindFile(ProgramFolder() + "Banner.bmp"));
    Image_banner->setPixmap(otherBanner.isNull() ? ProductBanner(ui.ApTitle, {454, 110}) : otherBanner);

    if (const auto version = FileVersionOf(QCoreApplication::applicationFilePath()))
        Label_IDEProductNameAndVersion->setText(ui.ApTitle + " Version : " + VersionText(*version));
    Label_Velmor->setText(ui.ID + " technology inc.");
    Label_Notice->setText(ui.CopyRight);

    const QString site =
        TIniFile(ProgramFolder() + "WebSites.ini").ReadString("Maker", "Site").toHtmlEscaped();
    Label_VelmorSite->setText(QString("<a href=\"%1\">%1</a>").arg(site));
    Label_VelmorSite->setVisible(ui.IsOwnBrand && !site.isEmpty());
}

void TForm_AboutWindow::FormShow() { ShowTexts(GetLangAboutDialog, {this}); }
