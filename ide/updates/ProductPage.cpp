#include "ide/updates/ProductPage.h"

#include <QRegularExpression>
#include <QVersionNumber>

QString ScanProductPage(const QString &page) {
    // The "<" makes sure that the file name is the text of a link, not part of its address.
    static const QRegularExpression name("Zentra_IDE(?i:VersionV)?(\\d[^<>\"\\s]{0,99})\\.exe<");
    QString version = name.match(page).captured(1).toUpper();
    if (const qsizetype build = version.indexOf("BUILD"); build >= 0) version.replace(build, 5, ".");
    return version;
}

// Converts a version from ScanProductPage(). In file names, version 2.0.3.6 is written as V203Build06, for
// which ScanProductPage() returns "203.06". This function turns it into 2.0.3.6 again.
static QVersionNumber ReadVersion(QString version) {
    static const QRegularExpression withoutDots(R"(^(\d+)(\d)(\d)(?!\d|\.\d+\.))");
    return QVersionNumber::fromString(version.replace(withoutDots, R"(\1.\2.\3)"));
}

bool IsNewerVersion(const QString &version, const QString &installed) {
    return ReadVersion(version) > ReadVersion(installed);
}
