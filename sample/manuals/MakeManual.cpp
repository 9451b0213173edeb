// Converts a manual to the PDF file that the Help menu opens: MakeManual <Markdown file> <PDF file>
#include "platform/Files.h"

#include <QAbstractTextDocumentLayout>
#include <QBuffer>
#include <QFileInfo>
#include <QGuiApplication>
#include <QPainter>
#include <QPdfWriter>
#include <QTemporaryDir>
#include <QTextBlock>
#include <QTextDocument>
#include <QTextTable>
#include <QUrl>

#include <cstdio>

namespace {

// Lengths in units of 1/96 inch. An A4 page is 794 units wide.
constexpr int Margin = 76, TextWidth = 794 - 2 * Margin;
const QColor Shade(0xF2, 0xF4, 0xF7), Lines(0xC8, 0xCE, 0xD6);

class TManual {
public:
    explicit TManual(QPdfWriter &writer) : m_Writer(writer) {
        m_Document.setDefaultFont(QFont("DejaVu Sans", 9));
        m_Document.documentLayout()->setPaintDevice(&writer);
    }

    // Returns false if the manual or one of its pictures cannot be read, or the PDF file cannot be created.
    bool Write(const QString &source) {
        const auto text = ReadFile(source);
        if (!text) return false;
        m_Document.setBaseUrl(QUrl::fromLocalFile(QFileInfo(source).absolutePath() + "/"));
        m_Document.setMarkdown(QString::fromUtf8(*text));
        FrameCode();
        for (QTextBlock block = m_Document.begin(); block.isValid(); block = block.next())
            FormatBlock(block);
        for (QTextFrame *frame : m_Document.rootFrame()->childFrames())
            if (auto *table = qobject_cast<QTextTable *>(frame)) FormatTable(*table);

        QTextFrameFormat page = m_Document.rootFrame()->frameFormat();
        page.setMargin(Margin);
        m_Document.rootFrame()->setFrameFormat(page);
        m_Document.setPageSize(QSizeF(m_Writer.width(), m_Writer.height()));
        KeepTogether();
        return m_HasAllPictures && Print();
    }

private:
    // Puts each piece of source text into a shaded frame.
    void FrameCode() {
        const auto isCode = [](const QTextBlock &block) { return block.blockFormat().nonBreakableLines(); };
        for (QTextBlock block = m_Document.begin(); block.isValid(); block = block.next()) {
            if (!isCode(block)) continue;
            QTextCursor cursor(block);
            while (isCode(block.next()))
                block = block.next();
            cursor.setPosition(block.position() + block.length() - 1, QTextCursor::KeepAnchor);
            QTextFrameFormat format;
            format.setBackground(Shade);
            format.setPadding(6);
            block = m_Document.findBlock(cursor.insertFrame(format)->lastPosition()).next();
        }
    }

    bool IsText(const QTextBlock &block) const { // not in a frame or table
        return m_Document.frameAt(block.position()) == m_Document.rootFrame();
    }
    bool IsCode(const QTextBlock &block) const {
        return !IsText(block) && !qobject_cast<QTextTable *>(m_Document.frameAt(block.position()));
    }
    static bool IsPicture(const QTextBlock &block) {
        return !block.begin().atEnd() && block.begin().fragment().charFormat().isImageFormat();
    }
    bool IsBesideFrame(const QTextBlock &block) const { return IsText(block) && block.length() == 1; }

    void FormatBlock(const QTextBlock &block) {
        QTextBlockFormat format = block.blockFormat();
        const int level = format.headingLevel();
        if (level > 1) format.setTopMargin(18);
        if (level > 0) format.setBottomMargin(4);
        if (IsPicture(block)) format.setBottomMargin(12);
        if (IsBesideFrame(block))
            format.setLineHeight(4, QTextBlockFormat::FixedHeight);
        else if (!IsCode(block) && !IsPicture(block))
            format.setLineHeight(120, QTextBlockFormat::ProportionalHeight);
        QTextCursor cursor(block);
        cursor.setBlockFormat(format);

        if (!IsPicture(block)) return;
        QTextImageFormat picture = block.begin().fragment().charFormat().toImageFormat();
        const QSize size = QImage(m_Document.baseUrl().toLocalFile() + picture.name()).size();
        m_HasAllPictures &= !size.isEmpty();
        const double scale = std::min(0.6, double(TextWidth) / size.width());
        picture.setWidth(scale * size.width());
        picture.setHeight(scale * size.height());
        cursor.movePosition(QTextCursor::NextCharacter, QTextCursor::KeepAnchor);
        cursor.setCharFormat(picture);
    }

