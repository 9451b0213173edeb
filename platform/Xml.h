#pragma once

#include <QDomDocument>

#include <optional>

// Nothing when the content is no well-formed XML.
std::optional<QDomDocument> ReadXml(const QByteArray &content);

// The text of an element whose only child is one text node, else nothing. Text of blanks alone is no text.
std::optional<QString> TextOf(const QDomNode &element);
