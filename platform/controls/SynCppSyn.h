#pragma once

#include "platform/controls/SynHighlighter.h"

// C sources, with the words of the chip's own compiler.
class TSynCppSyn : public TSynCustomHighlighter {
    Q_OBJECT
public:
    using TSynCustomHighlighter::TSynCustomHighlighter;

    TSynHighlighterAttributes AsmAttri{*this, "Asm"}; // can be chosen, but no token has it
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
