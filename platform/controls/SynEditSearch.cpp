#include "platform/controls/SynEdit.h"

#include <utility>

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
    auto next = [&] {
        do {
            if (from > to) return false;
            Send(SCI_SETTARGETRANGE, backwards ? to : from, backwards ? from : to);
            if (SendScintilla(SCI_SEARCHINTARGET, uintptr_t(wanted.size()), wanted.constData()) < 0)
                return false;
            hit = Send(SCI_GETTARGETSTART);
            hitEnd = Send(SCI_GETTARGETEND);
            (backwards ? to : from) = backwards ? hitEnd - 1 : hit + 1;
        } while (inColumn && isBesideColumn());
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
