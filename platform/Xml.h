#pragma once

#include <QDomDocument>

#include <optional>

// Reads an XML document. Returns nothing if it is not well-formed, and then writes the line of the error to
// *faultyLine. Also returns nothing if the document has 1000 or more nested levels, but then leaves
// *faultyLine unchanged.
std::optional<QDomDocument> ReadXml(const QByteArray &content, int *faultyLine = nullptr);

// Returns the name of the encoding in which a document must be read if it declares the encoding "declared".
// For "GB2312", this is "GB18030": Windows writes "GB2312" into files in its code page 936, which has more
// characters than GB2312.
QString CodecOfXml(const QString &declared);

// Returns the text of an element. Returns nothing if the element contains anything besides text, or
// only blanks.
std::optional<QString> TextOf(const QDomNode &element);
