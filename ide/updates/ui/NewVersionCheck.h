#pragma once

#include "platform/WebRequest.h"

#include <QPointer>

#include <functional>

// Searches the maker's product page for a newer version of the IDE, in the background. The section
// "Zentra_IDE" of the settings file contains the date of the last check ("uploadDate"), the version on the
// page ("webVersion") and the last step of the check ("WebFunc").
class TNewVersionCheck {
public:
    // At the end of each check, one of the two functions is called: onNewer with the newer version, or
    // onNoneFound with a message that explains why none was found.
    TNewVersionCheck(const QString &settingsFile, std::function<void(const QString &version)> onNewer,
                     std::function<void(const QString &line)> onNoneFound);

    // Starts a check. Returns false if the last check was less than "days" days ago, or is still running.
    bool Start(const QString &ownVersion, int days);

private:
    struct TEntry {
        const char *Key;
        QString Value;
    };
    void Write(const QList<TEntry> &entries) const;
    void Finish(const QString &ownVersion);

    const QString m_SettingsFile;
    std::function<void(const QString &)> m_OnNewer, m_OnNoneFound;
    QNetworkAccessManager m_Network;
    QPointer<QNetworkReply> m_Page; // null if no check is running
};
