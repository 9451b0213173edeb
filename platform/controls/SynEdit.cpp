#include "platform/controls/SynEdit.h"

#include "platform/Files.h"
#include "platform/controls/SynWords.h"

#include <QAccessibleWidget>
#include <QApplication>
#include <QFileInfo>
#include <QStringDecoder>

#include <algorithm>
#include <ranges>
#include <utility>

constexpr int Announcements = QsciScintilla::SC_MOD_BEFOREINSERT | QsciScintilla::SC_MOD_BEFOREDELETE |
                              QsciScintilla::SC_MOD_CONTAINER; // undo or redo passes a reading of the file
constexpr int ToldSingly = 100;                                // changes of one command, to a screen reader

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

    PrepareLooks();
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

QString TSynEdit::Text() const { return TextOf(0, length()); }

QString TSynEdit::TextOf(long from, long to) const {
    // QString::fromUtf8 would drop a byte order mark: some files have a second one.
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::ConvertInitialBom);
    return decoder(Bytes(from, to));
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
    const long caretLine = Send(SCI_LINEFROMPOSITION, Send(SCI_GETCURRENTPOS));
    Send(SCI_SETEMPTYSELECTION, Send(SCI_GETLINEENDPOSITION, caretLine)); // from there the caret goes along
    Edit([&] {
        Send(SCI_BEGINUNDOACTION);
        Send(SCI_ADDUNDOACTION, ++m_ReadingCount);
        setEolMode(LineEndOf(text, eolMode()));
        const QByteArray old = Bytes(0, Send(SCI_GETLENGTH)), bytes = text.toUtf8();
        ReplaceLines(LinesOf(old), LinesOf(bytes));
        Send(SCI_ENDUNDOACTION);
    });
}

static QByteArrayView Together(const TTextLines &lines, int first, int count) {
    if (count == 0) return "";
    return {lines[first].Text.begin(), lines[first + count - 1].End.end()};
}

// From below, for the text above still stands where it did. A line that only changes keeps what belongs to
// it.
void TSynEdit::ReplaceLines(const TTextLines &lines, const TTextLines &newLines) {
    const auto positionOf = [&](int line) {
        const auto place = line < int(lines.size()) ? lines[line].Text.begin() : lines.back().End.end();
        return place - lines.front().Text.begin();
    };
    const auto replace = [this](long position, QByteArrayView old, QByteArrayView text) {
        if (old == text) return;
        Send(SCI_SETTARGETRANGE, position, position + old.size());
        SendScintilla(SCI_REPLACETARGET, uintptr_t(text.size()), text.data());
    };
    const auto replaceEnd = [&](long position, QByteArrayView old, QByteArrayView end) {
        if (old.isEmpty() || end.isEmpty() || old == end) return replace(position, old, end);
        // By way of both characters, so that the next line stays one.
        if (old == "\n") replace(position, "", "\r");
        if (old == "\r") replace(position + 1, "", "\n");
        if (end == "\n") replace(position, "\r", "");
        if (end == "\r") replace(position + 1, "\n", "");
    };
    int line = int(lines.size()), newLine = int(newLines.size());
    const auto changeLinesFrom = [&](int first) {
        while (line > first) {
            const TTextLine &old = lines[--line], &text = newLines[--newLine];
            const long position = positionOf(line);
            replaceEnd(position + old.Text.size(), old.End, text.End);
            replace(position, old.Text, text.Text);
        }
    };
    for (const auto &[first, count, newFirst, newCount] :
         DifferencesOf(lines, newLines) | std::views::reverse) {
        changeLinesFrom(first + count);
        replace(positionOf(first), Together(lines, first, count), Together(newLines, newFirst, newCount));
        line = first;
        newLine = newFirst;
    }
    changeLinesFrom(0);
}

TLineChanges TSynEdit::ChangesToSaved() const {
    TLineChanges changes;
    for (const TLineChange &change : m_SinceSaved | std::views::reverse)
        changes.push_back(change.Undone());
    return changes;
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
    if (!SaveCopy(path)) return false;
    setModified(false);
    return true;
}

