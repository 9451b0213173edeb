#include "ide/production/FormDocument.h"

#include "ide/chip/BinFile.h"
#include "platform/Files.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QXmlStreamReader>

#include <zip.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>

namespace {

// Copies the XML text of a form, and replaces the contents of the cells.
class TFormFiller {
public:
    TFormFiller(const QByteArray &form, const QList<TCellText> &cells, const QString &start)
        : m_In(form), m_Out(&m_Content), m_Cells(cells), m_Start(start) {
        m_In.setNamespaceProcessing(false); // keeps the prefix in names such as "w:tbl"
    }

    std::optional<QByteArray> Fill() {
        m_Out.writeStartDocument("1.0", true);
        if (m_In.readNextStartElement()) CopyUntilTable();
        m_Out.writeEndDocument();
        if (m_In.hasError() || m_Out.hasError() || !m_Cells.isEmpty() || !m_Start.isEmpty()) return {};
        return m_Content;
    }

private:
    // Called for each child element. Returns true if the callback has already read the complete element, or
    // false if the element should be copied.
    using TChildReader = std::function<bool(QStringView name)>;

    void Begin() {
        m_Out.writeStartElement(m_In.qualifiedName().toString());
        m_Out.writeAttributes(m_In.attributes());
    }
    void CopyContent(const TChildReader &readChild) {
        while (!m_In.atEnd() && m_In.readNext() != QXmlStreamReader::EndElement)
            if (m_In.isCharacters())
                m_Out.writeCharacters(m_In.text().toString());
            else if (m_In.isStartElement() && !(readChild && readChild(m_In.qualifiedName())))
                CopyElement();
    }
    void CopyElement(const TChildReader &readChild = {}) {
        if (m_In.qualifiedName() == u"w:t" && !m_Start.isEmpty()) WriteText(std::exchange(m_Start, {}));
        Begin();
        CopyContent(readChild);
        m_Out.writeEndElement();
    }

    // Copies an element. If it contains content controls (around a row, a cell or a paragraph), copies only
    // their contents, because the properties of the controls would not match the new text.
    void CopyParts(const TChildReader &readChild) {
        const TChildReader readInControls = [&](QStringView name) {
            if (name == u"w:sdt" || name == u"w:sdtContent")
                CopyContent(readInControls);
            else if (name == u"w:sdtPr" || name == u"w:sdtEndPr")
                m_In.skipCurrentElement();
            else
                return readChild(name);
            return true;
        };
        CopyElement(readInControls);
    }

    void CopyUntilTable() {
        CopyElement([this](QStringView name) {
            if (m_HasTable) return false;
            if (name == u"w:tbl") {
                FillTable();
            } else if (name == u"w:drawing" || name == u"w:pict") {
                // Do not insert m_Start into a text box, such as a letterhead.
                const QString start = std::exchange(m_Start, {});
                CopyElement();
                m_Start = start;
            } else
                CopyUntilTable();
            return true;
        });
    }
    void FillTable() {
        m_HasTable = true;
        if (!m_Start.isEmpty()) { // there is no text before the table, except in text boxes
            m_Out.writeStartElement("w:p");
            m_Out.writeStartElement("w:r");
            WriteText(std::exchange(m_Start, {}));
            m_Out.writeEndElement();
            m_Out.writeEndElement();
        }
        int row = 0;
        CopyParts([&](QStringView name) {
            if (name != u"w:tr") return false;
            FillRow(++row);
            return true;
        });
    }
    void FillRow(int row) {
        int column = 0;
        CopyParts([&](QStringView name) {
            if (name != u"w:tc") return false;
            ++column;
            const auto cell = std::ranges::find_if(
                m_Cells, [&](const TCellText &c) { return c.Row == row && c.Column == column; });
            if (cell == m_Cells.end()) return false;
            FillCell(cell->Text);
            m_Cells.erase(cell);
            return true;
        });
    }
    // Replaces the text of a cell. The new text gets the format of the first characters of the old text.
    void FillCell(const QString &text) {
        bool isWritten = false;
        CopyParts([&](QStringView name) {
            if (name == u"w:tcPr") return false;
            if (name == u"w:p" && !isWritten) {
                isWritten = true;
                FillParagraph(text);
            } else {
                m_In.skipCurrentElement();
            }
            return true;
        });
    }
    void FillParagraph(const QString &text) {
        bool isWritten = false;
        QList<std::pair<QString, QXmlStreamAttributes>> format; // the font that Word stores for an empty cell
        Begin();
        CopyContent([&](QStringView name) {
            if (name == u"w:pPr") {
                CopyElement([&](QStringView part) {
                    if (part != u"w:rPr") return false;
                    CopyElement([&](QStringView child) {
                        // Omit tracked changes, "w:vanish", which would hide the new text, and extensions
                        // such as "w14:shadow", which would be invalid without their content.
                        if (child.startsWith(u"w:") && child != u"w:vanish" &&
                            !m_In.attributes().hasAttribute("w:author"))
                            format.emplaceBack(child.toString(), m_In.attributes());
                        return false;
                    });
                    return true;
                });
                return true;
            }
            if (name == u"w:r" && !isWritten) {
                isWritten = true;
                FillRun(text);
            } else {
                m_In.skipCurrentElement();
            }
            return true;
        });
        if (!isWritten) {
            m_Out.writeStartElement("w:r");
            m_Out.writeStartElement("w:rPr");
            for (const auto &[name, attributes] : format) {
                m_Out.writeEmptyElement(name);
                m_Out.writeAttributes(attributes);
            }
            m_Out.writeEndElement();
            WriteText(text);
            m_Out.writeEndElement();
        }
        m_Out.writeEndElement();
    }
    void FillRun(const QString &text) {
        Begin();
        CopyContent([&](QStringView name) {
            if (name == u"w:rPr")
                CopyElement([&](QStringView part) {
                    if (part != u"w:vanish") return false;
                    m_In.skipCurrentElement();
                    m_Out.writeEmptyElement("w:vanish"); // shows the new text, even if its style is hidden
                    m_Out.writeAttribute("w:val", "0");
                    return true;
                });
            else
                m_In.skipCurrentElement();
            return true;
        });
        WriteText(text);
        m_Out.writeEndElement();
    }

