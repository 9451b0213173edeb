#pragma once

#include <QDomDocument>

#include <optional>

// Chip descriptions, the UI definition and the chip map are stored enciphered: an XML document whose only
// content is the Base64 text of the real one, in AES-256-CBC. The key comes from the password in the settings
// file "ChipFiles.ini" of the program folder.

// The real document, deciphered in memory. Nothing when the file is missing, altered, cut off or plain.
std::optional<QDomDocument> ReadEncipheredXml(const QString &path);

QByteArray ChipFilePassword(const QString &settingsFile);
std::optional<QDomDocument> DecipherXml(const QByteArray &file, const QByteArray &password);
QByteArray EncipherXml(const QByteArray &xml, const QByteArray &password);