bool TSynEdit::SaveCopy(const QString &path) {
    std::optional<QByteArray> content = Encoded();
    if (!content) {
        m_Encoding = "UTF-8";
        m_bAllLoaded = true;
        content = Text().toUtf8();
    }
    return WriteFile(path, *content);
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

TBufferCoord TSynEdit::CoordAt(long position) const {
    int line = int(Send(SCI_LINEFROMPOSITION, position));
    return {int(Send(SCI_COUNTCODEUNITS, Send(SCI_POSITIONFROMLINE, line), position)) + 1, line + 1};
}

TBufferCoord TSynEdit::CaretXY() const { return CoordAt(Send(SCI_GETCURRENTPOS)); }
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
    m_LineChanges.clear();
    m_DoneChanges = 0;
    setModified(false);
}

void TSynEdit::setModified(bool modified) {
    QsciScintilla::setModified(modified);
    if (!modified) m_SinceSaved.clear();
}

TBufferCoord TSynEdit::PixelsToRowColumn(const QPoint &point) const {
    long position = Send(SCI_CHARPOSITIONFROMPOINTCLOSE, point.x(), point.y());
    if (position >= 0) return CoordAt(position);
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
    if (type & SC_MOD_BEFOREINSERT)
        m_Change = {TChange::Insertion, position, Send(SCI_GETLENGTH), LineCount(), type};
    if (type & SC_MOD_BEFOREDELETE) {
        m_Change = {TChange::Deletion, position, Send(SCI_GETLENGTH), LineCount(), type};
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
    TBufferCoord place = CoordAt(change.Position);
    // Text before the place keeps its line, so the lines that come or go begin with the next one.
    const bool isBehindText = change.Position > Send(SCI_GETLINEINDENTPOSITION, place.Line - 1);
    const int first = isBehindText ? place.Line + 1 : place.Line;
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins)) {
        if (added > 0) plugin->LinesInserted(first, added);
        if (change.Kind == TChange::SelectionDeletion)
            plugin->LinesDeleted(place.Line, -added);
        else if (added < 0) // undo, too, while a column is selected
            plugin->LinesDeleted(first, -added);
    }
    MoveLines(first, added, change);
    if (added) FitGutter();
    if (change.Position < m_StyledTo)
        m_StyledTo = std::max(m_StyledTo + Send(SCI_GETLENGTH) - change.Length, change.Position);
    m_CheckedLine = std::max<long>(m_CheckedLine, place.Line) + std::max(added, 0);
    m_bChanged = true;
    if (!m_bEditing) Edit([] {});
}

// A deletion that ends within a line joins the rest of it to the text before. Where the same command parts
// them again, as Enter does, the line is the old one.
void TSynEdit::MoveLines(int first, int added, const TChange &change) {
    const auto joined = std::exchange(m_Joined, {});
    const auto tell = [&](const TLineChange &lines) {
        const TLineChange told = Remember(lines, change.Type);
        emit LinesMoved(told);
        added -= told.Count;
        return told;
    };
    const long line = Send(SCI_LINEFROMPOSITION, change.Position); // from 0
    const bool isRepeated = change.Type & (SC_PERFORMED_UNDO | SC_PERFORMED_REDO),
               isBehindText = first > line + 1,
               hasRest = change.Position < Send(SCI_GETLINEENDPOSITION, line);
    if (added < 0 && !isRepeated && isBehindText && hasRest) {
        if (added < -1) tell({first, added + 1});
        m_Joined = {change.Position, tell({first, -1})};
    } else if (added > 0 && joined && joined->first == change.Position) {
        tell(joined->second.Undone());
    }
    while (added)
        tell({first, added});
}

// Undo and redo make the same changes again, one by one.
TLineChange TSynEdit::Remember(TLineChange change, int type) {
    if (type & SC_PERFORMED_UNDO) {
        change = m_LineChanges[--m_DoneChanges].Undone();
    } else if (type & SC_PERFORMED_REDO) {
        change = m_LineChanges[m_DoneChanges++];
    } else {
        m_LineChanges.resize(m_DoneChanges++);
        m_LineChanges.push_back(change);
    }
    if (!m_SinceSaved.empty() && m_SinceSaved.back() == change.Undone())
        m_SinceSaved.pop_back();
    else
        m_SinceSaved.push_back(change);
    return change;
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
    m_Joined.reset();
    if (std::exchange(m_bChanged, false)) emit Changed();
}
