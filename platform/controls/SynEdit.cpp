#include "platform/controls/SynEdit.h"

#include "platform/Files.h"
#include "platform/controls/Fonts.h"
#include "platform/controls/SynWords.h"

#include <QAccessibleWidget>
#include <QApplication>
#include <QClipboard>
#include <QFileInfo>
#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>
#include <QPainter>
#include <QStringDecoder>

#include <algorithm>
#include <utility>

// Margins, markers and indicators of the editor control.
enum { mgGlyphs, mgNumbers, mgCount };
enum { inStrikeOut = 7, inTextColor }; // clearing the styles clears the indicators below 8 too
constexpr int Announcements = QsciScintilla::SC_MOD_BEFOREINSERT | QsciScintilla::SC_MOD_BEFOREDELETE |
                              QsciScintilla::SC_MOD_CONTAINER; // undo or redo passes a reading of the file
constexpr int ToldSingly = 100;         // changes of one command, to a screen reader
constexpr int GlyphStripWidth = 28;     // room for a bookmark and a breakpoint side by side
constexpr qint64 LargestFile = 1 << 28; // loading one takes some eight times its size of memory

// What the control tells a screen reader it finds out by counting all characters before the caret, at each
// picture that it paints, and also where nobody listens. There a plain widget stands in for it.
static QAccessibleInterface *InterfaceForNobody(const QString &className, QObject *object) {
    if (className != "TSynEdit" || QAccessible::isActive()) return nullptr;
    return new QAccessibleWidget(static_cast<QWidget *>(object), QAccessible::EditableText);
}

namespace {
// A screen reader has come or gone.
class TReaderWatch : public QAccessible::ActivationObserver {
public:
    TReaderWatch() {
        QAccessible::installFactory(InterfaceForNobody);
        QAccessible::installActivationObserver(this);
    }
    void accessibilityActiveChanged(bool) override {
        for (QWidget *widget : QApplication::allWidgets())
            if (qobject_cast<TSynEdit *>(widget))
                QAccessible::deleteAccessibleInterface(
                    QAccessible::uniqueId(QAccessible::queryAccessibleInterface(widget)));
    }
};
} // namespace

TSynEdit::TSynEdit(QWidget *parent) : QsciScintilla(parent) {
    static TReaderWatch watch;
    setUtf8(true);
    setAutoIndent(true);
    setIndentationsUseTabs(false);
    setTabWidth(8);
    setTabIndents(false);
    setFrameShape(QFrame::NoFrame);
    Send(SCI_SETLEXER, SCLEX_CONTAINER); // the colours come from our own highlighters
    Send(SCI_SETMODEVENTMASK, Announcements | SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT);
    Send(SCI_SETSCROLLWIDTHTRACKING, true);
    Send(SCI_SETSCROLLWIDTH, 1);
    Send(SCI_SETLAYOUTCACHE, SC_CACHE_PAGE);
    Send(SCI_SETYCARETPOLICY, CARET_SLOP | CARET_EVEN, 4); // a caret that jumps lands with lines around it
    // Column selection: reaches beyond short lines, and typing goes into every line of it.
    Send(SCI_SETVIRTUALSPACEOPTIONS, SCVS_RECTANGULARSELECTION);
    Send(SCI_SETADDITIONALSELECTIONTYPING, true);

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
            [this](int position, int type, const char *, int length, int, int, int, int, int reading) {
                if (type & SC_MOD_CONTAINER)
                    m_ReadingCount = type & SC_PERFORMED_UNDO ? reading - 1 : reading;
                else
                    TextModified(position, type, length);
            });
    connect(this, &TSynEdit::SCN_STYLENEEDED, this, &TSynEdit::StyleUpTo);
    connect(this, &TSynEdit::SCN_UPDATEUI, this, &TSynEdit::StatusChanged);
    connect(this, &TSynEdit::SCN_ZOOM, this, &TSynEdit::FitGutter);
    connect(this, &TSynEdit::SCN_MARGINCLICK, this, [this] {
        if (m_PressedLine <= LineCount()) emit GutterClicked(m_PressedLine);
    });
}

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

QString TSynEdit::Text() const {
    // QString::fromUtf8 would drop a byte order mark: some files have a second one.
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::ConvertInitialBom);
    return decoder(Bytes(0, Send(SCI_GETLENGTH)));
}

// What is typed into the text ends its lines as the first one does.
static QsciScintilla::EolMode LineEndOf(const QString &text, QsciScintilla::EolMode without) {
    const qsizetype end = text.indexOf('\n');
    if (end < 0) return without;
    return end > 0 && text[end - 1] == '\r' ? QsciScintilla::EolWindows : QsciScintilla::EolUnix;
}

