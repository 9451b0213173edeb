// Part of TSynEdit: keys, mouse and clipboard.

#include "platform/controls/SynEdit.h"

#include <QApplication>
#include <QClipboard>
#include <QInputMethod>
#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>

// Returns the low byte of a key's virtual-key code, such as 46 for the Delete key, or 0xFF if the key has no
// such code. Plug-ins receive this value: see TSynEditPlugin::GetKeyValue().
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

// Returns the first UTF-8 byte of a typed character. For characters outside ASCII, this byte cannot be
// mistaken for the code of a key.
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
        // This event comes before the key press, and also for keys that a menu handles afterwards.
        auto key = static_cast<QKeyEvent *>(event);
        fLastKey = VirtualKey(key->key());
        // Letters with Ctrl or Alt and the function keys belong to the menus. If no menu uses the key, the
        // editor receives it as a key press.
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
    const bool isChord = event->modifiers() & (Qt::ControlModifier | Qt::AltModifier),
               typed = !isChord && !event->text().isEmpty() && event->text()[0].isPrint();
    const bool hidden = !event->text().isEmpty() && HideComposedText();
    if (hidden && event->key() == Qt::Key_Backspace) return;
    if (typed) m_bComposing = false; // the input method did not take this key, so it may have crashed
    fLastKey = typed ? CharValue(event->text()) : VirtualKey(event->key());
    // Each blank and each line break begins a new undo step, so that undo removes single words.
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter,
               endsWord = typed ? event->text()[0].isSpace() : isReturn;
    if (endsWord) {
        Send(SCI_BEGINUNDOACTION);
        Send(SCI_ENDUNDOACTION);
    }
    bool insertMode = InsertMode();
    Edit([&] {
        if (event->key() == Qt::Key_Backtab && IsOneLineSelected())
            RemoveBlanks();
        else if (isReturn && IsCaretBeforeText())
            InsertLineAbove(event);
        else if (event->matches(QKeySequence::Paste))
            paste();
        else if (isChord)
            PressChord(event);
        else
            QsciScintilla::keyPressEvent(event);
    });
    if (insertMode != InsertMode()) emit StatusChanged();
}

// Handles a key that is pressed with Ctrl or Alt. Scintilla receives it without its text, so that it may run
// a command, but never inserts a character.
void TSynEdit::PressChord(QKeyEvent *event) {
    QKeyEvent chord(event->type(), event->key(), event->modifiers());
    QsciScintilla::keyPressEvent(&chord);
    event->setAccepted(chord.isAccepted());
}

bool TSynEdit::IsOneLineSelected() const {
    return Send(SCI_LINEFROMPOSITION, Send(SCI_GETANCHOR)) ==
           Send(SCI_LINEFROMPOSITION, Send(SCI_GETCURRENTPOS));
}

// Removes the blanks and tabs between the previous tab stop and the caret.
void TSynEdit::RemoveBlanks() {
    const long caret = Send(SCI_GETCURRENTPOS), width = Send(SCI_GETTABWIDTH),
               stop = (Send(SCI_GETCOLUMN, caret) - 1) / width * width;
    long from = caret;
    while (Send(SCI_GETCOLUMN, from) > stop &&
           QByteArray(" \t").contains(char(Send(SCI_GETCHARAT, from - 1))))
        --from;
    Send(SCI_DELETERANGE, from, caret - from);
}

// Returns true if the caret is in or directly after the indentation of a line that contains text.
bool TSynEdit::IsCaretBeforeText() const {
    const long caret = Send(SCI_GETCURRENTPOS), line = Send(SCI_LINEFROMPOSITION, caret),
               text = Send(SCI_GETLINEINDENTPOSITION, line);
    return Send(SCI_GETSELECTIONEMPTY) && caret <= text && text < Send(SCI_GETLINEENDPOSITION, line);
}

// Inserts an empty line above the current line. The current line keeps its indentation.
void TSynEdit::InsertLineAbove(QKeyEvent *event) {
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
    m_bComposing = m_bComposedTextVisible = !event->preeditString().isEmpty();
    if (!event->commitString().isEmpty()) fLastKey = CharValue(event->commitString());
    Edit([&] { QsciScintilla::inputMethodEvent(event); });
}

