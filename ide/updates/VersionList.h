#pragma once

#include <QStringList>

#include <optional>

// An entry of "VersionList.ini", the list of the data files that can be updated. The fields of an entry are
// recognised by their order, not by their names.
struct TVersionItem {
    QString FileName, ProductId, Version, Build;
};

// Reads "VersionList.ini", which is an XML document in spite of its name. Returns nothing if the file cannot
// be read or contains an empty field.
std::optional<QList<TVersionItem>> ReadVersionList(const QString &path);

// Returns the SOAP request that asks the update service whether there is a newer file for the item.
QByteArray UpdateRequest(const TVersionItem &item, const QString &xmlNamespace);
