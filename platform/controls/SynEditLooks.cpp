// Part of TSynEdit: highlighting, the gutter, and painting.

#include "platform/controls/Fonts.h"
#include "platform/controls/SynEdit.h"

#include <QPaintEvent>
#include <QPainter>

#include <algorithm>
#include <utility>

// The numbers of Scintilla's margins and indicators. An indicator is a decoration of a piece of text.
enum { mgGlyphs, mgNumbers, mgCount };
// SCI_CLEARDOCUMENTSTYLE also removes all indicators below 8: inStrikeOut, but not inTextColor.
enum { inStrikeOut = 7, inTextColor };
constexpr int GlyphStripWidth = 28; // pixels; room for a bookmark and a breakpoint side by side

void TSynEdit::PrepareLooks() {
    Send(SCI_SETMARGINS, mgCount);
    for (int margin : {mgGlyphs, mgNumbers}) {
        Send(SCI_SETMARGINTYPEN, margin, margin == mgNumbers ? SC_MARGIN_NUMBER : SC_MARGIN_SYMBOL);
        Send(SCI_SETMARGINMASKN, margin, 0);
        Send(SCI_SETMARGINSENSITIVEN, margin, true);
    }
    Send(SCI_SETMARGINLEFT, 0, 6);
    Send(SCI_INDICSETSTYLE, inStrikeOut, INDIC_STRIKE);
    Send(SCI_INDICSETSTYLE, inTextColor, INDIC_TEXTFORE);
    Send(SCI_INDICSETFLAGS, inTextColor, SC_INDICFLAG_VALUEBEFORE);
}

void TSynEdit::SetHighlighter(TSynCustomHighlighter *highlighter) {
    if (m_Highlighter == highlighter) return;
    if (m_Highlighter) m_Highlighter->disconnect(this);
    m_Highlighter = highlighter;
    if (highlighter) {
        connect(highlighter, &TSynCustomHighlighter::AttributesChanged, this, &TSynEdit::ApplyStyles);
        connect(highlighter, &TSynCustomHighlighter::RulesChanged, this, &TSynEdit::Restyle);
        connect(highlighter, &QObject::destroyed, this, [this] {
            ApplyStyles();
            Restyle();
        });
    }
    ApplyStyles();
    Restyle();
}

void TSynEdit::Restyle() {
    m_StyledTo = 0;
    Send(SCI_CLEARDOCUMENTSTYLE);
    if (m_Highlighter) Send(SCI_STARTSTYLING, 0); // Scintilla will ask for the highlighting of the whole text
    Invalidate();
}

void TSynEdit::StyleUpTo(int position) {
    if (!m_Highlighter) return void(Send(SCI_STARTSTYLING, Send(SCI_GETLENGTH)));
    long line = Send(SCI_LINEFROMPOSITION, Send(SCI_GETENDSTYLED)),
         last = Send(SCI_LINEFROMPOSITION, position);
    long from = Send(SCI_POSITIONFROMLINE, line), start = from;
    QByteArray text =
        Bytes(from, last + 1 < LineCount() ? Send(SCI_POSITIONFROMLINE, last + 1) : Send(SCI_GETLENGTH));
    QByteArray styles(text.size(), 0);
    int state = line ? int(Send(SCI_GETLINESTATE, line - 1)) : 0;
    bool isRestCorrect = false;
    while (line <= last && !isRestCorrect) {
        std::string_view content(text.constData() + (start - from),
                                 Send(SCI_GETLINEENDPOSITION, line) - start);
        state = m_Highlighter->StyleLine(content, state, styles.data() + (start - from));
        bool changed = state != Send(SCI_GETLINESTATE, line);
        if (changed) Send(SCI_SETLINESTATE, line, state);
        start = line < last ? Send(SCI_POSITIONFROMLINE, line + 1) : from + text.size();
        // If a line after the last edit ends in the same state as before, the colours of all lines below are
        // still correct.
        isRestCorrect = !changed && line >= m_CheckedLine && start < m_StyledTo;
        ++line;
    }
    styles.truncate(start - from);
    Send(SCI_STARTSTYLING, from);
    SendScintilla(SCI_SETSTYLINGEX, uintptr_t(styles.size()), styles.constData());
    if (m_StruckOut) StrikeOut(from, styles);
    // If the loop ended inside the text that was highlighted before, the lines below have not been compared
    // with the new state yet.
    m_CheckedLine = isRestCorrect || start >= m_StyledTo ? 0 : std::max(m_CheckedLine, line);
    m_StyledTo = std::max(m_StyledTo, start);
    if (!isRestCorrect) return;
    Send(SCI_STARTSTYLING, m_StyledTo);
    if (position >= m_StyledTo) StyleUpTo(position);
}

