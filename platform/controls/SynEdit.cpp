#include "platform/controls/SynEdit.h"

#include "platform/Files.h"
#include "platform/controls/SynWords.h"

#include <QFontDatabase>
#include <QKeyEvent>
#include <QPainter>

#include <algorithm>

// Margins, markers and indicators of the editor control.
enum { mgGlyphs, mgNumbers, mgCount };
enum { inStrikeOut = 8, inTextColor };
constexpr int GlyphStripWidth = 28; // room for a bookmark and a breakpoint side by side

TSynEdit::TSynEdit(QWidget *parent) : QsciScintilla(parent) {
    setUtf8(true);
    setAutoIndent(true);
    setIndentationsUseTabs(false);
    setTabWidth(8);
    setTabIndents(false);
    setFrameShape(QFrame::NoFrame);
    Send(SCI_SETLEXER, SCLEX_CONTAINER); // the colours come from our own highlighters
    Send(SCI_SETMODEVENTMASK, SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT | SC_MOD_BEFOREDELETE);
    Send(SCI_SETSCROLLWIDTHTRACKING, true);
    Send(SCI_SETSCROLLWIDTH, 1);
    Send(SCI_SETLAYOUTCACHE, SC_CACHE_PAGE);
    Send(SCI_SETYCARETPOLICY, CARET_SLOP | CARET_EVEN, 4); // a caret that jumps lands with lines around it
    // Column selection: reaches beyond short lines, and typing goes into every line of it.
    Send(SCI_SETVIRTUALSPACEOPTIONS, SCVS_RECTANGULARSELECTION);
    Send(SCI_SETADDITIONALSELECTIONTYPING, true);
    Send(SCI_SETMULTIPASTE, SC_MULTIPASTE_EACH);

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
    SetFontName({});

    connect(this, &TSynEdit::SCN_MODIFIED, this,
            [this](int position, int type, const char *, int length, int linesAdded) {
                TextModified(position, type, length, linesAdded);
            });
    connect(this, &TSynEdit::SCN_STYLENEEDED, this, &TSynEdit::StyleUpTo);
    connect(this, &TSynEdit::SCN_UPDATEUI, this, &TSynEdit::StatusChanged);
    connect(this, &TSynEdit::SCN_ZOOM, this, &TSynEdit::FitGutter);
    connect(this, &TSynEdit::linesChanged, this, &TSynEdit::FitGutter);
    connect(this, &TSynEdit::SCN_MARGINCLICK, this,
            [this](int position) { emit GutterClicked(PlaceOf(position).Line); });
}

TSynEdit::~TSynEdit() = default;

long TSynEdit::Send(unsigned message, unsigned long first, long second) const {
    return SendScintilla(message, first, second);
}

// ---- text and places

QByteArray TSynEdit::Bytes(long from, long to) const {
    if (from >= to) return {};
    QByteArray bytes(to - from + 1, 0); // the control ends the text with a 0
    SendScintilla(SCI_GETTEXTRANGE, from, to, bytes.data());
    bytes.chop(1);
    return bytes;
}

QString TSynEdit::Text() const { return QString::fromUtf8(Bytes(0, Send(SCI_GETLENGTH))); }

void TSynEdit::SetText(const QString &text) {
    QByteArray bytes = text.toUtf8();
    bool readOnly = isReadOnly();
    m_bLoading = true;
    QSignalBlocker quiet(this);
    Send(SCI_SETREADONLY, false);
    Send(SCI_SETUNDOCOLLECTION, false);
    Send(SCI_CLEARALL);
    SendScintilla(SCI_APPENDTEXT, uintptr_t(bytes.size()), bytes.constData());
    Send(SCI_SETUNDOCOLLECTION, true);
    ClearUndo();
    Send(SCI_SETREADONLY, readOnly);
    int end = text.indexOf('\n');
    if (end >= 0) setEolMode(end > 0 && text[end - 1] == '\r' ? EolWindows : EolUnix);
    m_bLoading = false;
    quiet.unblock();
    FitGutter();
    emit StatusChanged();
}

