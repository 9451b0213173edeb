#pragma once

#include <QNetworkAccessManager>
#include <QNetworkReply>

inline int g_iWebTimeLimit = 30000;       // a request fails after this many milliseconds without data
inline qint64 g_iWebTextLimit = 10 << 20; // the maximum size in bytes for LimitLength()

// Returns a request for a web address. It fails unless the address begins with "https:" and the server has a
// valid certificate.
QNetworkRequest WebRequest(const QString &address);

// Cancels the request if the response is too long. Call this if you read the whole response into memory.
void LimitLength(QNetworkReply &reply);

// Waits until the request has succeeded or failed. In the meantime, windows are still painted, but keys and
// clicks are only handled afterwards.
void WaitForEnd(const QNetworkReply &reply);

int HttpStatus(const QNetworkReply &reply);    // 0 if there was no response
bool IsSuccessful(const QNetworkReply &reply); // true if the response is complete and has the status 200
QString ErrorOf(const QNetworkReply &reply);   // the reason for a failure, as a message for the user
// Returns false if the server did not report the length of the response and did not send it in chunks. If the
// connection breaks off then, the incomplete response looks like a complete one.
bool CanDetectTruncation(const QNetworkReply &reply);