// Inserts the text that the user is composing. Call this before the caret moves. Otherwise, the input method
// would later insert the text at the new position.
void TSynEdit::FinishComposing() {
    if (!m_bComposing) return;
    QGuiApplication::inputMethod()->commit();
    QGuiApplication::inputMethod()->reset(); // some input methods only commit then
    HideComposedText();
    m_bComposing = false; // in case the input method has crashed and does not answer
}

// Hides the text that the user is composing. The input method sends it again with its next event. Call this
// before a key press or a command edits the text. Otherwise, Scintilla would undo this edit together with the
// composed text, and an undo would damage the undo history. Input methods leave some keys to the editor while
// they are composing: ibus leaves capital letters, and fcitx leaves Ctrl+V and Ctrl+Z. After a crash of the
// input method, the editor receives all keys.
// Returns false if no composed text was visible. If it returns true, Backspace and undo() must not remove any
// other text, because the user only wanted to remove the composed text.
bool TSynEdit::HideComposedText() {
    if (!m_bComposedTextVisible) return false;
    QInputMethodEvent nothing;
    inputMethodEvent(&nothing);
    m_bComposing = true; // FinishComposing() must still insert the text
    return true;
}

void TSynEdit::dropEvent(QDropEvent *event) {
    Edit([&] { QsciScintilla::dropEvent(event); });
}

void TSynEdit::undo() {
    if (HideComposedText()) return;
    Edit([&] { QsciScintilla::undo(); });
}

void TSynEdit::redo() {
    Edit([&] { QsciScintilla::redo(); });
}

void TSynEdit::cut() {
    Edit([&] { QsciScintilla::cut(); });
}

// A single line is pasted into each row of a column selection. Several lines are pasted only once, because
// otherwise all of them would be repeated for each row.
void TSynEdit::paste() {
    HideComposedText();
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
    FinishComposing();
    emit MousePressed();
    m_PressedLine = TopLine() + event->pos().y() / LineHeight();
    if (!(event->modifiers() & Qt::AltModifier)) return QsciScintilla::mousePressEvent(event);
    // Dragging with Alt selects a column. Scintilla expects the Ctrl key for this.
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

bool TSynEdit::viewportEvent(QEvent *event) {
    if (const auto *mouse = dynamic_cast<QMouseEvent *>(event)) {
        m_SelectingTo.reset();
        if (mouse->buttons() & Qt::LeftButton) m_SelectingTo = mouse->position();
    }
    return QsciScintilla::viewportEvent(event);
}

// Ends the selection that the user is making with the mouse, as if he had released the button.
void TSynEdit::FinishSelecting() {
    if (!m_SelectingTo) return;
    QMouseEvent release(QEvent::MouseButtonRelease, *m_SelectingTo, viewport()->mapToGlobal(*m_SelectingTo),
                        Qt::LeftButton, Qt::NoButton, Qt::NoModifier);
    QsciScintilla::mouseReleaseEvent(&release);
    m_SelectingTo.reset();
}

// If a dialog or menu opens while the mouse button is pressed, the editor does not receive the release of the
// button. Without this function, it would go on selecting text after the dialog has closed, and the next key
// would replace this text. If another program takes the focus, the editor still receives the release.
void TSynEdit::focusOutEvent(QFocusEvent *event) {
    if (QApplication::activeModalWidget() || QApplication::activePopupWidget()) FinishSelecting();
    QsciScintilla::focusOutEvent(event);
}

// Text can be dropped into the editor. Files are left to the main window, which opens them.
void TSynEdit::dragEnterEvent(QDragEnterEvent *event) {
    if (event->mimeData()->hasUrls())
        event->ignore();
    else
        QsciScintilla::dragEnterEvent(event);
}

void TSynEdit::SetPopupMenu(QMenu *menu) {
    disconnect(this, &QWidget::customContextMenuRequested, nullptr, nullptr);
    setContextMenuPolicy(menu ? Qt::CustomContextMenu : Qt::DefaultContextMenu);
    if (!menu) return;
    connect(this, &QWidget::customContextMenuRequested, menu,
            [this, menu](const QPoint &point) { menu->popup(viewport()->mapToGlobal(point)); });
}
