#include "platform/WebRequest.h"

#include <QEventLoop>

QNetworkRequest WebRequest(const QString &address) {
    const QUrl url(address); // also encodes spaces and other invalid characters
    QNetworkRequest request(url.isValid() && url.scheme() == "https" ? url : QUrl());
    request.setTransferTimeout(g_iWebTimeLimit);
    request.setAttribute(QNetworkRequest::CacheLoadControlAttribute, QNetworkRequest::AlwaysNetwork);
    // HTTP/2 is disabled, because Qt 6.8 does not report when a connection breaks off in the middle of an
    // HTTP/2 response.
    request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
    request.setRawHeader("Accept", "*/*");
    // Without this header, the server may compress the response and report its compressed length.
    request.setRawHeader("Accept-Encoding", "identity");
    return request;
}

static const char TooLongProperty[] = "IsTooLong"; // a property of replies that LimitLength() has cancelled

void LimitLength(QNetworkReply &reply) {
    QObject::connect(&reply, &QNetworkReply::readyRead, &reply, [&reply] {
        if (reply.bytesAvailable() <= g_iWebTextLimit) return;
        reply.setProperty(TooLongProperty, true);
        reply.abort();
    });
}

void WaitForReply(const QNetworkReply &reply) {
    QEventLoop loop;
    QObject::connect(&reply, &QNetworkReply::finished, &loop, &QEventLoop::quit);
    if (!reply.isFinished()) loop.exec(QEventLoop::ExcludeUserInputEvents);
}

int HttpStatus(const QNetworkReply &reply) {
    return reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}

bool IsSuccessful(const QNetworkReply &reply) {
    return reply.isFinished() && reply.error() == QNetworkReply::NoError && HttpStatus(reply) == 200;
}

QString ErrorOf(const QNetworkReply &reply) {
    if (reply.property(TooLongProperty).toBool()) return "The server's response is too long.";
    // WebRequest() returns a request without an address in this case.
    if (reply.url().isEmpty()) return "The address is not valid. It must begin with \"https://\".";
    const bool isLate = reply.error() == QNetworkReply::OperationCanceledError ||
                        reply.error() == QNetworkReply::TimeoutError; // Qt 6.11 reports this error instead
    return isLate ? "The server does not answer." : reply.errorString();
}

bool CanDetectTruncation(const QNetworkReply &reply) {
    return reply.header(QNetworkRequest::ContentLengthHeader).isValid() ||
           reply.rawHeader("Transfer-Encoding").toLower().endsWith("chunked");
}
