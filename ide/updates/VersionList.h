#pragma once

#include <QStringList>

#include <optional>

// An item of the list, by the position of its fields.
struct TVersionItem {
    QString FileName, ProductId, Version, Build;
};

// The items of "VersionList.ini", an XML document in spite of its name. Nothing when it cannot be read.
std::optional<QList<TVersionItem>> ReadVersionList(const QString &path);

// The text that asks the update service for a newer file of the item. Space is the service's namespace.
QByteArray UpdateRequest(const TVersionItem &item, const QString &xmlNamespace);
