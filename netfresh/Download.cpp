#include "netfresh/Download.h"

#include "netfresh/Netfresh.h"
#include "netfresh/UpdateService.h"
#include "platform/AtomicFileWriter.h"
#include "platform/WebRequest.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/x509.h>

// Returns true if the signature matches the content. "key" is the public key: the base64 text of a PEM file,
// without its first and last line.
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

// Qt often does not know why the data could not be written, for example if the drive becomes full in the
// middle of a block.
static TDownload WriteFailure(const QSaveFile &file) {
    const QString reason = file.errorString(), unknown = QSaveFile().errorString();
    if (reason != unknown) return {nfCannotWrite, reason};
    return {nfCannotWrite, "The file could not be written completely. The drive may be full."};
}

// Writes the received data to "file", and also returns them in "content" for the signature check.
static TDownload Fetch(QNetworkReply &reply, QSaveFile &file, QByteArray &content,
                       const TDownloadProgress &progress) {
    bool isWritten = true;
    auto save = [&] {
        const QByteArray piece = reply.readAll();
        isWritten = isWritten && file.write(piece) == piece.size();
        content += piece;
        if (!isWritten) reply.abort();
        if (progress)
            progress(content.size(), reply.header(QNetworkRequest::ContentLengthHeader).toLongLong());
    };
    QObject::connect(&reply, &QNetworkReply::readyRead, &file, save);
    WaitForReply(reply);
    reply.disconnect(&file);

    if (!isWritten || !file.flush()) return WriteFailure(file);
    if (IsSuccessful(reply)) return {};
    return {HttpStatus(reply) == 200 ? nfBrokenOff : nfNoFile, ErrorOf(reply)};
}

static TDownload CheckSignature(QNetworkAccessManager &network, const QString &address,
                                const QByteArray &content) {
    const QString key = UpdateSetting("PublicKey");
    if (key.isEmpty())
        return {.Reason = "Its signature cannot be checked, because WebSites.ini contains no public key."};
    QNetworkReply &reply = *network.get(WebRequest(address + ".sig"));
    LimitLength(reply);
    WaitForReply(reply);
    if (!IsSuccessful(reply) && HttpStatus(reply) != 404)
        return {.Reason = "Its signature could not be downloaded: " + ErrorOf(reply)};
    const QByteArray signature = IsSuccessful(reply) ? reply.readAll() : QByteArray();
    if (signature.isEmpty()) return {.Reason = "It is not signed."};
    if (!IsSignedBy(key, content, signature))
        return {nfWrongSignature, "The signature of the file is not valid."};
    return {.IsSigned = true};
}

TDownload DownloadUrlToFile(const QString &address, const QString &path, const TDownloadProgress &progress) {
    TAtomicFileWriter file(path);
    if (!file.open(QIODevice::WriteOnly)) return {nfCannotWrite, file.errorString()};
    QNetworkAccessManager network;
    QNetworkReply &reply = *network.get(WebRequest(address));
    QByteArray content;
    if (const TDownload fetched = Fetch(reply, file, content, progress); fetched.Failure) return fetched;

    const TDownload download = CheckSignature(network, address, content);
    if (!download.IsSigned && !CanDetectTruncation(reply))
        return {nfBrokenOff, "The file may be incomplete, because the server did not report its size."};
    if (download.Failure) return download;
    if (!file.Store()) return WriteFailure(file);
    if (!file.commit()) return {nfCannotWrite, file.errorString()};
    return download;
}
