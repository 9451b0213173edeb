#include "platform/controls/SynEdit.h"

#include <algorithm>
#include <utility>

// The control takes "a" for "A", but not "ä" for "Ä".
static bool HasCaseBeyondAscii(const QString &text) {
    return std::ranges::any_of(text,
                               [](QChar c) { return c.unicode() >= 128 && c.toLower() != c.toUpper(); });
}

int TSynEdit::SearchReplace(const QString &search, const QString &replacement, TSynSearchOptions options) {
    QByteArray wanted = search.toUtf8(), with = replacement.toUtf8();
    bool backwards = options & ssoBackwards, all = options & ssoReplaceAll,
         replace = all || options & ssoReplace;
    if (wanted.isEmpty() || (replace && isReadOnly())) return 0;

    long from = 0, to = Send(SCI_GETLENGTH);
    if (options & ssoSelectedOnly && !Send(SCI_GETSELECTIONEMPTY)) {
        from = Send(SCI_GETSELECTIONSTART);
        to = Send(SCI_GETSELECTIONEND);
    }
    // A single step passes selected text over: it is the last hit, whichever way that was found.
    if (!(options & ssoEntireScope))
        (backwards ? to : from) = Send(options & (ssoSelectedOnly | ssoReplaceAll) ? SCI_GETCURRENTPOS
                                       : backwards                                 ? SCI_GETSELECTIONSTART
                                                                                   : SCI_GETSELECTIONEND);
    Send(SCI_SETSEARCHFLAGS,
         (options & ssoMatchCase ? SCFIND_MATCHCASE : 0) | (options & ssoWholeWord ? SCFIND_WHOLEWORD : 0));

    int count = 0;
    long hit = 0, hitEnd = 0;
    const bool inColumn = options & ssoSelectedOnly && Send(SCI_SELECTIONISRECTANGLE);
    auto isBesideColumn = [&] {
        const long line = Send(SCI_LINEFROMPOSITION, hit);
        return hit < Send(SCI_GETLINESELSTARTPOSITION, line) ||
               hitEnd > Send(SCI_GETLINESELENDPOSITION, line);
    };
    const bool inAnyCase = !(options & ssoMatchCase) && HasCaseBeyondAscii(search);
    auto findInAnyCase = [&] {
        const QString range = text(int(from), int(to));
        const qsizetype at = backwards ? range.lastIndexOf(search, Qt::CaseInsensitive)
                                       : range.indexOf(search, 0, Qt::CaseInsensitive);
        if (at < 0) return false;
        const long start = from + range.left(at).toUtf8().size();
        Send(SCI_SETTARGETRANGE, start, start + range.mid(at, search.size()).toUtf8().size());
        return true;
    };
    auto find = [&] {
        Send(SCI_SETTARGETRANGE, backwards ? to : from, backwards ? from : to);
        return SendScintilla(SCI_SEARCHINTARGET, uintptr_t(wanted.size()), wanted.constData()) >= 0;
    };
    auto isPartOfWord = [&] {
        return options & ssoWholeWord && !SendScintilla(SCI_ISRANGEWORD, hit, hitEnd);
    };
    auto next = [&] {
        do {
            if (from > to || !(inAnyCase ? findInAnyCase() : find())) return false;
            hit = Send(SCI_GETTARGETSTART);
            hitEnd = Send(SCI_GETTARGETEND);
            (backwards ? to : from) =
                Send(backwards ? SCI_POSITIONBEFORE : SCI_POSITIONAFTER, backwards ? hitEnd : hit);
        } while ((inColumn && isBesideColumn()) || (inAnyCase && isPartOfWord()));
        return ++count > 0;
    };
    auto replaceHits = [&] {
        Send(SCI_BEGINUNDOACTION);
        m_bReplacing = true;
        while (next()) {
            SendScintilla(SCI_REPLACETARGET, uintptr_t(with.size()), with.constData());
            to += with.size() - (hitEnd - hit);
            hitEnd = hit + with.size();
            (backwards ? to : from) = backwards ? hit : hitEnd;
            if (!all) break;
        }
        m_bReplacing = false;
        Send(SCI_ENDUNDOACTION);
    };
    replace ? Edit(replaceHits) : void(next());
    if (count) {
        Send(SCI_SETSEL, backwards ? hitEnd : hit, backwards ? hit : hitEnd);
        Send(SCI_CHOOSECARETX);
    }
    return count;
}
