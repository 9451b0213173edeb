#pragma once

#include <QString>

// Returns a value from the section "Updates" of "WebSites.ini".
QString UpdateSetting(const QString &key);

// The answer of the update service.
struct TUpdateAnswer {
    int Result; // nfNewer, nfNone, or the reason why the request failed

    // These members describe the newer file. FileName has no folder, and is "" if the service sent no
    // safe name.
    QString FileName{}, FileURL{}, VerNo{}, BuildNo{};

    int Status = 0; // HTTP status; 0: the server did not answer
};

// Sends a SOAP request for the operation GetNewFiles2. If "copy" is not "", the XML text of the answer is
// also saved under this path. Shows a message if the answer is not valid XML.
TUpdateAnswer AskUpdateService(const QByteArray &request, const QString &copy = {});
