#pragma once

#include <QDomDocument>

#include <optional>

// Chip descriptions, the UI definition and the chip map are encrypted XML documents. Each file is itself an
// XML document that only contains the encrypted document as Base64 text. The encryption is AES-256-CBC, and
// the key is derived from the password in the file "ChipFiles.ini" in the program folder.

// Returns the decrypted document. Returns nothing if the file is missing, damaged or not encrypted.
std::optional<QDomDocument> ReadEncipheredXml(const QString &path);

QByteArray ChipFilePassword(const QString &settingsFile);
std::optional<QDomDocument> DecipherXml(const QByteArray &file, const QByteArray &password);
QByteArray EncipherXml(const QByteArray &xml, const QByteArray &password);
