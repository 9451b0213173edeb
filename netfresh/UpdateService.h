#pragma once

#include <QString>

// A setting of the section "Updates" in "WebSites.ini".
QString UpdateSetting(const QString &key);

// What the service says of a newer file.
struct TUpdateAnswer {
    int Result; // nfNewer, nfNone, or why the service could not be asked; the texts belong to nfNewer
    QString FileName{}, FileURL{}, VerNo{}, BuildNo{}; // the name without a folder; "" when it is no name
    int Status = 0;                                    // of the answer; 0 when none came
};

// Posts a request of the operation GetNewFiles2. The answer is kept in a file when one is named.
TUpdateAnswer AskUpdateService(const QByteArray &request, const QString &copy = {});
