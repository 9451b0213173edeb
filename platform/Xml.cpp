#include "platform/Xml.h"

#include "platform/Text.h"

#include <QXmlStreamReader>

// A document of a hundred thousand levels takes half a minute, or all of the stack. No file of use has many.
static bool IsTooDeep(const QByteArray &content) {
    QXmlStreamReader reader(content);
    int depth = 0;
    while (!reader.atEnd() && depth < 1000) {
        reader.readNext();
        depth += reader.isStartElement() - reader.isEndElement();
    }
    return !reader.atEnd();
}

std::optional<QDomDocument> ReadXml(const QByteArray &content, int *faultyLine) {
    QDomDocument document;
    if (IsTooDeep(content) || !document.setContent(content, nullptr, faultyLine)) return {};
    return document;
}

std::optional<QString> TextOf(const QDomNode &element) {
    QDomNode only = element.firstChild();
    if (!only.isText() || only.isCDATASection() || !only.nextSibling().isNull()) return {};
    QString text = only.nodeValue();
    if (Trimmed(text).isEmpty()) return {};
    return text;
}