    void WriteText(QString text) {
        text.removeIf([](QChar c) { return c < u' ' && c != u'\n' && c != u'\t'; }); // not allowed in XML
        const QStringList lines = text.split('\n');
        for (qsizetype i = 0; i < lines.size(); ++i) {
            if (i > 0) m_Out.writeEmptyElement("w:br");
            m_Out.writeStartElement("w:t");
            m_Out.writeAttribute("xml:space", "preserve");
            m_Out.writeCharacters(lines[i]);
            m_Out.writeEndElement();
        }
    }

    QByteArray m_Content;
    QXmlStreamReader m_In;
    QXmlStreamWriter m_Out;
    QList<TCellText> m_Cells; // the cells that have not been written yet
    QString m_Start;
    bool m_HasTable = false;
};

// Returns the index of a file in the document's ZIP archive, ignoring case, or -1 if there is no such file.
zip_int64_t FindPart(zip_t *archive, const QString &name) {
    return zip_name_locate(archive, name.toUtf8().constData(), ZIP_FL_NOCASE);
}

std::optional<QByteArray> ReadPart(zip_t *archive, zip_int64_t index) {
    zip_stat_t part;
    if (index < 0 || zip_stat_index(archive, index, 0, &part) != 0) return {};
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, index, 0),
                                                                  zip_fclose);
    QByteArray content(qsizetype(part.size), '\0');
    if (!file || zip_fread(file.get(), content.data(), part.size) != zip_int64_t(part.size)) return {};
    return content;
}

// Returns the index of the file that contains the text. The name of this file depends on the word processor,
// so the function reads its path from "_rels/.rels".
zip_int64_t FindText(zip_t *archive) {
    QXmlStreamReader relations(ReadPart(archive, FindPart(archive, "_rels/.rels")).value_or(QByteArray()));
    while (!relations.atEnd()) {
        relations.readNext();
        const QXmlStreamAttributes relation = relations.attributes();
        // The beginning of the type differs between the two versions of the format.
        if (relation.value("Type").endsWith(u"/officeDocument"))
            return FindPart(archive, QDir::cleanPath("/" + relation.value("Target").toString()).mid(1));
    }
    return FindPart(archive, "word/document.xml");
}

// Replaces a file in the archive. "content" must exist until the archive is closed.
bool ReplacePart(zip_t *archive, zip_int64_t index, const QByteArray &content) {
    zip_source_t *source = zip_source_buffer(archive, content.constData(), zip_uint64_t(content.size()), 0);
    if (source && zip_file_replace(archive, index, source, 0) == 0) return true;
    zip_source_free(source);
    return false;
}

bool FillArchive(const QString &path, const QList<TCellText> &cells, const QString &start) {
    std::unique_ptr<zip_t, decltype(&zip_discard)> archive(
        zip_open(QFile::encodeName(path).constData(), 0, nullptr), zip_discard);
    const zip_int64_t part = archive ? FindText(archive.get()) : -1;
    const auto form = ReadPart(archive.get(), part);
    const auto text = form ? TFormFiller(*form, cells, start).Fill() : std::nullopt;
    if (!text || !ReplacePart(archive.get(), part, *text) || zip_close(archive.get()) != 0) return false;
    archive.release();
    return true;
}

} // namespace

bool FillForm(const QString &form, const QString &document, const QList<TCellText> &cells,
              const QString &start) {
    const QTemporaryDir folder;
    const QString copy = folder.filePath("form");
    return TBinFile::CopyFileWhole(form, copy, false) && FillArchive(copy, cells, start) &&
           RemoveDanglingLink(document) && TBinFile::CopyFileWhole(copy, document, false);
}
