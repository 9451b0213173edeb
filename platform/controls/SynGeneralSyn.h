#pragma once

#include "platform/controls/SynHighlighter.h"

#include <QSet>
#include <QStringList>

// Highlights assembler source files. Comments begin with ";". The keywords depend on the chip, and their case
// is ignored.
class TSynGeneralSyn : public TSynCustomHighlighter {
    Q_OBJECT
public:
    using TSynCustomHighlighter::TSynCustomHighlighter;

    TSynHighlighterAttributes CommentAttri{*this, "Comments", fsItalic};
    TSynHighlighterAttributes IdentifierAttri{*this, "Identifier"};
    TSynHighlighterAttributes KeyAttri{*this, "Key", fsBold};
    TSynHighlighterAttributes NumberAttri{*this, "Number"};
    TSynHighlighterAttributes PreprocessorAttri{*this, "Preprocessor"};
    TSynHighlighterAttributes SpaceAttri{*this, "Space"};
    TSynHighlighterAttributes StringAttri{*this, "String"};
    TSynHighlighterAttributes SymbolAttri{*this, "Symbol"};

    const QStringList &KeyWords() const { return m_KeyWords; }
    void SetKeyWords(const QStringList &words);

    int StyleLine(std::string_view line, int state, char *styles) const override;

private:
    QStringList m_KeyWords;
    QSet<QByteArray> m_Upper;
};
