#include "platform/controls/SynHighlighter.h"

TSynHighlighterAttributes::TSynHighlighterAttributes(TSynCustomHighlighter &owner, const char *name,
                                                     TFontStyles style, TColor foreground)
    : m_Owner(owner), m_Name(name), m_Number(char(owner.m_Attributes.size() + 1)), m_Style(style),
      m_Foreground(foreground) {
    owner.m_Attributes.append(this);
}

void TSynHighlighterAttributes::Changed(bool changed) {
    if (changed) emit m_Owner.AttributesChanged();
}

void TSynHighlighterAttributes::SetForeground(TColor color) {
    Changed(std::exchange(m_Foreground, color) != color);
}

void TSynHighlighterAttributes::SetBackground(TColor color) {
    Changed(std::exchange(m_Background, color) != color);
}

void TSynHighlighterAttributes::SetStyle(TFontStyles style) {
    Changed(std::exchange(m_Style, style) != style);
}

void TSynHighlighterAttributes::Assign(const TSynHighlighterAttributes &source) {
    SetStyle(source.m_Style);
    SetForeground(source.m_Foreground);
    SetBackground(source.m_Background);
}