void TSynEdit::SetText(const QString &text) {
    QByteArray bytes = text.toUtf8();
    bool readOnly = isReadOnly();
    long events = Send(SCI_GETMODEVENTMASK);
    Send(SCI_SETMODEVENTMASK, 0);
    m_StyledTo = 0;
    Send(SCI_SETREADONLY, false);
    Send(SCI_SETUNDOCOLLECTION, false);
    Send(SCI_CLEARALL);
    SendScintilla(SCI_APPENDTEXT, uintptr_t(bytes.size()), bytes.constData());
    Send(SCI_SETUNDOCOLLECTION, true);
    ClearUndo();
    Send(SCI_SETREADONLY, readOnly);
    Send(SCI_SETMODEVENTMASK, events);
    setEolMode(LineEndOf(text, eolMode()));
    FitGutter();
    emit StatusChanged();
}

void TSynEdit::EditInto(const QString &text) {
    const long line = Send(SCI_LINEFROMPOSITION, Send(SCI_GETCURRENTPOS));
    Send(SCI_SETEMPTYSELECTION, Send(SCI_GETLINEENDPOSITION, line)); // from there the caret goes along
    Edit([&] {
        Send(SCI_BEGINUNDOACTION);
        Send(SCI_ADDUNDOACTION, ++m_ReadingCount);
        // Else no line would be the same as before.
        if (const EolMode end = LineEndOf(text, eolMode()); end != eolMode()) {
            convertEols(end);
            setEolMode(end);
        }
        const QByteArray old = Bytes(0, Send(SCI_GETLENGTH)), bytes = text.toUtf8();
        const TTextLines lines = LinesOf(old), newLines = LinesOf(bytes);
        const auto differences = DifferencesOf(lines, newLines);
        for (auto difference = differences.rbegin(); difference != differences.rend(); ++difference)
            ReplaceLines(lines, newLines, *difference);
        Send(SCI_ENDUNDOACTION);
    });
}

static QByteArrayView Together(const TTextLines &lines, int first, int end) {
    if (first == end) return "";
    return {lines[first].begin(), lines[end - 1].end()};
}

static QByteArrayView WithoutEnd(QByteArrayView line) {
    while (!line.isEmpty() && QByteArrayView("\r\n").contains(line.back()))
        line.chop(1);
    return line;
}

// From below, for the lines above still have their numbers. A line that only changes keeps what belongs to
// it.
void TSynEdit::ReplaceLines(const TTextLines &lines, const TTextLines &newLines,
                            const TLineDifference &difference) {
    const auto &[first, count, newFirst, newCount] = difference;
    const auto replace = [this](long position, QByteArrayView old, QByteArrayView text) {
        if (old == text) return;
        Send(SCI_SETTARGETRANGE, position, position + old.size());
        SendScintilla(SCI_REPLACETARGET, uintptr_t(text.size()), text.data());
    };
    const int changed = std::min(count, newCount);
    replace(Send(SCI_POSITIONFROMLINE, first + changed), Together(lines, first + changed, first + count),
            Together(newLines, newFirst + changed, newFirst + newCount));
    for (int i = changed - 1; i >= 0; --i) {
        const QByteArrayView line = lines[first + i], newLine = newLines[newFirst + i],
                             old = WithoutEnd(line), text = WithoutEnd(newLine);
        const long position = Send(SCI_POSITIONFROMLINE, first + i);
        replace(position, old, text);
        replace(position + text.size(), line.sliced(old.size()), newLine.sliced(text.size()));
    }
}

QString TSynEdit::LineText(int line) const {
    if (line < 1 || line > LineCount()) return {};
    return QString::fromUtf8(
        Bytes(Send(SCI_POSITIONFROMLINE, line - 1), Send(SCI_GETLINEENDPOSITION, line - 1)));
}

bool TSynEdit::LoadFromFile(const QString &path, unsigned language) {
    if (QFileInfo(path).size() > LargestFile) return false;
    std::optional<QByteArray> content = ReadFile(path);
    if (!content) return false;
    TEncodedText text = DecodeText(*content, language);
    m_Encoding = text.Encoding;
    m_bAllLoaded = text.Text.isValidUtf16();
    if (length() == 0 && !isUndoAvailable())
        SetText(text.Text);
    else if (text.Text != Text())
        EditInto(text.Text);
    setModified(false);
    return true;
}

