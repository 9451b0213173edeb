#pragma once

#include "platform/LineChange.h"
#include "platform/controls/LineDifferences.h"
#include "platform/controls/SynEditPlugin.h"
#include "platform/controls/SynHighlighter.h"

#include <Qsci/qsciscintilla.h>

#include <functional>
#include <optional>

// A place in the text: both count from 1, Char in characters of the line (a tab is one).
struct TBufferCoord {
    int Char = 1, Line = 1;
    bool operator==(const TBufferCoord &) const = default;
};

enum TSynSearchOption {
    ssoMatchCase = 1,
    ssoWholeWord = 2,
    ssoBackwards = 4,
    ssoEntireScope = 8, // from the start (backwards: the end) of the text, else from the caret
    ssoSelectedOnly = 16,
    ssoReplaceAll = 32, // all hits, else the next one
    ssoPrompt = 64      // for the command that calls: the editor itself never asks
};
Q_DECLARE_FLAGS(TSynSearchOptions, TSynSearchOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TSynSearchOptions)

// A hit of a search: the caret goes behind it, backwards before it. Its places hold while the hits that were
// found before it are replaced.
struct TSynHit {
    long From = 0, To = 0;
};

struct TSynLineColors {
    QColor Foreground, Background;
    bool operator==(const TSynLineColors &) const = default;
};

// The source editor. What QsciScintilla offers under a lower-case name (undo, redo, copy, cut, paste,
// selectAll, setReadOnly, selectedText, removeSelectedText, setTabWidth) is used as it is; but its own
// positions count from 0, the ones here from 1.
class TSynEdit : public QsciScintilla {
    Q_OBJECT
public:
    explicit TSynEdit(QWidget *parent = nullptr);

    // The whole text. Setting it is no edit: no Changed, no notice to plug-ins, nothing to undo.
    QString Text() const;
    void SetText(const QString &text);
    int LineCount() const { return lines(); }
    QString LineText(int line) const; // without its line end; empty for a line that does not exist

    // Line ends and encoding of the file survive, each line end by itself. The language gives the code page
    // of a file that is not UTF-8. False leaves the text, or the file, as it was. Where there is a text
    // already, only the lines that differ are edited: what belongs to the others moves with them, and undo
    // brings the old text back.
    [[nodiscard]] bool LoadFromFile(const QString &path, unsigned language = 0);
    [[nodiscard]] bool SaveToFile(const QString &path);
    [[nodiscard]] bool SaveCopy(const QString &path); // a modified text stays modified
    // False: the text holds characters that the file's encoding lacks, or the file held halves of characters,
    // which the text lacks. Saving makes the file UTF-8 then.
    bool FitsEncoding() const { return Encoded().has_value(); }
    QString Encoding() const { return m_Encoding; }
    // How often the file was read again, as far as undo has not taken it back.
    int ReadingCount() const { return m_ReadingCount; }

    // Places outside the text are taken to the nearest one inside. The caret's line is scrolled into view.
    TBufferCoord CaretXY() const;
    void SetCaretXY(TBufferCoord place);
    int CaretX() const { return CaretXY().Char; }
    int CaretY() const { return CaretXY().Line; }
    bool InsertMode() const;
    int TopLine() const;
    void SetTopLine(int line);
    int LineHeight() const; // in pixels

    bool CanPaste() const;
    QString selectedText() const; // QScintilla's writes past its buffer for some column selections
    int SelLength() const;
    // Without a selection the text goes in at the caret.
    void SetSelText(const QString &text) { replaceSelectedText(text); }
    void ClearUndo();

    // In the order of the search, none over another.
    QList<TSynHit> Hits(const QString &search, TSynSearchOptions options) const;
    void SelectHit(TSynHit hit);
    void ReplaceHits(const QList<TSynHit> &hits, const QString &replacement); // one step for undo
    bool Search(const QString &search, TSynSearchOptions options);            // selects the next hit

    QString WordAtCaret() const;
    // Under the mouse; beyond the end of a line the result lies beyond it too.
    TBufferCoord PixelsToRowColumn(const QPoint &point) const;
    QPoint RowColumnToPixels(TBufferCoord place) const; // its upper left corner
    // The C expression at a place: an identifier with the members that "." and "->" join to it.
    virtual TBufferCoord FullWordStartEx(TBufferCoord place) const;
    virtual TBufferCoord FullWordEndEx(TBufferCoord place) const;
    QString GetFullWordAtRowCol(TBufferCoord place) const;
    bool IsMouseEnter() const { return fIsMouseEnter; }

    TSynCustomHighlighter *Highlighter() const { return m_Highlighter; }
    void SetHighlighter(TSynCustomHighlighter *highlighter); // null: plain text; not owned
    // Nothing where the place holds no token or there is no highlighter.
    const TSynHighlighterAttributes *AttributeAt(TBufferCoord place) const;

