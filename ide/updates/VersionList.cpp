#include "ide/updates/VersionList.h"

#include "platform/Files.h"
#include "platform/Xml.h"

static QList<QDomNode> ChildrenOf(const QDomNode &parent) {
    QList<QDomNode> children;
    for (QDomNode child = parent.firstChild(); !child.isNull(); child = child.nextSibling())
        children << child;
    return children;
}

std::optional<QList<TVersionItem>> ReadVersionList(const QString &path) {
    const auto list = ReadXml(ReadFile(path).value_or(QByteArray()));
    if (!list) return {};
    QList<TVersionItem> items;
    for (const QDomNode &item : ChildrenOf(list->documentElement())) {
        QStringList fields;
        for (const QDomNode &field : ChildrenOf(item)) {
            if (!field.hasChildNodes()) return {};
            fields << field.firstChild().nodeValue();
        }
        items << TVersionItem{fields.value(0), fields.value(1), fields.value(2), fields.value(3)};
    }
    return items;
}

QByteArray UpdateRequest(const TVersionItem &item, const QString &xmlNamespace) {
    const QString inner =
        QString("<?xml version='1.0' encoding='utf-8'?>\n <root>\n <oldFileInfo>"
                "\n  <progid>%1</progid> "
                "\n  <verno>%2</verno> "
                "\n  <buildno>%3</buildno>"
                "\n </oldFileInfo> \n </root> \n")
            .arg(item.ProductId.toHtmlEscaped(), item.Version.toHtmlEscaped(), item.Build.toHtmlEscaped());
    return QString("<?xml version=\"1.0\" encoding=\"utf-8\" ?>"
                   "<soap:Envelope xmlns:xsi='http://www.w3.org/2001/XMLSchema-instance'"
                   "  xmlns:xsd='http://www.w3.org/2001/XMLSchema'"
                   "  xmlns:soap='http://schemas.xmlsoap.org/soap/envelope/' >"
                   "<soap:Body><GetNewFiles2 xmlns='%1'><clientXmlstr>%2"
                   "</clientXmlstr></GetNewFiles2></soap:Body></soap:Envelope>")
        .arg(xmlNamespace.toHtmlEscaped(), inner.toHtmlEscaped())
        .toUtf8();
}
