#pragma once

#include "platform/controls/SynHighlighter.h"

// Highlights C source files. The keywords include those that the chips' compilers add to C, such as "FPLANE".
class TSynCppSyn : public TSynCustomHighlighter {
    Q_OBJECT
public:
    using TSynCustomHighlighter::TSynCustomHighlighter;

    TSynHighlighterAttributes AsmAttri{*this, "Asm"}; // the user can set its colours, but no token uses it
    TSynHighlighterAttributes CommentAttri{*this, "Comment", fsItalic};
    TSynHighlighterAttributes IdentifierAttri{*this, "Identifier"};
    TSynHighlighterAttributes InvalidAttri{*this, "Invalid"};
    TSynHighlighterAttributes KeyAttri{*this, "Key", fsBold};
    TSynHighlighterAttributes NumberAttri{*this, "Number"};
    TSynHighlighterAttributes CharAttri{*this, "Char"};
    TSynHighlighterAttributes FloatAttri{*this, "Float"};
    TSynHighlighterAttributes HexAttri{*this, "Hex"};
    TSynHighlighterAttributes OctalAttri{*this, "Octal"};
    TSynHighlighterAttributes SpaceAttri{*this, "Space", {}, clWindow};
    TSynHighlighterAttributes StringAttri{*this, "String"};
    TSynHighlighterAttributes SymbolAttri{*this, "Symbol"};
    TSynHighlighterAttributes DirecAttri{*this, "Direc"};

    int StyleLine(std::string_view line, int state, char *styles) const override;
};
