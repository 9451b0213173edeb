#pragma once

#include <QNetworkAccessManager>
#include <QNetworkReply>

inline int g_iWebTimeLimit = 30000;       // a request fails after this many milliseconds without data
inline qint64 g_iWebTextLimit = 10 << 20; // the maximum size in bytes for LimitLength()

// Returns a request for a web address. The request fails unless the address begins with "https:" and the
// server has a valid certificate.
QNetworkRequest WebRequest(const QString &address);

// Cancels the request if the response is too long. Call this if you read the whole response into memory.
void LimitLength(QNetworkReply &reply);

// Waits until the request has succeeded or failed. In the meantime, windows are still painted, but keys and
// clicks are only handled afterwards.
void WaitForReply(const QNetworkReply &reply);

int HttpStatus(const QNetworkReply &reply);    // 0 if there was no response
bool IsSuccessful(const QNetworkReply &reply); // true if the response is complete and has the status 200
QString ErrorOf(const QNetworkReply &reply);   // the reason for a failure, as a message for the user
// Returns false if an incomplete response would look like a complete one when the connection breaks off. This
// is the case if the server has not reported the length of the response and does not send it in chunks.
bool CanDetectTruncation(const QNetworkReply &reply);
