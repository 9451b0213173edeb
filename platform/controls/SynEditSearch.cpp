#include "platform/controls/SynEdit.h"

int TSynEdit::SearchReplace(const QString &search, const QString &replacement, TSynSearchOptions options) {
    QByteArray wanted = search.toUtf8(), with = replacement.toUtf8();
    if (wanted.isEmpty()) return 0;
    bool backwards = options.testFlag(ssoBackwards), all = options.testFlag(ssoReplaceAll);
    bool replace = all || options.testFlag(ssoReplace);

    long from = 0, to = Send(SCI_GETLENGTH), caret = Send(SCI_GETCURRENTPOS);
    if (options.testFlag(ssoSelectedOnly) && !Send(SCI_GETSELECTIONEMPTY)) {
        from = Send(SCI_GETSELECTIONSTART);
        to = Send(SCI_GETSELECTIONEND);
    }
    if (!options.testFlag(ssoEntireScope)) (backwards ? to : from) = caret;

    Send(SCI_SETSEARCHFLAGS, (options.testFlag(ssoMatchCase) ? SCFIND_MATCHCASE : 0) |
                                 (options.testFlag(ssoWholeWord) ? SCFIND_WHOLEWORD : 0));
    int count = 0;
    long hit = -1, hitEnd = -1;
    if (replace) Send(SCI_BEGINUNDOACTION);
    while (from <= to) {
        Send(SCI_SETTARGETRANGE, backwards ? to : from, backwards ? from : to);
        if (SendScintilla(SCI_SEARCHINTARGET, uintptr_t(wanted.size()), wanted.constData()) < 0) break;
        ++count;
        hit = Send(SCI_GETTARGETSTART);
        hitEnd = Send(SCI_GETTARGETEND);
        if (replace) {
            m_bReplacing = true;
            SendScintilla(SCI_REPLACETARGET, uintptr_t(with.size()), with.constData());
            m_bReplacing = false;
            to += with.size() - (hitEnd - hit);
            hitEnd = hit + with.size();
        }
        if (!all) break;
        (backwards ? to : from) = backwards ? hit : hitEnd;
    }
    if (replace) Send(SCI_ENDUNDOACTION);
    if (count) Send(SCI_SETSEL, backwards ? hitEnd : hit, backwards ? hit : hitEnd);
    return count;
}
