#include "platform/Xml.h"

#include "platform/Text.h"

#include <QRegularExpression>
#include <QXmlStreamReader>

// Returns true if a document has 1000 or more nested levels. Real files only have a few levels, but a
// document with a hundred thousand levels would take half a minute to read, or overflow the stack.
static bool IsTooDeep(const QByteArray &content) {
    QXmlStreamReader reader(content);
    int depth = 0;
    while (!reader.atEnd() && depth < 1000) {
        reader.readNext();
        depth += reader.isStartElement() - reader.isEndElement();
    }
    return !reader.atEnd();
}

QString CodecOfXml(const QString &declared) {
    return declared.compare("GB2312", Qt::CaseInsensitive) == 0 ? "GB18030" : declared;
}

static QByteArray WithCodec(QByteArray content) {
    static const QRegularExpression declaration("^<\\?xml[^>]*\\sencoding\\s*=\\s*[\"']([^\"'>]+)");
    const auto match = declaration.match(QString::fromLatin1(content.left(200)));
    if (!match.hasMatch()) return content;
    return content.replace(match.capturedStart(1), match.capturedLength(1),
                           CodecOfXml(match.captured(1)).toLatin1());
}

std::optional<QDomDocument> ReadXml(const QByteArray &file, int *faultyLine) {
    const QByteArray content = WithCodec(file);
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
