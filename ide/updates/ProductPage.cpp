#include "ide/updates/ProductPage.h"

#include <QRegularExpression>
#include <QVersionNumber>

QString ScanProductPage(const QString &page) {
    // The text of the link, which "<" ends. Its address may hold the name, too, and the text before it the
    // product's.
    static const QRegularExpression name("Zentra_IDE(?i:VersionV)?(\\d[^<>\"\\s]{0,99})\\.exe<");
    QString version = name.match(page).captured(1).toUpper();
    if (const qsizetype build = version.indexOf("BUILD"); build >= 0) version.replace(build, 5, ".");
    return version;
}

bool IsNewerVersion(const QString &version, const QString &than) {
    return QVersionNumber::fromString(version) > QVersionNumber::fromString(than);
}