    static void FormatTable(QTextTable &table) {
        QTextTableFormat format = table.format();
        format.setWidth(QTextLength(QTextLength::PercentageLength, 100));
        format.setHeaderRowCount(1);
        format.setBorder(1);
        format.setBorderStyle(QTextFrameFormat::BorderStyle_Solid);
        format.setBorderBrush(Lines);
        format.setBorderCollapse(true);
        format.setCellPadding(4);
        table.setFormat(format);
    }

    int PageOf(double height) const { return int(height / m_Document.pageSize().height()); }

    // Returns true if the next block must be on the same page: after a heading or a colon, and in front of
    // and inside pictures, source text and tables. Tables with 20 or more rows may continue on the next page.
    bool MustStayWithNext(const QTextBlock &block) const {
        const QTextBlock next = block.next();
        if (const auto *table = qobject_cast<QTextTable *>(m_Document.frameAt(next.position())))
            return IsText(block) || table->rows() < 20;
        return block.blockFormat().headingLevel() > 0 || block.text().endsWith(':') || IsPicture(next) ||
               IsCode(next) || IsBesideFrame(next);
    }

    void KeepTogether() {
        for (QTextBlock first = m_Document.begin(); first.isValid(); first = first.next()) {
            QTextBlock last = first;
            while (last.next().isValid() && MustStayWithNext(last))
                last = last.next();
            const auto *layout = m_Document.documentLayout();
            if (PageOf(layout->blockBoundingRect(first).top()) !=
                PageOf(layout->blockBoundingRect(last).bottom() - 1)) {
                QTextBlockFormat format = first.blockFormat();
                format.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
                QTextCursor(first).setBlockFormat(format);
                // Without a new layout of the whole document, some lines would be missing.
                m_Document.markContentsDirty(0, m_Document.characterCount());
            }
            first = last;
        }
    }

    bool Print() {
        QPainter painter(&m_Writer);
        if (!painter.isActive()) return false;
        const QSizeF page = m_Document.pageSize();
        const double margin = Margin * m_Writer.logicalDpiX() / 96.0;
        painter.setFont(QFont("DejaVu Sans", 8));
        for (int i = 0; i < m_Document.pageCount(); ++i) {
            if (i > 0) m_Writer.newPage();
            QAbstractTextDocumentLayout::PaintContext context;
            context.clip = QRectF(QPointF(0, i * page.height()), page);
            painter.save();
            painter.translate(0, -i * page.height());
            m_Document.documentLayout()->draw(&painter, context);
            painter.restore();
            painter.setPen(Qt::gray);
            const QRectF foot(margin, page.height() - margin, page.width() - 2 * margin, margin / 2);
            painter.drawText(foot, Qt::AlignLeft | Qt::AlignVCenter, m_Document.firstBlock().text());
            painter.drawText(foot, Qt::AlignRight | Qt::AlignVCenter, QString::number(i + 1));
        }
        return true;
    }

    QTextDocument m_Document;
    QPdfWriter &m_Writer;
    bool m_HasAllPictures = true;
};

} // namespace

int main(int count, char **arguments) {
    if (count != 3) return std::fprintf(stderr, "Usage: MakeManual <Markdown file> <PDF file>\n"), 2;
    const QTemporaryDir runtime; // Qt needs a runtime folder, which may not exist if nobody has logged in
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(count, arguments);
    QBuffer pdf;
    pdf.open(QIODevice::WriteOnly);
    QPdfWriter writer(&pdf);
    writer.setPageSize(QPageSize(QPageSize::A4));
    writer.setPageMargins({});
    const bool isMade = TManual(writer).Write(arguments[1]);
    // Qt describes each blank in the PDF file as a tab. This is corrected here, because programs that the
    // user copies from the manual would contain tabs.
    if (isMade && WriteFile(arguments[2], QByteArray(pdf.data()).replace("<0009> <", "<0020> <"))) return 0;
    std::fprintf(
        stderr,
        "Cannot create %s. Check that %s and its pictures exist, and that the PDF file can be written.\n",
        arguments[2], arguments[1]);
    return 1;
}
