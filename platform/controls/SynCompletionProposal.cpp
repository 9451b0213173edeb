#include "platform/controls/SynCompletionProposal.h"

#include "platform/controls/SynEdit.h"

#include <QGuiApplication>
#include <QListWidget>

#include <algorithm>

constexpr char ClosingCharacters[] = "()[];:";
constexpr int OpeningDelay = 100;

static bool IsWord(QChar c) { return c.unicode() < 128 && (c.isLetterOrNumber() || c == '_'); }
static bool IsTrigger(QChar c) { return IsWord(c) || c == '.' || c == '#'; }

TSynCompletionProposal::TSynCompletionProposal(QObject *parent) : QObject(parent) {
    m_Delay.setSingleShot(true);
    m_Delay.setInterval(OpeningDelay);
    connect(&m_Delay, &QTimer::timeout, this, &TSynCompletionProposal::Show);
}

void TSynCompletionProposal::SetItemList(const QStringList &items) {
    m_Items = items;
    m_Items.removeAll(QString());
    std::sort(m_Items.begin(), m_Items.end(), [](const QString &a, const QString &b) {
        int order = a.compare(b, Qt::CaseInsensitive);
        return order ? order < 0 : a < b;
    });
    m_Items.removeDuplicates();
}

void TSynCompletionProposal::AddEditor(TSynEdit *editor) {
    if (!editor || m_Editors.contains(editor)) return;
    m_Editors.append(editor);
    connect(editor, &TSynEdit::SCN_CHARADDED, this,
            [=, this](int character) { CharacterTyped(editor, character); });
    connect(editor, &TSynEdit::SCN_AUTOCCHARDELETED, this, &TSynCompletionProposal::Show);
    connect(editor, &TSynEdit::KeyPressed, this, [=, this](int key) {
        if (m_Editor == editor && IsOpen()) BeforeKey(key);
    });
    // The change may be an undo that has removed the typed word, so the list has to be updated or closed.
    connect(editor, &TSynEdit::Changed, this, [=, this] {
        if (m_Editor == editor && IsOpen()) Show();
    });
    connect(editor, &QObject::destroyed, this, [=, this] { m_Editors.removeOne(editor); });
}

void TSynCompletionProposal::RemoveEditor(TSynEdit *editor) {
    if (!m_Editors.removeOne(editor)) return;
    if (m_Editor == editor) CancelCompletion();
    editor->disconnect(this);
}

bool TSynCompletionProposal::IsOpen() const {
    return m_Editor && m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCACTIVE);
}

bool TSynCompletionProposal::IsChosenTyped() const {
    if (!IsOpen()) return false;
    QByteArray chosen(m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCGETCURRENTTEXT), 0);
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCGETCURRENTTEXT, 0, static_cast<void *>(chosen.data()));
    return m_TypedWord.compare(QString::fromUtf8(chosen), Qt::CaseInsensitive) == 0;
}

void TSynCompletionProposal::SetChosen(bool chosen) {
    m_bChosen = chosen;
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETFILLUPS, chosen ? ClosingCharacters : "");
}

void TSynCompletionProposal::BeforeKey(int key) {
    switch (key) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        return SetChosen(true);
    case Qt::Key_Tab:
        if (IsChosenTyped()) CancelCompletion();
        return;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (!m_bChosen || IsChosenTyped()) CancelCompletion();
        return;
    case Qt::Key_Home: // these keys move the caret in the line, not the selection in the list
    case Qt::Key_End:
        CancelCompletion();
    }
}

void TSynCompletionProposal::CancelCompletion() {
    m_Delay.stop();
    if (IsOpen()) m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCCANCEL);
}

void TSynCompletionProposal::CharacterTyped(TSynEdit *editor, int character) {
    m_Editor = editor;
    if (IsOpen())
        Show();
    else if (IsTrigger(QChar(character)))
        m_Delay.start();
    else
        m_Delay.stop();
}

// Returns the range of sorted items that begin with the text.
static std::pair<QStringList::const_iterator, QStringList::const_iterator> Matches(const QStringList &items,
                                                                                   const QString &text) {
    auto order = [&](const QString &item) {
        return item.left(text.size()).compare(text, Qt::CaseInsensitive);
    };
    auto first =
        std::partition_point(items.begin(), items.end(), [&](auto &item) { return order(item) < 0; });
    return {first, std::partition_point(first, items.end(), [&](auto &item) { return order(item) == 0; })};
}

void TSynCompletionProposal::Show() {
    if (!m_Editor || m_Editor->isReadOnly()) return;
    if (!m_Editor->hasFocus()) return CancelCompletion(); // a dialog has opened in the meantime
    TBufferCoord caret = m_Editor->CaretXY();
    QString line = m_Editor->LineText(caret.Line).left(caret.Char - 1);
    qsizetype start = line.size();
    while (start > 0 && IsWord(line[start - 1]))
        --start;
    m_TypedWord = line.mid(start);
    auto [first, last] = Matches(m_Items, m_TypedWord);
    // Some items begin with "." or "#", such as ".export" and "#include". If such an item matches, the "." or
    // "#" belongs to the typed word.
    if (start > 0 && IsTrigger(line[start - 1])) {
        auto signedMatches = Matches(m_Items, line.mid(start - 1));
        if (signedMatches.first != signedMatches.second) {
            m_TypedWord = line.mid(start - 1);
            std::tie(first, last) = signedMatches;
        }
    }
    emit Changed(m_TypedWord, int(last - first));
    bool complete = last - first == 1 && first->compare(m_TypedWord, Qt::CaseInsensitive) == 0;
    if (m_TypedWord.isEmpty() || first == last || complete || IsInCommentOrString(caret) ||
        !IsWordOnScreen(caret))
        return CancelCompletion();

    SetChosen(false);
    // While the same items match, the list stays open, and Scintilla itself selects the best item.
    std::pair shown(first - m_Items.cbegin(), last - m_Items.cbegin());
    if (IsOpen() && shown == m_ShownItems) return;
    m_ShownItems = shown;
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETSEPARATOR, '\n');
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETTYPESEPARATOR, '\t');
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETIGNORECASE, true);
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETMAXHEIGHT, 10);
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETORDER, QsciScintilla::SC_ORDER_CUSTOM);
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSETMULTI, QsciScintilla::SC_MULTIAUTOC_EACH);
    QByteArray list = QStringList(first, last).join('\n').toUtf8();
    m_Editor->SendScintilla(QsciScintilla::SCI_AUTOCSHOW, uintptr_t(m_TypedWord.toUtf8().size()),
                            list.constData());
    if (auto window = m_Editor->findChild<QListWidget *>()) // Scintilla creates a new window each time
        connect(window, &QListWidget::itemPressed, this, [this] { SetChosen(true); });
}

// Returns true if the typed word is visible on a screen, so that the list can open next to it. The user may
// have scrolled the text or moved the window during the delay before the list opens, and QScintilla does not
// check whether the word is still visible.
bool TSynCompletionProposal::IsWordOnScreen(TBufferCoord caret) const {
    QPoint word = m_Editor->RowColumnToPixels({caret.Char - int(m_TypedWord.size()), caret.Line});
    return m_Editor->viewport()->rect().contains(word) &&
           QGuiApplication::screenAt(m_Editor->viewport()->mapToGlobal(word));
}

bool TSynCompletionProposal::IsInCommentOrString(TBufferCoord caret) const {
    const TSynHighlighterAttributes *kind = m_Editor->AttributeAt({caret.Char - 1, caret.Line});
    return kind && (kind->Name().startsWith("Comment") || kind->Name() == "String" || kind->Name() == "Char");
}
