#include "platform/Xml.h"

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

QString Trimmed(const QString &text) {
    qsizetype start = 0, end = text.size();
    while (start < end && text[start] <= QChar(32))
        ++start;
    while (end > start && text[end - 1] <= QChar(32))
        --end;
    return text.mid(start, end - start);
}