// Scintilla has no font style for struck-out text, so an indicator draws the line.
void TSynEdit::StrikeOut(long from, const QByteArray &styles) {
    Send(SCI_SETINDICATORCURRENT, inStrikeOut);
    Send(SCI_INDICATORCLEARRANGE, from, styles.size());
    for (qsizetype start = 0, end; start < styles.size(); start = end) {
        for (end = start + 1; end < styles.size() && styles[end] == styles[start];)
            ++end;
        if (m_StruckOut >> styles[start] & 1) Send(SCI_INDICATORFILLRANGE, from + start, end - start);
    }
}

const TSynHighlighterAttributes *TSynEdit::AttributeAt(TBufferCoord coord) const {
    long position = PositionOf(coord);
    if (!m_Highlighter || coord.Char < 1 || coord.Char > LineText(coord.Line).size()) return nullptr;
    // The line in which the highlighted text ends may be incomplete, so it is highlighted again.
    if (Send(SCI_LINEFROMPOSITION, Send(SCI_GETENDSTYLED)) < coord.Line)
        const_cast<TSynEdit *>(this)->StyleUpTo(int(position));
    return m_Highlighter->Attributes().value(int(Send(SCI_GETSTYLEAT, position)) - 1);
}

void TSynEdit::ApplyStyles() {
    QColor text = ToQColor(m_FontColor), paper = ToQColor(m_Background), highlight = ToQColor(clHighlight);
    QByteArray family = m_FontName.toUtf8();
    SendScintilla(SCI_STYLESETFONT, uintptr_t(STYLE_DEFAULT), family.constData());
    Send(SCI_STYLESETSIZE, STYLE_DEFAULT, m_FontSize);
    SendScintilla(SCI_STYLESETFORE, STYLE_DEFAULT, text);
    SendScintilla(SCI_STYLESETBACK, STYLE_DEFAULT, paper);
    Send(SCI_STYLECLEARALL);

    SendScintilla(SCI_STYLESETFORE, STYLE_LINENUMBER, Mix(paper, text, 0.5));
    SendScintilla(SCI_STYLESETBACK, STYLE_LINENUMBER, Mix(paper, text, 0.04));
    SendScintilla(SCI_SETCARETFORE, text);
    SendScintilla(SCI_SETCARETLINEBACK, Mix(paper, highlight, 0.1));
    SendScintilla(SCI_SETSELBACK, true, Mix(paper, highlight, 0.35));
    Send(SCI_SETSELFORE, false); // selected text keeps its colours
    Send(SCI_SETCARETLINEVISIBLEALWAYS, true);

    unsigned struckOut = 0;
    if (m_Highlighter)
        for (const TSynHighlighterAttributes *attribute : m_Highlighter->Attributes()) {
            unsigned style = attribute->Number();
            if (attribute->Foreground() != clNone)
                SendScintilla(SCI_STYLESETFORE, style, ShownText(ToQColor(attribute->Foreground())));
            if (attribute->Background() != clNone)
                SendScintilla(SCI_STYLESETBACK, style, ShownBackground(ToQColor(attribute->Background())));
            Send(SCI_STYLESETBOLD, style, attribute->Style().testFlag(fsBold));
            Send(SCI_STYLESETITALIC, style, attribute->Style().testFlag(fsItalic));
            Send(SCI_STYLESETUNDERLINE, style, attribute->Style().testFlag(fsUnderline));
            if (attribute->Style() & fsStrikeOut) struckOut |= 1u << style;
        }
    if (struckOut != m_StruckOut) {
        m_StruckOut = struckOut;
        Restyle();
    }
    FitGutter();
}

void TSynEdit::SetFontName(const QString &name) {
    m_FontName = InstalledFont(name);
    ApplyStyles();
}

void TSynEdit::SetFontSize(int points) {
    m_FontSize = points;
    ApplyStyles();
}

void TSynEdit::SetFontColor(TColor color) {
    m_FontColor = color;
    ApplyStyles();
}

