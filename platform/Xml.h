#pragma once

#include <QDomDocument>

#include <optional>

// Nothing when the content is no well-formed XML; then faultyLine gets the line at which that shows.
std::optional<QDomDocument> ReadXml(const QByteArray &content, int *faultyLine = nullptr);

// The text of an element whose only child is one text node, else nothing. Text of blanks alone is no text.
std::optional<QString> TextOf(const QDomNode &element);