    void SetFontName(const QString &name);
    void SetFontSize(int points);
    void SetFontColor(TColor color);
    void SetBackground(TColor color);
    void SetLineNumbers(bool show);
    void SetPopupMenu(QMenu *menu); // null: the editor's own small menu

    // Asked for every line that is painted; nothing leaves the line its own colours.
    std::function<std::optional<TSynLineColors>(int line)> OnSpecialLineColors;
    // Paints the editor anew: plug-ins and line colours are asked again.
    void Invalidate() { viewport()->update(); }

public slots:
    void undo() override;
    void redo() override;
    void cut() override;
    void paste() override;
    void removeSelectedText() override;
    void replaceSelectedText(const QString &text) override;
    void setModified(bool modified) override;

signals:
    // Once for each command that edits the text, never by the first loading. Use it in place of textChanged
    // and linesChanged, which miss edits.
    void Changed();
    void LinesMoved(const TLineChange &change); // without the line that only grew or shrank
    void StatusChanged();                       // caret, selection or insert mode
    void GutterClicked(int line);
    void KeyPressed(int key, Qt::KeyboardModifiers modifiers); // before the editor acts on it
    void KeyReleased();
    void MousePressed();
    void MouseReleased();
    void MouseMoved();

protected:
    void changeEvent(QEvent *event) override;
    std::optional<QByteArray> Encoded() const; // as the file was; nothing when that loses characters
    void EditInto(const QString &text);        // one step for undo
    TLineChanges ChangesToSaved() const;       // back to the lines as they were loaded or saved last

    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;

private:
    friend class TSynEditPlugin;

    long Send(unsigned message, unsigned long first = 0, long second = 0) const;
    long PositionOf(TBufferCoord place) const; // in the control's own bytes
    TBufferCoord CoordAt(long position) const;
    QByteArray Bytes(long from, long to) const;
    QString TextOf(long from, long to) const;

    // A change of the text between its announcement and its completion.
    struct TChange {
        enum TKind { None, Insertion, Deletion, SelectionDeletion, ColumnDeletion } Kind = None;
        long Position = 0;
        long Length = 0; // of the text before the change
        int LineCount = 0;
        int Type = 0; // whether undo or redo makes it
    };
    void ReplaceLines(const TTextLines &lines, const TTextLines &newLines);
    void Edit(const std::function<void()> &command);
    void TextModified(long position, int type, long length);
    void Settle();
    void MoveLines(int first, int added, const TChange &change);
    TLineChange Remember(TLineChange change, int type);
    bool DeletesSelection(long position, long length, int type) const;
    void SetKeyPress(char key);
    void PressChord(QKeyEvent *event);
    bool IsOneLineSelected() const; // or nothing
    void RemoveBlanks();
    bool IsBeforeText() const;
    void BreakBeforeText(QKeyEvent *event);

    void PrepareLooks();
    void Restyle();
    void StyleUpTo(int position);
    void StrikeOut(long from, const QByteArray &styles);
    void ApplyStyles();
    void FitGutter();
    void ColorLines(int first, int last);
    void ColorText(long from, long to, long color);
    int MarkerOf(const QColor &background);

    QList<TSynEditPlugin *> m_Plugins;
    QPointer<TSynCustomHighlighter> m_Highlighter;
    QByteArray m_Encoding = "UTF-8";
    bool m_bAllLoaded = true;
    int m_ReadingCount = 0;
    QString m_FontName;
    int m_FontSize = 10;
    int m_Height = INT_MAX;   // of the text before it is resized
    unsigned m_StruckOut = 0; // the styles, as bits
    // Up to m_StyledTo the text was coloured once. After edits that still holds from m_CheckedLine on
    // (counting from 0), if the lines before hand on what they did.
    long m_StyledTo = 0, m_CheckedLine = 0;
    TColor m_FontColor = clWindowText, m_Background = clWindow;
    QList<QColor> m_LineBackgrounds; // each has a marker of the same number
    char fLastKey = 0;
    bool fIsMouseEnter = false;
    bool m_bEditing = false, m_bReplacing = false, m_bLineNumbers = true;
    int m_PressedLine = 1; // beyond the last one when the mouse was below the text
    TChange m_Change;
    int m_ChangeCount = 0;      // by the present command
    bool m_bChanged = false;    // and not yet told
    TLineChanges m_LineChanges; // that undo and redo pass, in their order
    size_t m_DoneChanges = 0;   // the first ones of them
    TLineChanges m_SinceSaved;  // without those that were taken back
    // The line that the present command's last change has joined to the one before, and where.
    std::optional<std::pair<long, TLineChange>> m_Joined;
};
