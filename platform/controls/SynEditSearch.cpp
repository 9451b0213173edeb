// Part of TSynEdit: search and replace.

#include "platform/controls/SynEdit.h"

#include <algorithm>

// Converts From or To of a TSynHit to a byte position in the current text. Negative numbers are counted from
// the end of the text, which is -1.
static long CurrentPosition(const TSynEdit &editor, long position) {
    return position < 0 ? editor.length() + 1 + position : position;
}

QList<TSynHit> TSynEdit::FindHits(const QString &search, TSynSearchOptions options) const {
    const bool backwards = options & ssoBackwards,
               selected = options & ssoSelectedOnly && !Send(SCI_GETSELECTIONEMPTY);
    long from = selected ? Send(SCI_GETSELECTIONSTART) : 0,
         to = selected ? Send(SCI_GETSELECTIONEND) : length();
    if (!(options & ssoEntireScope)) {
        long caret = Send(SCI_GETCURRENTPOS);
        // A search for a single hit begins outside of the selection, because the previous hit is
        // still selected.
        if (!(options & (ssoSelectedOnly | ssoReplaceAll)))
            caret = Send(backwards ? SCI_GETSELECTIONSTART : SCI_GETSELECTIONEND);
        (backwards ? to : from) = caret;
    }
    // In Scintilla, a column selection consists of one selection for each line. Selection 0 is on the line
    // where the user began to select.
    const bool inColumn = selected && Send(SCI_SELECTIONISRECTANGLE);
    const long firstLine = Send(SCI_LINEFROMPOSITION, Send(SCI_GETRECTANGULARSELECTIONANCHOR));
    auto isOutsideColumn = [&](long start, long end) {
        const long part = std::abs(Send(SCI_LINEFROMPOSITION, start) - firstLine);
        return start < Send(SCI_GETSELECTIONNSTART, part) || end > Send(SCI_GETSELECTIONNEND, part);
    };

    QList<TSynHit> hits;
    const QString text = TextOf(from, to);
    const auto letters = options & ssoMatchCase ? Qt::CaseSensitive : Qt::CaseInsensitive;
    const qsizetype size = search.size();
    qsizetype at = backwards ? text.size() : 0, next = backwards ? at - size : 0;
    long start = backwards ? to : from; // the byte position of the character "at"
    while (size > 0 && next >= 0 && (hits.isEmpty() || options & ssoReplaceAll)) {
        next = backwards ? text.lastIndexOf(search, next, letters) : text.indexOf(search, next, letters);
        if (next < 0) break;
        start = Send(SCI_POSITIONRELATIVECODEUNITS, start, next - at);
        at = next;
        const long end = Send(SCI_POSITIONRELATIVECODEUNITS, start, size);
        const bool isSkipped = (options & ssoWholeWord && !Send(SCI_ISRANGEWORD, start, end)) ||
                               (inColumn && isOutsideColumn(start, end));
        if (!isSkipped)
            hits << (backwards ? TSynHit{end, start} : TSynHit{start - length() - 1, end - length() - 1});
        next += (isSkipped ? 1 : size) * (backwards ? -1 : 1);
    }
    return hits;
}

void TSynEdit::SelectHit(TSynHit hit) {
    Send(SCI_AUTOCCANCEL); // see SetCaretXY()
    Send(SCI_SETSEL, CurrentPosition(*this, hit.From), CurrentPosition(*this, hit.To));
    Send(SCI_CHOOSECARETX);
}

void TSynEdit::ReplaceHits(const QList<TSynHit> &hits, const QString &replacement) {
    if (hits.isEmpty()) return;
    const QByteArray with = replacement.toUtf8();
    Edit([&] {
        Send(SCI_BEGINUNDOACTION);
        m_bReplacing = true;
        for (auto [from, to] : hits) {
            const auto [start, end] = std::minmax({CurrentPosition(*this, from), CurrentPosition(*this, to)});
            Send(SCI_SETTARGETRANGE, start, end);
            SendScintilla(SCI_REPLACETARGET, uintptr_t(with.size()), with.constData());
        }
        m_bReplacing = false;
        Send(SCI_ENDUNDOACTION);
    });
    // Nothing stays selected, because the next typed character would replace it.
    SelectHit({hits.back().To, hits.back().To});
}

bool TSynEdit::Search(const QString &search, TSynSearchOptions options) {
    const QList<TSynHit> hits = FindHits(search, options);
    if (!hits.isEmpty()) SelectHit(hits.front());
    return !hits.isEmpty();
}