QString TSynEdit::LineText(int line) const {
    if (line < 1 || line > LineCount()) return {};
    return QString::fromUtf8(
        Bytes(Send(SCI_POSITIONFROMLINE, line - 1), Send(SCI_GETLINEENDPOSITION, line - 1)));
}

bool TSynEdit::LoadFromFile(const QString &path, unsigned language) {
    std::optional<QByteArray> content = ReadFile(path);
    if (!content) return false;
    TEncodedText text = DecodeText(*content, language);
    m_Encoding = text.Encoding;
    SetText(text.Text);
    return true;
}

bool TSynEdit::SaveToFile(const QString &path) {
    std::optional<QByteArray> content = EncodeText({Text(), m_Encoding});
    if (!content) { // a character has been typed that the file's code page lacks
        m_Encoding = "UTF-8";
        content = Text().toUtf8();
    }
    if (!WriteFile(path, *content)) return false;
    setModified(false);
    return true;
}

long TSynEdit::PositionOf(TBufferCoord place) const {
    if (place.Line < 1) return 0;
    if (place.Line > LineCount()) return Send(SCI_GETLENGTH);
    long start = Send(SCI_POSITIONFROMLINE, place.Line - 1),
         end = Send(SCI_GETLINEENDPOSITION, place.Line - 1);
    if (place.Char <= 1) return start;
    if (place.Char > end - start) return end; // no character takes more units than bytes
    return std::min(end, Send(SCI_POSITIONRELATIVECODEUNITS, start, place.Char - 1));
}

TBufferCoord TSynEdit::PlaceOf(long position) const {
    int line = int(Send(SCI_LINEFROMPOSITION, position));
    return {int(Send(SCI_COUNTCODEUNITS, Send(SCI_POSITIONFROMLINE, line), position)) + 1, line + 1};
}

TBufferCoord TSynEdit::CaretXY() const { return PlaceOf(Send(SCI_GETCURRENTPOS)); }
void TSynEdit::SetCaretXY(TBufferCoord place) { Send(SCI_GOTOPOS, PositionOf(place)); }
bool TSynEdit::InsertMode() const { return !Send(SCI_GETOVERTYPE); }
int TSynEdit::TopLine() const { return int(Send(SCI_GETFIRSTVISIBLELINE)) + 1; }
void TSynEdit::SetTopLine(int line) { Send(SCI_SETFIRSTVISIBLELINE, std::max(line, 1) - 1); }
int TSynEdit::LineHeight() const { return int(Send(SCI_TEXTHEIGHT, 0)); }
bool TSynEdit::CanPaste() const { return Send(SCI_CANPASTE); }
int TSynEdit::SelLength() const { return int(selectedText().size()); }

void TSynEdit::ClearUndo() {
    Send(SCI_EMPTYUNDOBUFFER);
    Send(SCI_SETSAVEPOINT);
}

TBufferCoord TSynEdit::PixelsToRowColumn(const QPoint &point) const {
    long position = Send(SCI_CHARPOSITIONFROMPOINTCLOSE, point.x(), point.y());
    if (position >= 0) return PlaceOf(position);
    int line = std::clamp(TopLine() + point.y() / LineHeight(), 1, LineCount());
    return {int(LineText(line).size()) + 1, line};
}

// ---- words

QString TSynEdit::WordAtCaret() const {
    long caret = Send(SCI_GETCURRENTPOS);
    return QString::fromUtf8(
        Bytes(Send(SCI_WORDSTARTPOSITION, caret, true), Send(SCI_WORDENDPOSITION, caret, true)));
}

TBufferCoord TSynEdit::FullWordStartEx(TBufferCoord place) const {
    if (place.Line < 1 || place.Line > LineCount()) return place;
    TCharSet identifier, white;
    PrepareIdentChars2(identifier, white);
    QString line = LineText(place.Line);
    int c = std::min(place.Char, int(line.size()) + 1);
    if (c > 1 && !IsInSet(line[c - 2], white)) c = StrRScanForCharInSet2(line, c - 1, white) + 1;
    return {c, place.Line};
}

