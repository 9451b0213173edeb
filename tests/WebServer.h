#pragma once

#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>

#include <map>
#include <memory>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

// A local HTTPS server. Its certificate is only valid for "localhost". The test program accepts this
// certificate until the object is deleted.
class TWebServer {
public:
    struct TPage {
        QByteArray Content{};
        int Status = 200;
        enum { Whole, BreaksOff, NeverComes, WithoutLength, Chunked } Way = Whole;
    };
    std::map<QByteArray, TPage> Pages; // the key is the path; for all other paths, the status is 404
    QByteArray Received;               // the text of all requests

    TWebServer() {
        const auto [certificate, key] = MakeCertificate();
        QSslConfiguration own = m_Before, trusting = m_Before;
        own.setLocalCertificate(certificate);
        own.setPrivateKey(key);
        m_Server.setSslConfiguration(own);
        trusting.addCaCertificate(certificate);
        QSslConfiguration::setDefaultConfiguration(trusting);
        m_Server.listen();
        QObject::connect(&m_Server, &QTcpServer::pendingConnectionAvailable, &m_Server, [this] {
            QTcpSocket *socket = m_Server.nextPendingConnection();
            QObject::connect(socket, &QTcpSocket::readyRead, &m_Server,
                             [this, socket, request = QByteArray()]() mutable {
                                 request += socket->readAll();
                                 if (IsWhole(request)) Answer(*socket, std::exchange(request, {}));
                             });
        });
    }

    ~TWebServer() { QSslConfiguration::setDefaultConfiguration(m_Before); }

    QString Address(const QString &path = {}, const QString &host = "localhost") const {
        return QString("https://%1:%2/%3").arg(host).arg(m_Server.serverPort()).arg(path);
    }

private:
    static std::pair<QSslCertificate, QSslKey> MakeCertificate() {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
        X509 *x = certificate.get();
        X509_set_version(x, X509_VERSION_3);
        ASN1_INTEGER_set(X509_get_serialNumber(x), 1);
        X509_gmtime_adj(X509_getm_notBefore(x), -3600);
        X509_gmtime_adj(X509_getm_notAfter(x), 3600);
        X509_set_pubkey(x, key.get());
        X509_NAME_add_entry_by_txt(X509_get_subject_name(x), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char *>("localhost"), -1, -1, 0);
        X509_set_issuer_name(x, X509_get_subject_name(x));
        X509_EXTENSION *names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
        X509_add_ext(x, names, -1);
        X509_EXTENSION_free(names);
        X509_sign(x, key.get(), EVP_sha256());

        auto pem = [](auto write) {
            const std::unique_ptr<BIO, decltype(&BIO_free)> text(BIO_new(BIO_s_mem()), BIO_free);
            write(text.get());
            char *data = nullptr;
            const long length = BIO_get_mem_data(text.get(), &data);
            return QByteArray(data, length);
        };
        return {QSslCertificate(pem([&](BIO *to) { PEM_write_bio_X509(to, x); })),
                QSslKey(pem([&](BIO *to) {
                            PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
                        }),
                        QSsl::Ec)};
    }

    static bool IsWhole(const QByteArray &request) {
        const qsizetype head = request.indexOf("\r\n\r\n");
        const qsizetype length = request.toLower().indexOf("content-length: ");
        const int body = length < 0 ? 0 : request.mid(length + 16).split('\r').first().toInt();
        return head >= 0 && request.size() >= head + 4 + body;
    }

    void Answer(QTcpSocket &socket, const QByteArray &request) {
        Received += request;
        const auto found = Pages.find(request.split(' ').value(1).mid(1));
        const TPage page = found == Pages.end() ? TPage{"No such page", 404} : found->second;
        if (page.Way == TPage::NeverComes) return;
        socket.write("HTTP/1.1 " + QByteArray::number(page.Status) + " Answer\r\nConnection: close\r\n");
        if (page.Way == TPage::Chunked)
            socket.write("Transfer-Encoding: chunked\r\n\r\n" + QByteArray::number(page.Content.size(), 16) +
                         "\r\n" + page.Content + "\r\n0\r\n\r\n");
        else if (page.Way == TPage::WithoutLength)
            socket.write("\r\n" + page.Content);
        else
            socket.write("Content-Length: " + QByteArray::number(page.Content.size()) + "\r\n\r\n" +
                         page.Content.left(page.Content.size() / (page.Way == TPage::BreaksOff ? 2 : 1)));
        socket.disconnectFromHost();
    }

    const QSslConfiguration m_Before = QSslConfiguration::defaultConfiguration();
    QSslServer m_Server;
};
