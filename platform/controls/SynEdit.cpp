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

// The notifications from Scintilla that the editor always needs. SC_MOD_CONTAINER reports that undo or redo
// has reached a point where the file was reloaded.
constexpr int NeededEvents =
    QsciScintilla::SC_MOD_BEFOREINSERT | QsciScintilla::SC_MOD_BEFOREDELETE | QsciScintilla::SC_MOD_CONTAINER;
// If one command makes more edits than this, screen readers are not informed about each of them.
constexpr int MaxReportedEdits = 100;

// QScintilla counts all characters before the caret each time it paints, to inform screen readers, even if
// none is running. Without a screen reader, this function gives Qt the accessibility interface of a plain
// widget instead, which does not count anything.
static QAccessibleInterface *CreatePlainInterface(const QString &className, QObject *object) {
    if (className != "TSynEdit" || QAccessible::isActive()) return nullptr;
    return new QAccessibleWidget(static_cast<QWidget *>(object), QAccessible::EditableText);
}

namespace {
// Deletes the accessibility interfaces of all editors when a screen reader starts or ends, so that Qt calls
// CreatePlainInterface() again.
class TScreenReaderObserver : public QAccessible::ActivationObserver {
public:
    TScreenReaderObserver() {
        QAccessible::installFactory(CreatePlainInterface);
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
    static TScreenReaderObserver watch;
    setUtf8(true);
    setAutoIndent(true);
    setIndentationsUseTabs(false);
    setTabWidth(8);
    setTabIndents(false);
    setFrameShape(QFrame::NoFrame);
    Send(SCI_SETLEXER, SCLEX_CONTAINER); // the colours come from our own highlighters
    Send(SCI_SETMODEVENTMASK, NeededEvents | SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT);
    Send(SCI_SETSCROLLWIDTHTRACKING, true);
    Send(SCI_SETSCROLLWIDTH, 1);
    Send(SCI_SETLAYOUTCACHE, SC_CACHE_PAGE);
    // After a jump, some lines above and below the caret are visible.
    Send(SCI_SETYCARETPOLICY, CARET_SLOP | CARET_EVEN, 4);
    // A column selection can extend beyond the end of short lines. Typed text is inserted into each
    // selected line.
    Send(SCI_SETVIRTUALSPACEOPTIONS, SCVS_RECTANGULARSELECTION);
    Send(SCI_SETADDITIONALSELECTIONTYPING, true);

    PrepareLooks();
    SetFontName({});

    connect(this, &TSynEdit::SCN_MODIFIED, this,
            [this](int position, int type, const char *, int length, int, int, int, int, int reloadCount) {
                if (type & SC_MOD_CONTAINER)
                    m_ReloadCount = type & SC_PERFORMED_UNDO ? reloadCount - 1 : reloadCount;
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

// ---- text and positions

QByteArray TSynEdit::Bytes(long from, long to) const {
    if (from >= to) return {};
    QByteArray bytes(to - from + 1, 0); // Scintilla appends a zero byte
    SendScintilla(SCI_GETTEXTRANGE, from, to, bytes.data());
    bytes.chop(1);
    return bytes;
}

QString TSynEdit::Text() const { return TextOf(0, length()); }

QString TSynEdit::TextOf(long from, long to) const {
    // QString::fromUtf8() would remove a byte order mark. If a file begins with two byte order marks, the
    // second one is part of the text.
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::ConvertInitialBom);
    return decoder(Bytes(from, to));
}

// Returns the line ending for new lines. This is the line ending of the first line, or "fallback" if the text
// has only one line.
static QsciScintilla::EolMode LineEndOf(const QString &text, QsciScintilla::EolMode fallback) {
    const qsizetype end = text.indexOf('\n');
    if (end < 0) return fallback;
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

void TSynEdit::ReplaceChangedLines(const QString &text) {
    const long caretLine = Send(SCI_LINEFROMPOSITION, Send(SCI_GETCURRENTPOS));
    // Moves the caret to the end of its line, where it stays on this line even if the lines above are edited.
    Send(SCI_SETEMPTYSELECTION, Send(SCI_GETLINEENDPOSITION, caretLine));
    Edit([&] {
        Send(SCI_BEGINUNDOACTION);
        Send(SCI_ADDUNDOACTION, ++m_ReloadCount);
        setEolMode(LineEndOf(text, eolMode()));
        const QByteArray old = Bytes(0, Send(SCI_GETLENGTH)), bytes = text.toUtf8();
        ReplaceLines(LinesOf(old), LinesOf(bytes));
        Send(SCI_ENDUNDOACTION);
    });
}

static QByteArrayView TextOfLines(const TTextLines &lines, int first, int count) {
    if (count == 0) return "";
    return {lines[first].Text.begin(), lines[first + count - 1].End.end()};
}

// Edits the lines from the bottom to the top, so that the positions of the lines above stay valid. If only
// the content of a line has changed, the line is not deleted, and so keeps its breakpoint and bookmarks.
void TSynEdit::ReplaceLines(const TTextLines &lines, const TTextLines &newLines) {
    const auto positionOf = [&](int line) {
        const auto start = line < int(lines.size()) ? lines[line].Text.begin() : lines.back().End.end();
        return start - lines.front().Text.begin();
    };
    const auto replace = [this](long position, QByteArrayView old, QByteArrayView text) {
        if (old == text) return;
        Send(SCI_SETTARGETRANGE, position, position + old.size());
        SendScintilla(SCI_REPLACETARGET, uintptr_t(text.size()), text.data());
    };
    const auto replaceEnd = [&](long position, QByteArrayView old, QByteArrayView end) {
        if (old.isEmpty() || end.isEmpty() || old == end) return replace(position, old, end);
        // Changes "\n" to "\r" by way of "\r\n", so that the next line is never joined to this line.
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
        replace(positionOf(first), TextOfLines(lines, first, count),
                TextOfLines(newLines, newFirst, newCount));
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
        ReplaceChangedLines(text.Text);
    setModified(false);
    return true;
}

std::optional<QByteArray> TSynEdit::EncodeForFile() const {
    return m_bAllLoaded ? EncodeText({Text(), m_Encoding}) : std::nullopt;
}

bool TSynEdit::SaveToFile(const QString &path) {
    if (!SaveCopy(path)) return false;
    setModified(false);
    return true;
}

bool TSynEdit::SaveCopy(const QString &path) {
    const std::optional<QByteArray> content = EncodeForFile();
    if (!WriteFile(path, content ? *content : Text().toUtf8())) return false;
    if (!content) {
        m_Encoding = "UTF-8";
        m_bAllLoaded = true;
    }
    return true;
}

long TSynEdit::PositionOf(TBufferCoord coord) const {
    if (coord.Line < 1) return 0;
    if (coord.Line > LineCount()) return Send(SCI_GETLENGTH);
    long start = Send(SCI_POSITIONFROMLINE, coord.Line - 1),
         end = Send(SCI_GETLINEENDPOSITION, coord.Line - 1);
    if (coord.Char <= 1) return start;
    if (coord.Char > end - start) return end; // a line never has more characters than bytes
    return std::min(end, Send(SCI_POSITIONRELATIVECODEUNITS, start, coord.Char - 1));
}

TBufferCoord TSynEdit::CoordAt(long position) const {
    int line = int(Send(SCI_LINEFROMPOSITION, position));
    return {int(Send(SCI_COUNTCODEUNITS, Send(SCI_POSITIONFROMLINE, line), position)) + 1, line + 1};
}

TBufferCoord TSynEdit::CaretXY() const { return CoordAt(Send(SCI_GETCURRENTPOS)); }
void TSynEdit::SetCaretXY(TBufferCoord coord) {
    FinishComposing();
    FinishSelecting();
    // Close the completion list. Otherwise, the next item that the user chooses would replace all text
    // between the typed word and the new position.
    Send(SCI_AUTOCCANCEL);
    Send(SCI_GOTOPOS, PositionOf(coord));
    Send(SCI_CHOOSECARETX); // the keys Up and Down will stay in this column
    emit StatusChanged();   // Scintilla itself reports the new position only when it paints
}
bool TSynEdit::InsertMode() const { return !Send(SCI_GETOVERTYPE); }
int TSynEdit::TopLine() const { return int(Send(SCI_GETFIRSTVISIBLELINE)) + 1; }
void TSynEdit::SetTopLine(int line) { Send(SCI_SETFIRSTVISIBLELINE, std::max(line, 1) - 1); }
int TSynEdit::LineHeight() const { return int(Send(SCI_TEXTHEIGHT, 0)); }
bool TSynEdit::CanPaste() const { return Send(SCI_CANPASTE); }

QString TSynEdit::selectedText() const {
    QByteArray text(int(Send(SCI_GETSELTEXT)), 0); // the size includes a zero byte at the end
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

QPoint TSynEdit::RowColumnToPixels(TBufferCoord coord) const {
    long position = PositionOf(coord);
    return {int(Send(SCI_POINTXFROMPOSITION, 0, position)), int(Send(SCI_POINTYFROMPOSITION, 0, position))};
}

// ---- words

QString TSynEdit::WordAtCaret() const {
    long caret = Send(SCI_GETCURRENTPOS);
    return QString::fromUtf8(
        Bytes(Send(SCI_WORDSTARTPOSITION, caret, true), Send(SCI_WORDENDPOSITION, caret, true)));
}

TBufferCoord TSynEdit::FullWordStartEx(TBufferCoord coord) const {
    if (coord.Line < 1 || coord.Line > LineCount()) return coord;
    TCharSet identifier, white;
    PrepareIdentChars2(identifier, white);
    QString line = LineText(coord.Line);
    int c = std::min(coord.Char, int(line.size()) + 1);
    if (c > 1 && !IsInSet(line[c - 2], white)) c = StrRScanForCharInSet2(line, c - 1, white) + 1;
    return {c, coord.Line};
}

TBufferCoord TSynEdit::FullWordEndEx(TBufferCoord coord) const {
    if (coord.Line < 1 || coord.Line > LineCount()) return coord;
    TCharSet identifier, white;
    PrepareIdentChars2(identifier, white);
    QString line = LineText(coord.Line);
    int c = StrScanForCharInSet2(line, coord.Char, white);
    return {c ? c : int(line.size()) + 1, coord.Line};
}

QString TSynEdit::GetFullWordAtRowCol(TBufferCoord coord) const {
    TBufferCoord start = FullWordStartEx(coord), end = FullWordEndEx(coord);
    if (start.Line != end.Line || start.Char >= end.Char) return {};
    return LineText(start.Line).mid(start.Char - 1, end.Char - start.Char);
}

// ---- edits, and who is informed about them

void TSynEdit::SetKeyPress(char key) {
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins))
        plugin->SetKeyValue(key);
}

bool TSynEdit::DeletesSelection(long position, long length, int type) const {
    // Text that undo, redo or ReplaceHits() removes is reported to the plug-ins as a deleted selection.
    if (m_bReplacing || type & (SC_PERFORMED_UNDO | SC_PERFORMED_REDO)) return true;
    if (Send(SCI_GETSELECTIONEMPTY)) return false;
    return Send(SCI_SELECTIONISRECTANGLE) ||
           (position == Send(SCI_GETSELECTIONSTART) && position + length == Send(SCI_GETSELECTIONEND));
}

void TSynEdit::TextModified(long position, int type, long length) {
    ReportChange(); // the previous edit is complete when the next one is announced
    if (type & SC_MOD_BEFOREINSERT)
        m_Change = {TChange::Insertion, position, Send(SCI_GETLENGTH), LineCount(), type};
    if (type & SC_MOD_BEFOREDELETE) {
        m_Change = {TChange::Deletion, position, Send(SCI_GETLENGTH), LineCount(), type};
        if (!DeletesSelection(position, length, type)) return;
        m_Change.Kind = Send(SCI_SELECTIONISRECTANGLE) ? TChange::ColumnDeletion : TChange::SelectionDeletion;
        SetKeyPress(fLastKey);
    }
}

// Informs the plug-ins and other objects about the edit that Scintilla announced last, which is complete
// by now.
void TSynEdit::ReportChange() {
    TChange change = std::exchange(m_Change, {});
    if (change.Kind == TChange::None) return;
    if (++m_ChangeCount == MaxReportedEdits) Send(SCI_SETMODEVENTMASK, NeededEvents);
    int added = LineCount() - change.LineCount;
    TBufferCoord coord = CoordAt(change.Position);
    // If there is text to the left of the edit, the line of the edit itself is kept, and the inserted or
    // deleted lines begin with the next line.
    const bool isAfterText = change.Position > Send(SCI_GETLINEINDENTPOSITION, coord.Line - 1);
    const int first = isAfterText ? coord.Line + 1 : coord.Line;
    for (TSynEditPlugin *plugin : std::as_const(m_Plugins)) {
        if (added > 0) plugin->LinesInserted(first, added);
        if (change.Kind == TChange::SelectionDeletion)
            plugin->LinesDeleted(coord.Line, -added);
        else if (added < 0) // undo can delete lines even if a column is selected
            plugin->LinesDeleted(first, -added);
    }
    ReportMovedLines(first, added, change);
    if (added) FitGutter();
    if (change.Position < m_StyledTo)
        m_StyledTo = std::max(m_StyledTo + Send(SCI_GETLENGTH) - change.Length, change.Position);
    m_CheckedLine = std::max<long>(m_CheckedLine, coord.Line) + std::max(added, 0);
    m_bChanged = true;
    if (!m_bEditing) FinishCommand();
}

// Emits LinesMoved(). Example: the user selects the text from the middle of line 1 to the middle of line 2,
// and presses Enter. Scintilla first deletes the selection, which joins the two lines, and then inserts a
// line break. The new line 2 is treated as the old line 2, so that it gets its breakpoint and bookmarks back.
void TSynEdit::ReportMovedLines(int first, int added, const TChange &change) {
    const auto joined = std::exchange(m_Joined, {});
    const auto report = [&](const TLineChange &lines) {
        const TLineChange reported = RecordLineChange(lines, change.Type);
        emit LinesMoved(reported);
        added -= reported.Count;
        return reported;
    };
    const long line = Send(SCI_LINEFROMPOSITION, change.Position); // numbered from 0
    const bool isRepeated = change.Type & (SC_PERFORMED_UNDO | SC_PERFORMED_REDO),
               isAfterText = first > line + 1, hasRest = change.Position < Send(SCI_GETLINEENDPOSITION, line);
    if (added < 0 && !isRepeated && isAfterText && hasRest) {
        if (added < -1) report({first, added + 1});
        m_Joined = {change.Position, report({first, -1})};
    } else if (added > 0 && joined && joined->first == change.Position) {
        report(joined->second.Undone());
    }
    while (added)
        report({first, added});
}

// Adds a line change to the undo history and returns it. For an undo or redo, ignores "change" and returns
// the next change from the history instead.
TLineChange TSynEdit::RecordLineChange(TLineChange change, int type) {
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

// Runs a command that may make several edits, and then emits Changed() once. To inform screen readers,
// QScintilla counts all characters in front of each edit. The notifications that cause this are turned
// off if no screen reader is running, or if the command makes very many edits. The editor itself only
// needs NeededEvents.
void TSynEdit::Edit(const std::function<void()> &command) {
    const bool isOutermost = !m_bEditing;
    m_bEditing = true;
    if (!QAccessible::isActive()) Send(SCI_SETMODEVENTMASK, NeededEvents);
    command();
    ReportChange();
    if (!isOutermost) return;
    m_bEditing = false;
    FinishCommand();
}

// Emits Changed() if the last command has edited the text, and prepares the editor for the next command.
void TSynEdit::FinishCommand() {
    Send(SCI_SETMODEVENTMASK, NeededEvents | SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT);
    m_ChangeCount = 0;
    m_Joined.reset();
    if (!m_bChanged) return;
    m_bChanged = false;
    emit Changed();
}
