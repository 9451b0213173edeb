#pragma once

#include <QDomDocument>

#include <optional>

// Chip descriptions, the UI definition and the chip map are stored enciphered: an XML document whose only
// content is Base64 text of the AES-256-CBC form of the real document. The password stands in the settings
// file "ChipFiles.ini" of the program folder.

// The real document, deciphered in memory; its document element is the file's root. Nothing when the file is
// missing, altered, cut off or not enciphered at all.
std::optional<QDomDocument> ReadEncipheredXml(const QString &path);

// The other way round, for the program that makes the files.
QByteArray EncipherXml(const QByteArray &xml, const QByteArray &password);
std::optional<QDomDocument> DecipherXml(const QByteArray &file, const QByteArray &password);
