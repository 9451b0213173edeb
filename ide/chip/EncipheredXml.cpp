#include "ide/chip/EncipheredXml.h"

#include "platform/Files.h"
#include "platform/IniFile.h"
#include "platform/Paths.h"
#include "platform/Xml.h"

#include <QCryptographicHash>
#include <QRegularExpression>
#include <QStringDecoder>

#include <openssl/evp.h>

#include <memory>

// Derives the key from the password. The key needs 32 bytes, but a SHA-1 hash only has 20. So the hash of the
// password is combined with two different paddings, and both results are hashed again. The key consists of
// the first 32 bytes of these two hashes.
static QByteArray KeyOf(const QByteArray &password) {
    auto sha1 = [](const QByteArray &bytes) {
        return QCryptographicHash::hash(bytes, QCryptographicHash::Sha1);
    };
    QByteArray hash = sha1(password), inner(64, 0x36), outer(64, 0x5C);
    for (qsizetype i = 0; i < hash.size(); ++i) {
        inner[i] = inner[i] ^ hash[i];
        outer[i] = outer[i] ^ hash[i];
    }
    return (sha1(inner) + sha1(outer)).left(32);
}

enum TDirection { Decipher = 0, Encipher = 1 };

static std::optional<QByteArray> Aes(const QByteArray &input, const QByteArray &password,
                                     TDirection direction) {
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                            EVP_CIPHER_CTX_free);
    QByteArray key = KeyOf(password), start(16, 0), output(input.size() + 16, 0);
    auto bytes = [](const QByteArray &array) {
        return reinterpret_cast<const unsigned char *>(array.constData());
    };
    auto *out = reinterpret_cast<unsigned char *>(output.data());
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytes(key), bytes(start), direction) ||
        !EVP_CipherUpdate(context.get(), out, &size, bytes(input), int(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + size, &rest))
        return {};
    return output.left(size + rest);
}

// Decodes Base64 text. Ignores characters that do not belong to Base64, and an incomplete group at the end.
static QByteArray FromBase64(const QString &text) {
    static const QRegularExpression foreign("[^A-Za-z0-9+/=]");
    QByteArray digits = QString(text).remove(foreign).toLatin1();
    return QByteArray::fromBase64(digits.left(digits.size() / 4 * 4));
}

static std::optional<QDomDocument> Parse(const QByteArray &xml, const QString &encoding) {
    QStringDecoder decoder(CodecOfXml(encoding).toLatin1().constData());
    QString text = decoder(xml);
    QDomDocument document;
    if (!decoder.isValid() || decoder.hasError() || !document.setContent(text)) return {};
    return document;
}

std::optional<QDomDocument> DecipherXml(const QByteArray &file, const QByteArray &password) {
    // The file is an XML document that contains the encrypted document as text. It only consists of ASCII
    // characters, so its encoding declaration does not matter for this step.
    QDomDocument document;
    if (!document.setContent(DecodeText(file, OwnFile).Text)) return {};

    // The encoding declaration of the file applies to the encrypted document. If the file declares no
    // encoding, or if the file itself is in UTF-16, the encrypted document is in UTF-8.
    static const QRegularExpression declared("encoding\\s*=\\s*[\"']([^\"']+)");
    QString declaration = document.firstChild().nodeValue();
    QString encoding = declared.match(declaration).captured(1);
    bool isWide = file.startsWith("\xFF\xFE");
    auto text = TextOf(document.documentElement());
    auto content = text ? Aes(FromBase64(*text), password, Decipher) : std::nullopt;
    auto inside = content ? Parse(*content, isWide || encoding.isEmpty() ? "UTF-8" : encoding) : std::nullopt;
    if (!inside) return {};
    if (!encoding.isEmpty()) document.firstChild().setNodeValue(declaration.replace(encoding, "UTF-8"));
    document.replaceChild(document.importNode(inside->documentElement(), true), document.documentElement());
    return document;
}

QByteArray EncipherXml(const QByteArray &xml, const QByteArray &password) {
    QByteArray text = Aes(xml, password, Encipher).value_or(QByteArray()).toBase64();
    for (qsizetype end = 76; end < text.size(); end += 77)
        text.insert(end, '\n');
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<Enciphered>\n" + text + "\n</Enciphered>\n";
}

QByteArray ChipFilePassword(const QString &settingsFile) {
    return TIniFile(settingsFile).ReadString("ChipFiles", "Password").toLatin1();
}

std::optional<QDomDocument> ReadEncipheredXml(const QString &path) {
    QString found = FindFile(path);
    auto file = found.isEmpty() ? std::nullopt : ReadFile(found);
    if (!file) return {};
    return DecipherXml(*file, ChipFilePassword(ProgramFolder() + "ChipFiles.ini"));
}
