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

// The colours and the font style of one kind of token. If they change, all editors that use the highlighter
// are repainted.
class TSynHighlighterAttributes {
public:
    TSynHighlighterAttributes(TSynCustomHighlighter &owner, const char *name, TFontStyles style = {},
                              TColor foreground = clNone);

    QString Name() const { return m_Name; }  // also the name of its section in colour files
    char Number() const { return m_Number; } // its index in Attributes(), plus 1

    TColor Foreground() const { return m_Foreground; }
    TColor Background() const { return m_Background; }
    TFontStyles Style() const { return m_Style; }
    void SetForeground(TColor color);
    void SetBackground(TColor color);
    void SetStyle(TFontStyles style);
    void Assign(const TSynHighlighterAttributes &source); // copies the font style and the colours

private:
    TSynCustomHighlighter &m_Owner;
    QString m_Name;
    char m_Number;
    TFontStyles m_Style;
    TColor m_Foreground, m_Background = clNone;

    Q_DISABLE_COPY(TSynHighlighterAttributes)
};

// The base class of highlighters, which split a line into tokens. Several editors can share one highlighter.
class TSynCustomHighlighter : public QObject {
    Q_OBJECT
public:
    using QObject::QObject;

    const QList<TSynHighlighterAttributes *> &Attributes() const { return m_Attributes; }

    // Writes the Number() of an attribute to "styles" for each byte of the line, which is UTF-8 and has no
    // line ending. Returns the state at the end of the line, which shows, for example, that a comment
    // continues on the next line. "state" is the value that was returned for the previous line, or 0 for the
    // first line.
    virtual int StyleLine(std::string_view line, int state, char *styles) const = 0;

signals:
    void AttributesChanged();
    void RulesChanged(); // all texts must be highlighted again

private:
    friend class TSynHighlighterAttributes;
    QList<TSynHighlighterAttributes *> m_Attributes;
};
