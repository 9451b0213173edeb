#pragma once

#include <QNetworkAccessManager>
#include <QNetworkReply>

inline int g_iWebTimeLimit = 30000;       // a request fails after this many milliseconds without data
inline qint64 g_iWebTextLimit = 10 << 20; // the maximum size in bytes for LimitLength()

// Returns a request for a web address. It fails unless the address begins with "https:" and the server has a
// valid certificate.
QNetworkRequest WebRequest(const QString &address);

// Cancels the request if the answer is too long. Call this if you read the whole answer into memory.
void LimitLength(QNetworkReply &reply);

// Waits until the request has succeeded or failed. In the meantime, windows are still painted, but keys and
// clicks are only handled afterwards.
void WaitForEnd(const QNetworkReply &reply);

int HttpStatus(const QNetworkReply &reply);    // 0 if there was no answer
bool IsSuccessful(const QNetworkReply &reply); // true if the answer is complete and has the status 200
QString ErrorOf(const QNetworkReply &reply);   // the reason for a failure, as a message for the user
// Returns false if the server reported no length and did not send the answer in chunks. In this case, nobody
// notices if the end of the answer is missing.
bool CanDetectTruncation(const QNetworkReply &reply);
