#include "ide/production/FormDocument.h"
#include "tests/ide/ProgramFolder.h"
#include "tests/ide/production/DocumentText.h"

namespace {

class FormDocument : public ProgramFolderTest {
protected:
    QString WriteForm(std::initializer_list<std::pair<const char *, QByteArray>> parts) {
        QFile::remove(File("form.docx"));
        zip_t *archive = zip_open(File("form.docx").toUtf8().constData(), ZIP_CREATE, nullptr);
        for (const auto &[name, part] : parts)
            zip_file_add(archive, name, zip_source_buffer(archive, part.data(), part.size(), 0), 0);
        EXPECT_EQ(zip_close(archive), 0);
        return File("form.docx");
    }
};

const QString Form = PROGRAM_FOLDER "/QTP form1.docx";

TEST_F(FormDocument, FillsCellsOfTheFirstTable) {
    const QString document = Write("a b.docx", "an older one");
    ASSERT_TRUE(FillForm(
        Form, document, {{2, 2, "<Ann & Söhne> 客戶"}, {4, 1, " one\n\ttwo\x01\n"}, {18, 1, ""}, {5, 2, " "}},
        "Corvo01 "));
    const TDocumentText text(document);
    EXPECT_EQ(text.Title, "Corvo01 QTP Coding Request Form");
    EXPECT_EQ(text.Rows.size(), 18);
    EXPECT_EQ(text.Cell(2, 1), "寶號 Customer");
    EXPECT_EQ(text.Cell(2, 2), "<Ann & Söhne> 客戶");
    EXPECT_EQ(text.Cell(4, 1), " one\n\ttwo\n");
    EXPECT_EQ(text.Cell(5, 2), " ");
    EXPECT_EQ(text.Cell(11, 1), "其它 Others:");
}

// Word processors may put content controls around all parts of a table.
TEST_F(FormDocument, FillsCellsInContentControls) {
    const auto inControl = [](const QByteArray &content) {
        return "<w:sdt><w:sdtPr><w:showingPlcHdr/></w:sdtPr><w:sdtContent>" + content +
               "</w:sdtContent></w:sdt>";
    };
    const QByteArray paragraph = "<w:p><w:r><w:t>?</w:t></w:r></w:p>",
                     cell = "<w:tc>" + paragraph + "</w:tc>";
    const QByteArray rows = "<w:tr>" + cell + "<w:tc>" + inControl(paragraph) + "</w:tc></w:tr><w:tr>" +
                            inControl(cell) + cell + "</w:tr>" +
                            inControl("<w:tr>" + cell + cell + "</w:tr>");
    const QString form = WriteForm({{"word/document.xml", "<w:document xmlns:w='w'><w:body><w:tbl>" + rows +
                                                              "</w:tbl></w:body></w:document>"}});
    ASSERT_TRUE(FillForm(form, File("a.docx"), {{1, 2, "one"}, {2, 2, "two"}, {3, 2, "three"}}));
    EXPECT_EQ(TDocumentText(File("a.docx")).Rows,
              QList<QStringList>({{"?", "one"}, {"?", "two"}, {"?", "three"}}));
}

// Word processors store the font of an empty cell in the properties of its paragraph. Another cell contains a
// hidden note, but the new text must be visible. A letterhead can contain a text box, whose text is not the
// title of the form.
TEST_F(FormDocument, KeepsTheDesignOfTheForm) {
    const QByteArray textBox = "<w:p><w:r><w:pict><w:r><w:t>Our company, </w:t></w:r></w:pict></w:r></w:p>",
                     title = "<w:p><w:r><w:t>Order</w:t></w:r></w:p>",
                     font = "<w:sz w:val='18'/><w14:glow/><w:vanish/>",
                     cells =
                         "<w:tc><w:p><w:pPr><w:rPr>" + font +
                         "</w:rPr></w:pPr></w:p></w:tc><w:tc><w:p><w:r><w:rPr><w:sz w:val='18'/><w:vanish/>"
                         "</w:rPr><w:t>note</w:t></w:r></w:p></w:tc>";
    const std::pair<QByteArray, const char *> cases[] = {{textBox + title, "Our company, Corvo01 Order"},
                                                         {textBox, "Our company, Corvo01 "}};
    for (const auto &[start, expected] : cases) {
        const QString form =
            WriteForm({{"word/document.xml", "<w:document xmlns:w='w'>" + start + "<w:tbl><w:tr>" + cells +
                                                 "</w:tr></w:tbl></w:document>"}});
        ASSERT_TRUE(FillForm(form, File("a.docx"), {{1, 1, "one"}, {1, 2, "two"}}, "Corvo01 "));
        const TDocumentText document(File("a.docx"));
        EXPECT_EQ(document.Title, expected);
        for (const char *format : {"", "<w:vanish w:val=\"0\"/>"})
            EXPECT_TRUE(document.Xml.contains("<w:r><w:rPr><w:sz w:val=\"18\"/>" + QByteArray(format) +
                                              "</w:rPr><w:t"))
                << document.Xml.constData();
    }
}

TEST_F(FormDocument, FindsTheTextUnderAnyName) {
    const QByteArray text = "<w:document xmlns:w='w'><w:p><w:r><w:t>title</w:t></w:r></w:p></w:document>";
    const struct {
        const char *Relation, *Part;
        bool IsThere = true;
    } cases[] = {
        {"<Relationship Type='http://a/relationships/officeDocument' Target='word/document2.xml'/>",
         "word/document2.xml"},
        {"<r:Relationship xmlns:r='r' Target='/WORD/./text.xml' Type='http://b/officeDocument'/>",
         "Word/Text.xml"},
        {"<Relationship Type='http://a/styles' Target='word/styles.xml'/>", "word/document.xml"},
        {"<Relationship Type='http://a/officeDocument' Target='../../a.docx'/>", "word/document.xml", false},
        {"<Relationship Type='http://a/officeDocument'/>", "word/document.xml", false},
    };
    for (const auto &[relation, part, isThere] : cases) {
        const QString form = WriteForm(
            {{"_rels/.rels", QByteArray("<Relationships>") + relation + "</Relationships>"}, {part, text}});
        EXPECT_EQ(FillForm(form, File("a.docx"), {}, "My "), isThere) << relation;
        if (!isThere) continue;
        EXPECT_EQ(TDocumentText(File("a.docx"), part).Title, "My title") << relation;
    }
}

TEST_F(FormDocument, FailureKeepsTheOldDocument) {
    const QString document = Write("a.docx", "an older one");
    EXPECT_FALSE(FillForm(Form, document, {{19, 1, "no such row"}}));
    EXPECT_FALSE(FillForm(Form, document, {{18, 9, "no such cell"}}));
    EXPECT_FALSE(FillForm(File("missing.docx"), document, {}));
    EXPECT_FALSE(FillForm(Write("no archive.docx"), document, {}));
    EXPECT_EQ(Content("a.docx"), "an older one");
    EXPECT_FALSE(FillForm(Form, File("no folder/a.docx"), {}));
}

} // namespace
