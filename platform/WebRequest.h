#pragma once

#include <QNetworkAccessManager>
#include <QNetworkReply>

inline int g_iWebTimeLimit = 30000;       // milliseconds without data that end a request
inline qint64 g_iWebTextLimit = 10 << 20; // bytes of an answer that is read in memory

// Over HTTPS alone, and only from a server whose certificate is valid; any other address fails.
QNetworkRequest WebRequest(const QString &address);

// For answers that are read in memory: one that is too long breaks off.
void LimitLength(QNetworkReply &reply);

// Returns when the answer is there or has failed. Windows go on painting; keys and clicks wait.
void WaitForEnd(const QNetworkReply &reply);

int HttpStatus(const QNetworkReply &reply);           // 0 when no answer came
bool IsSuccessful(const QNetworkReply &reply);        // with status 200
QString ErrorOf(const QNetworkReply &reply);          // why it did not
bool CanDetectTruncation(const QNetworkReply &reply); // else a cut answer passes for complete