TBufferCoord TSynEdit::FullWordEndEx(TBufferCoord place) const {
    if (place.Line < 1 || place.Line > LineCount()) return place;
    TCharSet identifier, white;
    PrepareIdentChars2(identifier, white);
    QString line = LineText(place.Line);
    int c = StrScanForCharInSet2(line, place.Char, white);
    return {c ? c : int(line.size()) + 1, place.Line};
}

QString TSynEdit::GetFullWordAtRowCol(TBufferCoord place) const {
    TBufferCoord start = FullWordStartEx(place), end = FullWordEndEx(place);
    if (start.Line != end.Line || start.Char >= end.Char) return {};
    return LineText(start.Line).mid(start.Char - 1, end.Char - start.Char);
}

// ---- what the plug-ins learn

void TSynEdit::SetKeyPress(char key) {
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
        plugin->SetKeyValue(key);
}

bool TSynEdit::DeletesSelection(long position, long length, int type) const {
    // Undo, redo and replace take out what they put in by selecting it.
    if (m_bReplacing || type & (SC_PERFORMED_UNDO | SC_PERFORMED_REDO)) return true;
    if (Send(SCI_GETSELECTIONEMPTY)) return false;
    return Send(SCI_SELECTIONISRECTANGLE) ||
           (position == Send(SCI_GETSELECTIONSTART) && position + length == Send(SCI_GETSELECTIONEND));
}

void TSynEdit::TextModified(long position, int type, long length, int linesAdded) {
    if (m_bLoading) return;
    if (type & SC_MOD_BEFOREDELETE) {
        m_bSelectionDelete = DeletesSelection(position, length, type);
        if (m_bSelectionDelete) SetKeyPress(fLastKey);
        return;
    }
    TBufferCoord place = PlaceOf(position);
    // Text before the place keeps its line, so the lines that come or go begin with the next one.
    int first = place.Char > 1 ? place.Line + 1 : place.Line;
    if (type & SC_MOD_INSERTTEXT && linesAdded > 0)
        for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
            plugin->LinesInserted(first, linesAdded);
    if (type & SC_MOD_DELETETEXT && (m_bSelectionDelete ? !Send(SCI_SELECTIONISRECTANGLE) : linesAdded < 0))
        for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
            plugin->LinesDeleted(m_bSelectionDelete ? place.Line : first, -linesAdded);
    if (type & (SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT)) emit Changed();
}

// ---- keys and mouse