std::optional<QByteArray> TSynEdit::Encoded() const {
    return m_bAllLoaded ? EncodeText({Text(), m_Encoding}) : std::nullopt;
}

bool TSynEdit::SaveToFile(const QString &path) {
    std::optional<QByteArray> content = Encoded();
    if (!content) {
        m_Encoding = "UTF-8";
        m_bAllLoaded = true;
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
void TSynEdit::SetCaretXY(TBufferCoord place) {
    Send(SCI_GOTOPOS, PositionOf(place));
    Send(SCI_CHOOSECARETX); // Up and Down keep to this column
    emit StatusChanged();   // the control itself tells it only when it paints
}
bool TSynEdit::InsertMode() const { return !Send(SCI_GETOVERTYPE); }
int TSynEdit::TopLine() const { return int(Send(SCI_GETFIRSTVISIBLELINE)) + 1; }
void TSynEdit::SetTopLine(int line) { Send(SCI_SETFIRSTVISIBLELINE, std::max(line, 1) - 1); }
int TSynEdit::LineHeight() const { return int(Send(SCI_TEXTHEIGHT, 0)); }
bool TSynEdit::CanPaste() const { return Send(SCI_CANPASTE); }

QString TSynEdit::selectedText() const {
    QByteArray text(int(Send(SCI_GETSELTEXT)), 0); // with the zero at its end
    SendScintilla(SCI_GETSELTEXT, 0UL, text.data());
    return QString::fromUtf8(text.constData());
}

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

QPoint TSynEdit::RowColumnToPixels(TBufferCoord place) const {
    long position = PositionOf(place);
    return {int(Send(SCI_POINTXFROMPOSITION, 0, position)), int(Send(SCI_POINTYFROMPOSITION, 0, position))};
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

void TSynEdit::TextModified(long position, int type, long length) {
    Settle(); // an earlier change is complete when the next one begins
    const bool isUndone = type & SC_PERFORMED_UNDO;
    if (type & SC_MOD_BEFOREINSERT)
        m_Change = {TChange::Insertion, position, Send(SCI_GETLENGTH), LineCount(), isUndone};
    if (type & SC_MOD_BEFOREDELETE) {
        m_Change = {TChange::Deletion, position, Send(SCI_GETLENGTH), LineCount(), isUndone};
        if (!DeletesSelection(position, length, type)) return;
        m_Change.Kind = Send(SCI_SELECTIONISRECTANGLE) ? TChange::ColumnDeletion : TChange::SelectionDeletion;
        SetKeyPress(fLastKey);
    }
}

// Tells of the change that has been announced and is now made.
void TSynEdit::Settle() {
    TChange change = std::exchange(m_Change, {});
    if (change.Kind == TChange::None) return;
    if (++m_ChangeCount == ToldSingly) Send(SCI_SETMODEVENTMASK, Announcements);
    int added = LineCount() - change.LineCount;
    TBufferCoord place = PlaceOf(change.Position);
    // Text before the place keeps its line, so the lines that come or go begin with the next one.
    const int first = m_FirstChangedLine = place.Char > 1 ? place.Line + 1 : place.Line;
    m_bUndone = change.IsUndone;
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins)) {
        if (added > 0) plugin->LinesInserted(first, added);
        if (change.Kind == TChange::SelectionDeletion)
            plugin->LinesDeleted(place.Line, -added);
        else if (added < 0) // undo, too, while a column is selected
            plugin->LinesDeleted(first, -added);
    }
    if (added) emit LinesMoved(first, added);
    if (added) FitGutter();
    if (change.Position < m_StyledTo)
        m_StyledTo = std::max(m_StyledTo + Send(SCI_GETLENGTH) - change.Length, change.Position);
    m_CheckedLine = std::max<long>(m_CheckedLine, place.Line) + std::max(added, 0);
    m_bChanged = true;
    if (!m_bEditing) Edit([] {});
}

// After each change the control counts all characters before it, for a screen reader. Where none listens, and
// where one command makes very many changes, what is announced before each of them has to do.
void TSynEdit::Edit(const std::function<void()> &command) {
    bool outermost = !std::exchange(m_bEditing, true);
    if (!QAccessible::isActive()) Send(SCI_SETMODEVENTMASK, Announcements);
    command();
    Settle();
    if (!outermost) return;
    Send(SCI_SETMODEVENTMASK, Announcements | SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT);
    m_bEditing = false;
    m_ChangeCount = 0;
    if (std::exchange(m_bChanged, false)) emit Changed();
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
    // Undo takes back word by word, not all that was typed in one go.
    if (typed ? event->text()[0].isSpace()
              : event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) {
        Send(SCI_BEGINUNDOACTION);
        Send(SCI_ENDUNDOACTION);
    }
    bool insertMode = InsertMode();
    Edit([&] {
        if (event->key() == Qt::Key_Backtab && IsOneLineSelected())
            RemoveBlanks();
        else if ((event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) && IsBeforeText())
            BreakBeforeText(event);
        else if (event->matches(QKeySequence::Paste))
            paste();
        else
            QsciScintilla::keyPressEvent(event);
    });
    if (insertMode != InsertMode()) emit StatusChanged();
}

bool TSynEdit::IsOneLineSelected() const {
    return Send(SCI_LINEFROMPOSITION, Send(SCI_GETANCHOR)) ==
           Send(SCI_LINEFROMPOSITION, Send(SCI_GETCURRENTPOS));
}

// Those between the caret and the tab stop before it.
void TSynEdit::RemoveBlanks() {
    const long caret = Send(SCI_GETCURRENTPOS), width = Send(SCI_GETTABWIDTH),
               stop = (Send(SCI_GETCOLUMN, caret) - 1) / width * width;
    long from = caret;
    while (Send(SCI_GETCOLUMN, from) > stop &&
           QByteArray(" \t").contains(char(Send(SCI_GETCHARAT, from - 1))))
        --from;
    Send(SCI_DELETERANGE, from, caret - from);
}

bool TSynEdit::IsBeforeText() const {
    const long caret = Send(SCI_GETCURRENTPOS), line = Send(SCI_LINEFROMPOSITION, caret),
               text = Send(SCI_GETLINEINDENTPOSITION, line);
    return Send(SCI_GETSELECTIONEMPTY) && caret <= text && text < Send(SCI_GETLINEENDPOSITION, line);
}

// The whole line moves down and keeps its indentation.
void TSynEdit::BreakBeforeText(QKeyEvent *event) {
    const long caret = Send(SCI_GETCURRENTPOS),
               start = Send(SCI_POSITIONFROMLINE, Send(SCI_LINEFROMPOSITION, caret));
    Send(SCI_GOTOPOS, start);
    setAutoIndent(false);
    QsciScintilla::keyPressEvent(event);
    setAutoIndent(true);
    Send(SCI_GOTOPOS, Send(SCI_GETCURRENTPOS) + caret - start);
    Send(SCI_CHOOSECARETX);
}

void TSynEdit::keyReleaseEvent(QKeyEvent *event) {
    QsciScintilla::keyReleaseEvent(event);
    emit KeyReleased();
}

void TSynEdit::inputMethodEvent(QInputMethodEvent *event) {
    if (!event->commitString().isEmpty()) fLastKey = CharValue(event->commitString());
    Edit([&] { QsciScintilla::inputMethodEvent(event); });
}

void TSynEdit::dropEvent(QDropEvent *event) {
    Edit([&] { QsciScintilla::dropEvent(event); });
}

void TSynEdit::undo() {
    Edit([&] { QsciScintilla::undo(); });
}

void TSynEdit::redo() {
    Edit([&] { QsciScintilla::redo(); });
}

void TSynEdit::cut() {
    Edit([&] { QsciScintilla::cut(); });
}

// A word goes into each row of a column selection; lines would go in as often as there are rows.
void TSynEdit::paste() {
    const bool hasLines = QApplication::clipboard()->text().contains('\n');
    Send(SCI_SETMULTIPASTE, hasLines ? SC_MULTIPASTE_ONCE : SC_MULTIPASTE_EACH);
    Edit([&] { QsciScintilla::paste(); });
}

void TSynEdit::removeSelectedText() {
    Edit([&] { QsciScintilla::removeSelectedText(); });
}

void TSynEdit::replaceSelectedText(const QString &text) {
    Edit([&] { QsciScintilla::replaceSelectedText(text); });
}

void TSynEdit::mousePressEvent(QMouseEvent *event) {
    emit MousePressed();
    m_PressedLine = TopLine() + event->pos().y() / LineHeight();
    if (!(event->modifiers() & Qt::AltModifier)) return QsciScintilla::mousePressEvent(event);
    // Alt selects a column. The control knows only Ctrl for that.
    QMouseEvent column(event->type(), event->position(), event->globalPosition(), event->button(),
                       event->buttons(), Qt::ControlModifier);
    QsciScintilla::mousePressEvent(&column);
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
    if (m_Highlighter) Send(SCI_STARTSTYLING, 0); // all is to be styled again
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
    bool asBefore = false;
    while (line <= last && !asBefore) {
        std::string_view content(text.constData() + (start - from),
                                 Send(SCI_GETLINEENDPOSITION, line) - start);
        state = m_Highlighter->StyleLine(content, state, styles.data() + (start - from));
        bool changed = state != Send(SCI_GETLINESTATE, line);
        if (changed) Send(SCI_SETLINESTATE, line, state);
        start = line < last ? Send(SCI_POSITIONFROMLINE, line + 1) : from + text.size();
        // Behind the edits, a line that hands on what it did leaves the lines below as they are.
        asBefore = !changed && line >= m_CheckedLine && start < m_StyledTo;
        ++line;
    }
    styles.truncate(start - from);
    Send(SCI_STARTSTYLING, from);
    SendScintilla(SCI_SETSTYLINGEX, uintptr_t(styles.size()), styles.constData());
    if (m_StruckOut) StrikeOut(from, styles);
    // Stopped before the end of the old colours, the lines below wait for what this one now hands on.
    m_CheckedLine = asBefore || start >= m_StyledTo ? 0 : std::max(m_CheckedLine, line);
    m_StyledTo = std::max(m_StyledTo, start);
    if (!asBefore) return;
    Send(SCI_STARTSTYLING, m_StyledTo);
    if (position >= m_StyledTo) StyleUpTo(position);
}

// The control knows no struck-out font: an indicator draws the line.
void TSynEdit::StrikeOut(long from, const QByteArray &styles) {
    Send(SCI_SETINDICATORCURRENT, inStrikeOut);
    Send(SCI_INDICATORCLEARRANGE, from, styles.size());
    for (qsizetype start = 0, end; start < styles.size(); start = end) {
        for (end = start + 1; end < styles.size() && styles[end] == styles[start];)
            ++end;
        if (m_StruckOut >> styles[start] & 1) Send(SCI_INDICATORFILLRANGE, from + start, end - start);
    }
}

const TSynHighlighterAttributes *TSynEdit::AttributeAt(TBufferCoord place) const {
    long position = PositionOf(place);
    if (!m_Highlighter || place.Char < 1 || place.Char > LineText(place.Line).size()) return nullptr;
    // The line that the colours reach into is not finished.
    if (Send(SCI_LINEFROMPOSITION, Send(SCI_GETENDSTYLED)) < place.Line)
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
    if (std::exchange(m_StruckOut, struckOut) != struckOut) Restyle();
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

// Gives the lines the colours that the debugger wants for them.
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
        // The caret's own background would cover the mark.
        if (line == caretLine && bool(Send(SCI_GETCARETLINEVISIBLE)) == colors.has_value())
            Send(SCI_SETCARETLINEVISIBLE, !colors);

        const long from = Send(SCI_POSITIONFROMLINE, line - 1), to = Send(SCI_GETLINEENDPOSITION, line - 1),
                   color = colors ? ToTColor(colors->Foreground) | SC_INDICVALUEBIT : 0;
        long selected = Send(SCI_GETLINESELSTARTPOSITION, line - 1),
             behind = Send(SCI_GETLINESELENDPOSITION, line - 1);
        if (selected < 0) selected = behind = to;
        ColorText(from, selected, color);
        ColorText(selected, behind, 0); // its background is the selection's
        ColorText(behind, to, color);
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

// Text may be dropped here; files are for the window around.
void TSynEdit::dragEnterEvent(QDragEnterEvent *event) {
    if (event->mimeData()->hasUrls())
        event->ignore();
    else
        QsciScintilla::dragEnterEvent(event);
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

void TSynEdit::resizeEvent(QResizeEvent *event) {
    int row = CaretY() - TopLine();
    // A control that is not seen yet was laid out for no real size.
    bool visible = !viewport()->isVisible() || (row >= 0 && (row + 1) * LineHeight() <= m_Height);
    QsciScintilla::resizeEvent(event);
    m_Height = viewport()->height();
    if (visible) Send(SCI_SCROLLCARET); // a panel that opens below must not hide the line one works on
}

void TSynEdit::SetPopupMenu(QMenu *menu) {
    disconnect(this, &QWidget::customContextMenuRequested, nullptr, nullptr);
    setContextMenuPolicy(menu ? Qt::CustomContextMenu : Qt::DefaultContextMenu);
    if (!menu) return;
    connect(this, &QWidget::customContextMenuRequested, menu,
            [this, menu](const QPoint &point) { menu->popup(viewport()->mapToGlobal(point)); });
}
