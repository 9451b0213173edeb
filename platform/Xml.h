#pragma once

#include <QDomDocument>

#include <optional>

// Nothing when the content is no well-formed XML; then faultyLine gets the line at which that shows.
std::optional<QDomDocument> ReadXml(const QByteArray &content, int *faultyLine = nullptr);

// What an encoding is called that a declaration names. Windows writes its code page 936 under the name
// GB2312, which has fewer characters.
QString CodecOfXml(const QString &declared);

// The text of an element whose only child is one text node, else nothing. Text of blanks alone is no text.
std::optional<QString> TextOf(const QDomNode &element);