void TSynEdit::SetBackground(TColor color) {
    m_Background = color;
    ApplyStyles();
}

void TSynEdit::SetLineNumbers(bool show) {
    m_bLineNumbers = show;
    FitGutter();
}

void TSynEdit::FitGutter() {
    QByteArray widest(std::max<int>(4, QByteArray::number(LineCount()).size()) + 1, '9');
    Send(SCI_SETMARGINWIDTHN, mgGlyphs, GlyphStripWidth);
    Send(SCI_SETMARGINWIDTHN, mgNumbers,
         m_bLineNumbers ? SendScintilla(SCI_TEXTWIDTH, uintptr_t(STYLE_LINENUMBER), widest.constData()) : 0);
}

int TSynEdit::MarkerOf(const QColor &background) {
    int marker = int(m_LineBackgrounds.indexOf(background));
    if (marker >= 0) return marker;
    marker = int(m_LineBackgrounds.size());
    m_LineBackgrounds.append(background);
    Send(SCI_MARKERDEFINE, marker, SC_MARK_BACKGROUND);
    SendScintilla(SCI_MARKERSETBACK, marker, background);
    return marker;
}

// Shows the colours that OnSpecialLineColors returns for these lines.
void TSynEdit::ColorLines(int first, int last) {
    int caretLine = CaretY();
    for (int line = first; line <= last; ++line) {
        std::optional<TSynLineColors> colors;
        if (OnSpecialLineColors) colors = OnSpecialLineColors(line);

        long marks = colors ? 1l << MarkerOf(colors->Background) : 0;
        if (Send(SCI_MARKERGET, line - 1) != marks) {
            Send(SCI_MARKERDELETE, line - 1, -1);
            if (marks) Send(SCI_MARKERADDSET, line - 1, marks);
        }
        // Hides the highlight of the caret's line if the line has a special background, which would
        // be covered.
        if (line == caretLine && bool(Send(SCI_GETCARETLINEVISIBLE)) == colors.has_value())
            Send(SCI_SETCARETLINEVISIBLE, !colors);

        const long from = Send(SCI_POSITIONFROMLINE, line - 1), to = Send(SCI_GETLINEENDPOSITION, line - 1),
                   color = colors ? ToTColor(colors->Foreground) | SC_INDICVALUEBIT : 0;
        long selectionStart = Send(SCI_GETLINESELSTARTPOSITION, line - 1),
             selectionEnd = Send(SCI_GETLINESELENDPOSITION, line - 1);
        if (selectionStart < 0) selectionStart = selectionEnd = to;
        ColorText(from, selectionStart, color);
        ColorText(selectionStart, selectionEnd, 0); // the selection covers the special background
        ColorText(selectionEnd, to, color);
    }
}

void TSynEdit::ColorText(long from, long to, long color) {
    if (from >= to || (Send(SCI_INDICATORVALUEAT, inTextColor, from) == color &&
                       Send(SCI_INDICATOREND, inTextColor, from) >= to))
        return;
    Send(SCI_SETINDICATORCURRENT, inTextColor);
    Send(SCI_SETINDICATORVALUE, color);
    Send(color ? SCI_INDICATORFILLRANGE : SCI_INDICATORCLEARRANGE, from, to - from);
}

void TSynEdit::paintEvent(QPaintEvent *event) {
    auto lineAt = [this](int y) { return std::clamp(TopLine() + y / LineHeight(), 1, LineCount()); };
    int first = lineAt(event->rect().top()), last = lineAt(event->rect().bottom());
    ColorLines(first, last);
    QsciScintilla::paintEvent(event);
    if (m_Plugins.isEmpty()) return;
    QPainter canvas(viewport());
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
        plugin->AfterPaint(canvas, event->rect(), first, last);
}

void TSynEdit::changeEvent(QEvent *event) {
    QsciScintilla::changeEvent(event);
    if (event->type() == QEvent::PaletteChange) ApplyStyles();
}

void TSynEdit::resizeEvent(QResizeEvent *event) {
    int row = CaretY() - TopLine();
    // Before the editor is shown for the first time, its height is not valid.
    const bool isCaretVisible =
        !viewport()->isVisible() || (row >= 0 && (row + 1) * LineHeight() <= m_Height);
    QsciScintilla::resizeEvent(event);
    m_Height = viewport()->height();
    if (isCaretVisible) Send(SCI_SCROLLCARET); // a panel that opens below must not hide the current line
}
