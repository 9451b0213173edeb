#pragma once

#include <QFile>
#include <QStringList>
#include <QXmlStreamReader>

#include <zip.h>

// The text of a .docx document: the text before its table, and the cells of the table.
class TDocumentText {
public:
    explicit TDocumentText(const QString &path, const char *part = "word/document.xml")
        : Xml(ReadPart(path, part)) {
        QXmlStreamReader xml(Xml);
        QString *place = &Title;
        while (!xml.atEnd()) {
            if (xml.readNext() != QXmlStreamReader::StartElement) continue;
            if (xml.name() == u"tr") Rows.emplace_back();
            if (xml.name() == u"tc") place = &Rows.back().emplace_back();
            if (xml.name() == u"br") *place += "\n";
            if (xml.name() == u"t") *place += xml.readElementText();
        }
    }

    QByteArray Xml;
    QString Title;
    QList<QStringList> Rows;
    QString Cell(int row, int column) const { return Rows.value(row - 1).value(column - 1); }

private:
    static QByteArray ReadPart(const QString &path, const char *part) {
        QByteArray xml(1 << 16, '\0');
        zip_t *archive = zip_open(QFile::encodeName(path).constData(), ZIP_RDONLY, nullptr);
        zip_file_t *file = archive ? zip_fopen(archive, part, 0) : nullptr;
        xml.truncate(file ? qsizetype(zip_fread(file, xml.data(), xml.size())) : 0);
        if (file) zip_fclose(file);
        if (archive) zip_discard(archive);
        return xml;
    }
};
