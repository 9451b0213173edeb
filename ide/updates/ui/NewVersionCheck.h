#pragma once

#include "platform/WebRequest.h"

#include <QPointer>

#include <functional>

// Looks on the maker's product page for a newer version of the IDE, while the user goes on working. What it
// did is kept in the IDE's settings file, section "Zentra_IDE": the date of the last check ("uploadDate"),
// the version that it found ("webVersion") and the last step that it reached ("WebFunc").
class TNewVersionCheck {
public:
    // One of the two is called for each check: with the newer version, or with a line that tells why there is
    // none.
    TNewVersionCheck(const QString &settingsFile, std::function<void(const QString &version)> onNewer,
                     std::function<void(const QString &line)> onNoneFound);

    // Days: how old the last check must be. False when none is due, or one is under way.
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
    QPointer<QNetworkReply> m_Page; // null while no check is under way
};