// The low byte of the virtual-key code that the key has on the platform the key values come from.
static char VirtualKey(int key) {
    static const struct {
        int Key;
        char Code;
    } Codes[] = {{Qt::Key_Backspace, 8}, {Qt::Key_Tab, 9},     {Qt::Key_Backtab, 9},   {Qt::Key_Return, 13},
                 {Qt::Key_Enter, 13},    {Qt::Key_Shift, 16},  {Qt::Key_Control, 17},  {Qt::Key_Alt, 18},
                 {Qt::Key_Escape, 27},   {Qt::Key_PageUp, 33}, {Qt::Key_PageDown, 34}, {Qt::Key_End, 35},
                 {Qt::Key_Home, 36},     {Qt::Key_Left, 37},   {Qt::Key_Up, 38},       {Qt::Key_Right, 39},
                 {Qt::Key_Down, 40},     {Qt::Key_Insert, 45}, {Qt::Key_Delete, 46}};
    for (auto &code : Codes)
        if (code.Key == key) return code.Code;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return char(112 + key - Qt::Key_F1);
    bool same = key == ' ' || (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z');
    return same ? char(key) : char(0xFF);
}

// Beyond ASCII the first byte of the character: never mistaken for a key.
static char CharValue(const QString &text) { return text.toUtf8().front(); }

bool TSynEdit::event(QEvent *event) {
    switch (event->type()) {
    case QEvent::Enter:
        fIsMouseEnter = true;
        break;
    case QEvent::Leave:
        fIsMouseEnter = false;
        break;
    case QEvent::ShortcutOverride: {
        // The first thing an editor hears of a key, also of one that a menu then takes.
        auto key = static_cast<QKeyEvent *>(event);
        fLastKey = VirtualKey(key->key());
        // Letters with Ctrl or Alt and the function keys belong to the menus. Where no menu wants them, they
        // come back as key presses.
        bool chord =
            key->modifiers() & (Qt::ControlModifier | Qt::AltModifier) && key->key() < Qt::Key_Escape;
        if (chord || (key->key() >= Qt::Key_F1 && key->key() <= Qt::Key_F35)) {
            event->ignore();
            return true;
        }
        break;
    }
    default:
        break;
    }
    return QsciScintilla::event(event);
}

void TSynEdit::keyPressEvent(QKeyEvent *event) {
    emit KeyPressed(event->key(), event->modifiers());
    bool typed = !event->text().isEmpty() && event->text()[0].isPrint() &&
                 !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    fLastKey = typed ? CharValue(event->text()) : VirtualKey(event->key());
    QsciScintilla::keyPressEvent(event);
}

void TSynEdit::keyReleaseEvent(QKeyEvent *event) {
    QsciScintilla::keyReleaseEvent(event);
    emit KeyReleased();
}

void TSynEdit::inputMethodEvent(QInputMethodEvent *event) {
    if (!event->commitString().isEmpty()) fLastKey = CharValue(event->commitString());
    QsciScintilla::inputMethodEvent(event);
}

void TSynEdit::mousePressEvent(QMouseEvent *event) {
    emit MousePressed();
    QsciScintilla::mousePressEvent(event);
}

void TSynEdit::mouseReleaseEvent(QMouseEvent *event) {
    QsciScintilla::mouseReleaseEvent(event);
    emit MouseReleased();
}

void TSynEdit::mouseMoveEvent(QMouseEvent *event) {
    QsciScintilla::mouseMoveEvent(event);
    emit MouseMoved();
}

// ---- looks

static QColor Mix(const QColor &a, const QColor &b, double part) {
    auto mix = [part](int x, int y) { return int(x + (y - x) * part); };
    return QColor(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}

void TSynEdit::SetHighlighter(TSynCustomHighlighter *highlighter) {
    if (m_Highlighter == highlighter) return;
    if (m_Highlighter) m_Highlighter->disconnect(this);
    m_Highlighter = highlighter;
    if (highlighter) {
        connect(highlighter, &TSynCustomHighlighter::AttributesChanged, this, &TSynEdit::ApplyStyles);
        connect(highlighter, &TSynCustomHighlighter::RulesChanged, this, &TSynEdit::Restyle);
        connect(highlighter, &QObject::destroyed, this, &TSynEdit::Restyle);
    }
    ApplyStyles();
    Restyle();
}

void TSynEdit::Restyle() {
    Send(SCI_CLEARDOCUMENTSTYLE);
    if (m_Highlighter) Send(SCI_STARTSTYLING, 0); // all is to be styled again
    Invalidate();
}

void TSynEdit::StyleUpTo(int position) {
    if (!m_Highlighter) return void(Send(SCI_STARTSTYLING, Send(SCI_GETLENGTH)));
    long line = Send(SCI_LINEFROMPOSITION, Send(SCI_GETENDSTYLED)),
         last = Send(SCI_LINEFROMPOSITION, position);
    long from = Send(SCI_POSITIONFROMLINE, line), to = Send(SCI_GETLINEENDPOSITION, last);
    if (last + 1 < LineCount()) to = Send(SCI_POSITIONFROMLINE, last + 1);
    QByteArray text = Bytes(from, to), styles(text.size(), 0);
    int state = line ? int(Send(SCI_GETLINESTATE, line - 1)) : 0;
    Send(SCI_STARTSTYLING, from);
    for (long start = from; line <= last; ++line) {
        long end = Send(SCI_GETLINEENDPOSITION, line);
        state = m_Highlighter->StyleLine({text.constData() + (start - from), size_t(end - start)}, state,
                                         styles.data() + (start - from));
        Send(SCI_SETLINESTATE, line, state);
        start = Send(SCI_POSITIONFROMLINE, line + 1);
    }
    SendScintilla(SCI_SETSTYLINGEX, uintptr_t(styles.size()), styles.constData());
}

const TSynHighlighterAttributes *TSynEdit::AttributeAt(TBufferCoord place) const {
    long position = PositionOf(place);
    if (!m_Highlighter || place.Char < 1 || place.Char > LineText(place.Line).size()) return nullptr;
    if (Send(SCI_GETENDSTYLED) <= position) const_cast<TSynEdit *>(this)->StyleUpTo(int(position));
    return m_Highlighter->Attributes().value(int(Send(SCI_GETSTYLEAT, position)));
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
    Send(SCI_SETCARETLINEVISIBLEALWAYS, true);

    if (m_Highlighter)
        for (const TSynHighlighterAttributes *attribute : m_Highlighter->Attributes()) {
            unsigned style = attribute->Index();
            if (attribute->Foreground() != clNone)
                SendScintilla(SCI_STYLESETFORE, style, ToQColor(attribute->Foreground()));
            if (attribute->Background() != clNone)
                SendScintilla(SCI_STYLESETBACK, style, ToQColor(attribute->Background()));
            Send(SCI_STYLESETBOLD, style, attribute->Style().testFlag(fsBold));
            Send(SCI_STYLESETITALIC, style, attribute->Style().testFlag(fsItalic));
            Send(SCI_STYLESETUNDERLINE, style, attribute->Style().testFlag(fsUnderline));
        }
    FitGutter();
}

void TSynEdit::SetFontName(const QString &name) {
    // A name that is not installed would be drawn in a proportional font.
    bool known = QFontDatabase::hasFamily(name);
    m_FontName = known ? name : QFontDatabase::systemFont(QFontDatabase::FixedFont).family();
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

void TSynEdit::ColorLines(int first, int last) {
    int caretLine = CaretY();
    bool caretLineVisible = true;
    for (int line = first; line <= last; ++line) {
        std::optional<TSynLineColors> colors;
        if (OnSpecialLineColors) colors = OnSpecialLineColors(line);
        if (line == caretLine) caretLineVisible = !colors;
        long wanted = colors ? 1l << MarkerOf(colors->Background) : 0,
             from = Send(SCI_POSITIONFROMLINE, line - 1), to = Send(SCI_GETLINEENDPOSITION, line - 1);
        if (Send(SCI_MARKERGET, line - 1) != wanted) {
            Send(SCI_MARKERDELETE, line - 1, -1);
            if (wanted) Send(SCI_MARKERADDSET, line - 1, wanted);
        }
        Send(SCI_SETINDICATORCURRENT, inTextColor);
        long text = colors ? ToTColor(colors->Foreground) | SC_INDICVALUEBIT : 0;
        bool whole = from == to || (Send(SCI_INDICATORVALUEAT, inTextColor, from) == text &&
                                    Send(SCI_INDICATOREND, inTextColor, from) >= to);
        if (whole) continue;
        Send(SCI_SETINDICATORVALUE, text);
        Send(text ? SCI_INDICATORFILLRANGE : SCI_INDICATORCLEARRANGE, from, to - from);
    }
    if (Send(SCI_GETCARETLINEVISIBLE) != caretLineVisible) Send(SCI_SETCARETLINEVISIBLE, caretLineVisible);
}

void TSynEdit::paintEvent(QPaintEvent *event) {
    int first = TopLine(), last = std::min(LineCount(), first + viewport()->height() / LineHeight());
    ColorLines(first, last);
    QsciScintilla::paintEvent(event);
    if (m_Plugins.isEmpty()) return;
    QPainter canvas(viewport());
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
        plugin->AfterPaint(canvas, event->rect(), first, last);
}
