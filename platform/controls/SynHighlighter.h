#pragma once

#include "platform/controls/Color.h"

#include <QFlags>
#include <QList>
#include <QObject>
#include <QString>

#include <string_view>

enum TFontStyle { fsBold = 1, fsItalic = 2, fsUnderline = 4, fsStrikeOut = 8 };
Q_DECLARE_FLAGS(TFontStyles, TFontStyle)
Q_DECLARE_OPERATORS_FOR_FLAGS(TFontStyles)

class TSynCustomHighlighter;

// How one kind of token looks. Each change shows at once in every editor that uses the highlighter.
class TSynHighlighterAttributes {
public:
    TSynHighlighterAttributes(TSynCustomHighlighter &owner, const char *name, TFontStyles style = {},
                              TColor foreground = clNone);

    QString Name() const { return m_Name; }  // also its section in the colour files
    char Number() const { return m_Number; } // its place in the highlighter's list, from 1

    TColor Foreground() const { return m_Foreground; }
    TColor Background() const { return m_Background; }
    TFontStyles Style() const { return m_Style; }
    void SetForeground(TColor color);
    void SetBackground(TColor color);
    void SetStyle(TFontStyles style);
    void Assign(const TSynHighlighterAttributes &source); // style and colours

private:
    void Changed(bool changed);

    TSynCustomHighlighter &m_Owner;
    QString m_Name;
    char m_Number;
    TFontStyles m_Style;
    TColor m_Foreground, m_Background = clNone;

    Q_DISABLE_COPY(TSynHighlighterAttributes)
};

// Cuts a line into tokens. One highlighter serves any number of editors.
class TSynCustomHighlighter : public QObject {
    Q_OBJECT
public:
    using QObject::QObject;

    const QList<TSynHighlighterAttributes *> &Attributes() const { return m_Attributes; }

    // Writes the attribute's number for each byte of the UTF-8 line (without its line end). The state is what
    // the line before handed on, 0 at the start of the text; the result is what this line hands on.
    virtual int StyleLine(std::string_view line, int state, char *styles) const = 0;

signals:
    void AttributesChanged();
    void RulesChanged(); // texts must be cut anew

private:
    friend class TSynHighlighterAttributes;
    QList<TSynHighlighterAttributes *> m_Attributes;
};
