#include "platform/Xml.h"

#include "platform/Text.h"

std::optional<QDomDocument> ReadXml(const QByteArray &content) {
    QDomDocument document;
    if (!document.setContent(content)) return {};
    return document;
}

std::optional<QString> TextOf(const QDomNode &element) {
    QDomNode only = element.firstChild();
    if (!only.isText() || only.isCDATASection() || !only.nextSibling().isNull()) return {};
    QString text = only.nodeValue();
    if (Trimmed(text).isEmpty()) return {};
    return text;
}
