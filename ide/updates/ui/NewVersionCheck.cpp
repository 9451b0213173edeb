#include "ide/updates/ui/NewVersionCheck.h"

#include "ide/updates/ProductPage.h"
#include "platform/Guard.h"
#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QDate>
#include <QTimer>

static const char Section[] = "Zentra_IDE";
static QString DayText(const QDate &day) { return day.toString("yyyyMMdd"); }

TNewVersionCheck::TNewVersionCheck(const QString &settingsFile, std::function<void(const QString &)> onNewer,
                                   std::function<void(const QString &)> onNoneFound)
    : m_SettingsFile(settingsFile), m_OnNewer(std::move(onNewer)), m_OnNoneFound(std::move(onNoneFound)) {}

// Stores the entries in the settings file. Errors are ignored, because the check also works if nothing can
// be stored.
void TNewVersionCheck::Write(const QList<TEntry> &entries) const {
    TIniFile file(m_SettingsFile);
    for (const auto &[key, value] : entries)
        file.WriteString(Section, key, value);
    (void)file.Save();
}

bool TNewVersionCheck::Start(const QString &ownVersion, int days) {
    const QString last = TIniFile(m_SettingsFile).ReadString(Section, "uploadDate");
    if (m_Page || DayText(QDate::currentDate().addDays(-days)) < last) return false;
    Write({{"WebFunc", "InternetOpenUrl"}});
    const QString page = TIniFile(ProgramFolder() + "WebSites.ini").ReadString("Maker", "ProductPage");
    m_Page = m_Network.get(WebRequest(page));
    LimitLength(*m_Page);
    QObject::connect(m_Page, &QNetworkReply::finished, &m_Network, [=, this] {
        // PaintWindows() may have received the answer in the middle of a build. A timer shows the notice later,
        // because PaintWindows() does not run timers.
        QTimer::singleShot(1, &m_Network, [=, this] {
            RunGuarded("NewVersionCheckThread", [&] { Finish(ownVersion); });
        });
    });
    return true;
}

static const char *LastStep(const QNetworkReply &page) {
    if (HttpStatus(page) != 200) return "InternetOpenUrl fail";
    if (!CanDetectTruncation(page)) return "HttpQueryInfo fail";
    return IsSuccessful(page) ? "Catch OK" : "InternetReadFile fail";
}

void TNewVersionCheck::Finish(const QString &ownVersion) {
    QNetworkReply &page = *m_Page;
    const QString step = LastStep(page);
    const bool isRead = step == "Catch OK";
    const QString version = isRead ? ScanProductPage(QString::fromUtf8(page.readAll())) : "";
    QString error;
    if (!IsSuccessful(page))
        error = ErrorOf(page);
    else if (!isRead)
        error = "The product page may be incomplete, because the server did not report its size.";
    else if (version.isEmpty())
        error = "The product page does not contain a version number.";
    page.deleteLater();
    m_Page.clear();
    Write({{"WebFunc", step}, {"uploadDate", DayText(QDate::currentDate())}, {"webVersion", version}});
    if (IsNewerVersion(version, ownVersion))
        m_OnNewer(version);
    else if (error.isEmpty())
        m_OnNoneFound("There is no newer version than " + ownVersion + ".");
    else
        m_OnNoneFound("Could not check for a newer version: " + error);
}
