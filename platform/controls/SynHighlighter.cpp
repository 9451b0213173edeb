#include "platform/controls/SynHighlighter.h"

TSynHighlighterAttributes::TSynHighlighterAttributes(TSynCustomHighlighter &owner, const char *name,
                                                     TFontStyles style, TColor foreground)
    : m_Owner(owner), m_Name(name), m_Number(char(owner.m_Attributes.size() + 1)), m_Style(style),
      m_Foreground(foreground) {
    owner.m_Attributes.append(this);
}

void TSynHighlighterAttributes::SetForeground(TColor color) {
    if (color == m_Foreground) return;
    m_Foreground = color;
    emit m_Owner.AttributesChanged();
}

void TSynHighlighterAttributes::SetBackground(TColor color) {
    if (color == m_Background) return;
    m_Background = color;
    emit m_Owner.AttributesChanged();
}

void TSynHighlighterAttributes::SetStyle(TFontStyles style) {
    if (style == m_Style) return;
    m_Style = style;
    emit m_Owner.AttributesChanged();
}

void TSynHighlighterAttributes::Assign(const TSynHighlighterAttributes &source) {
    SetStyle(source.m_Style);
    SetForeground(source.m_Foreground);
    SetBackground(source.m_Background);
}
