#include "netfresh/Download.h"

#include "netfresh/Netfresh.h"
#include "netfresh/UpdateService.h"
#include "platform/WebRequest.h"

#include <QDir>
#include <QTemporaryFile>

#include <cstdio>
#include <memory>
#include <openssl/evp.h>
#include <openssl/x509.h>

// The key is the one line of base64 between the marks of a PEM file.
static bool IsSignedBy(const QString &key, const QByteArray &content, const QByteArray &signature) {
    const QByteArray bytes = QByteArray::fromBase64(key.toLatin1());
    const auto *start = reinterpret_cast<const unsigned char *>(bytes.constData());
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> publicKey(
        d2i_PUBKEY(nullptr, &start, bytes.size()), EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> check(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    auto data = [](const QByteArray &text) {
        return reinterpret_cast<const unsigned char *>(text.constData());
    };
    return publicKey && EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, publicKey.get()) == 1 &&
           EVP_DigestVerify(check.get(), data(signature), signature.size(), data(content), content.size()) ==
               1;
}

// Sends the content of an address into the file as it comes.
static TDownload Fetch(QNetworkAccessManager &network, const QString &address, QFile &file,
                       const TDownloadProgress &progress) {
    QNetworkReply &reply = *network.get(WebRequest(address));
    qint64 received = 0;
    bool isWritten = true;
    auto save = [&] {
        const QByteArray piece = reply.readAll();
        isWritten = isWritten && file.write(piece) == piece.size();
        received += piece.size();
        if (!isWritten) reply.abort();
        if (progress) progress(received, reply.header(QNetworkRequest::ContentLengthHeader).toLongLong());
    };
    QObject::connect(&reply, &QNetworkReply::readyRead, &file, save);
    WaitForEnd(reply);
    reply.disconnect(&file);

    if (!isWritten || !file.flush()) return {nfCannotWrite, file.errorString()};
    if (CameComplete(reply)) return {};
    const bool isLate = reply.error() == QNetworkReply::OperationCanceledError;
    return {HttpStatus(reply) == 200 ? nfBrokenOff : nfNoFile,
            isLate ? "The server does not answer." : reply.errorString()};
}

// "" when there is none.
static QByteArray SignatureOf(QNetworkAccessManager &network, const QString &address) {
    QNetworkReply &reply = *network.get(WebRequest(address + ".sig"));
    LimitLength(reply);
    WaitForEnd(reply);
    return CameComplete(reply) ? reply.readAll() : QByteArray();
}

TDownload DownloadUrlToFile(const QString &address, const QString &path, const TDownloadProgress &progress) {
    QTemporaryFile file(path + ".XXXXXX"); // private, and gone unless it takes the path's place
    if (!file.open()) return {nfCannotWrite, file.errorString()};
    QNetworkAccessManager network;
    TDownload download = Fetch(network, address, file, progress);
    if (download.Failure) return download;

    if (const QString key = UpdateSetting("PublicKey"); !key.isEmpty())
        if (const QByteArray signature = SignatureOf(network, address); !signature.isEmpty()) {
            file.seek(0);
            download.IsSigned = IsSignedBy(key, file.readAll(), signature);
            if (!download.IsSigned) return {nfWrongSignature, "The signature is wrong."};
        }

    if (std::rename(QFile::encodeName(file.fileName()).constData(), QFile::encodeName(path).constData()) != 0)
        return {nfCannotWrite, "Can not write " + QDir::toNativeSeparators(path)};
    file.setAutoRemove(false);
    return download;
}
