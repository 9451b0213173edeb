#pragma once

#include "platform/LineChange.h"
#include "platform/controls/LineDifferences.h"
#include "platform/controls/SynEditPlugin.h"
#include "platform/controls/SynHighlighter.h"

#include <Qsci/qsciscintilla.h>

#include <functional>
#include <optional>

// A position in the text. Lines and characters are numbered from 1. A tab is one character.
struct TBufferCoord {
    int Char = 1, Line = 1;
    bool operator==(const TBufferCoord &) const = default;
};

enum TSynSearchOption {
    ssoMatchCase = 1,
    ssoWholeWord = 2,
    ssoBackwards = 4,
    ssoEntireScope = 8, // search the whole text or selection; otherwise, start at the caret
    ssoSelectedOnly = 16,
    ssoReplaceAll = 32, // find all hits; otherwise, only the next one
    ssoPrompt = 64      // for callers that ask before each replacement; the editor itself never asks
};
Q_DECLARE_FLAGS(TSynSearchOptions, TSynSearchOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TSynSearchOptions)

// A piece of text that a search has found. From and To are byte positions. SelectHit() moves the caret to
// "To", which is the end of the hit, or its start if the search went backwards. A forward search counts both
// positions from the end of the text, as negative numbers, so that they stay valid while the hits before them
// are being replaced.
struct TSynHit {
    long From = 0, To = 0;
};

struct TSynLineColors {
    QColor Foreground, Background;
    bool operator==(const TSynLineColors &) const = default;
};

// The source editor. Functions that begin with a lower-case letter, such as undo(), copy() and selectAll(),
// belong to QsciScintilla. They number lines and characters from 0, the functions of this class from 1.
class TSynEdit : public QsciScintilla {
    Q_OBJECT
public:
    explicit TSynEdit(QWidget *parent = nullptr);

    // The whole text. SetText() is not treated as an edit: it does not emit Changed(), does not inform the
    // plug-ins, and clears the undo history.
    QString Text() const;
    void SetText(const QString &text);
    int LineCount() const { return lines(); }
    QString LineText(int line) const; // without its line ending; "" if the line does not exist

    // Load and save a file. The file keeps its encoding, and each line keeps its line ending. "language" is
    // the user's language, which decides the code page of a file that is not UTF-8: see DecodeText(). A
    // function that returns false has not changed the text or the file.
    // If the editor already contains a text, LoadFromFile() only edits the lines that differ. Breakpoints and
    // bookmarks in the other lines move with them, and undo restores the old text.
    [[nodiscard]] bool LoadFromFile(const QString &path, unsigned language = 0);
    [[nodiscard]] bool SaveToFile(const QString &path);
    [[nodiscard]] bool SaveCopy(const QString &path); // does not mark the text as saved
    // Returns false if the text contains characters that do not exist in the file's encoding, or if the file
    // contained incomplete characters, which could not be loaded. Saving then changes the encoding to UTF-8.
    bool FitsEncoding() const { return EncodeForFile().has_value(); }
    QString Encoding() const { return m_Encoding; }
    // Returns how often LoadFromFile() has replaced an existing text. Undoing a reload decreases the number.
    int ReloadCount() const { return m_ReloadCount; }

    TBufferCoord CaretXY() const;
    // Moves the caret and scrolls to it. If the position is outside the text, the caret moves to the nearest
    // position inside.
    void SetCaretXY(TBufferCoord coord);
    int CaretX() const { return CaretXY().Char; }
    int CaretY() const { return CaretXY().Line; }
    bool InsertMode() const;
    // Returns true while an input method shows text that the user has not confirmed yet.
    bool IsComposing() const { return m_bComposing; }
    int TopLine() const;
    void SetTopLine(int line);
    int LineHeight() const; // in pixels

    bool CanPaste() const;
    // Replaces a function of QsciScintilla that writes past the end of its buffer for some column selections.
    QString selectedText() const;
    int SelLength() const;
    // Replaces the selected text. Inserts the text at the caret if nothing is selected.
    void SetSelText(const QString &text) { replaceSelectedText(text); }
    void ClearUndo();

    // Returns the hits in the order in which the search finds them. They never overlap.
    QList<TSynHit> FindHits(const QString &search, TSynSearchOptions options) const;
    void SelectHit(TSynHit hit);
    // Undo restores all replaced texts in one step.
    void ReplaceHits(const QList<TSynHit> &hits, const QString &replacement);
    // Selects the next hit. Returns false if there is none.
    bool Search(const QString &search, TSynSearchOptions options);

    QString WordAtCaret() const;
    // Returns the position of the character at a point of the editor. If the point is beyond the end of a
    // line, returns the position after its last character.
    TBufferCoord PixelsToRowColumn(const QPoint &point) const;
    QPoint RowColumnToPixels(TBufferCoord coord) const; // the upper left corner of the character
    // Return the start and the end of the C expression at a position, such as "port->flags.low": identifiers
    // that are connected by "." and "->". The end is the position after the last character.
    virtual TBufferCoord FullWordStartEx(TBufferCoord coord) const;
    virtual TBufferCoord FullWordEndEx(TBufferCoord coord) const;
    QString GetFullWordAtRowCol(TBufferCoord coord) const;
    // Returns true while the mouse is over the editor.
    bool IsMouseEnter() const { return fIsMouseEnter; }

    TSynCustomHighlighter *Highlighter() const { return m_Highlighter; }
    // The caller keeps the ownership of the highlighter. Pass null to turn off highlighting.
    void SetHighlighter(TSynCustomHighlighter *highlighter);
    // Returns the kind of token at a position; null if there is no token or no highlighter.
    const TSynHighlighterAttributes *AttributeAt(TBufferCoord coord) const;

    void SetFontName(const QString &name);
    void SetFontSize(int points);
    void SetFontColor(TColor color);
    void SetBackground(TColor color);
    void SetLineNumbers(bool show);
    void SetPopupMenu(QMenu *menu); // null: the editor's short standard menu

    // Called for every line that is painted. Returns the colours of the whole line, or nothing to keep its
    // normal colours.
    std::function<std::optional<TSynLineColors>(int line)> OnSpecialLineColors;
    // Repaints the editor, which calls the plug-ins and OnSpecialLineColors again.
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
    // Emitted once after each command that has edited the text. Loading a file into an empty editor is not an
    // edit. Use this signal instead of textChanged() and linesChanged(), which miss some edits.
    void Changed();
    // Emitted when lines have been inserted or deleted, but not if lines have only become longer or shorter.
    void LinesMoved(const TLineChange &change);
    void StatusChanged(); // the caret, the selection or the insert mode may have changed
    void GutterClicked(int line);
    void KeyPressed(int key, Qt::KeyboardModifiers modifiers); // emitted before the editor handles the key
    void KeyReleased();
    void MousePressed();
    void MouseReleased();
    void MouseMoved();

protected:
    void changeEvent(QEvent *event) override;
    // Returns the text in the file's encoding, or nothing if characters would be lost.
    std::optional<QByteArray> EncodeForFile() const;
    // Replaces the text by a new one, but only edits the lines that differ. Undo restores the old text in
    // one step.
    void ReplaceChangedLines(const QString &text);
    // Returns the line changes that lead from the current text back to the last loaded or saved text.
    TLineChanges ChangesToSaved() const;

    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;

private:
    friend class TSynEditPlugin;

    // Sends a message to Scintilla, the C++ library inside QsciScintilla that contains the actual editor.
    long Send(unsigned message, unsigned long first = 0, long second = 0) const;
    long PositionOf(TBufferCoord coord) const; // the byte position that Scintilla uses
    TBufferCoord CoordAt(long position) const;
    QByteArray Bytes(long from, long to) const;
    QString TextOf(long from, long to) const;

    // An edit that Scintilla has announced, but may not have made yet.
    struct TChange {
        enum TKind { None, Insertion, Deletion, SelectionDeletion, ColumnDeletion } Kind = None;
        long Position = 0;
        long Length = 0; // length of the whole text before the edit
        int LineCount = 0;
        int Type = 0; // flags of Scintilla that show, for example, whether undo makes the edit
    };
    void ReplaceLines(const TTextLines &lines, const TTextLines &newLines);
    void Edit(const std::function<void()> &command);
    void FinishCommand();
    void TextModified(long position, int type, long length);
    void ReportChange();
    void ReportMovedLines(int first, int added, const TChange &change);
    TLineChange RecordLineChange(TLineChange change, int type);
    bool DeletesSelection(long position, long length, int type) const;
    void SetKeyPress(char key);
    void PressChord(QKeyEvent *event);
    bool IsOneLineSelected() const; // also true if nothing is selected
    void RemoveBlanks();
    bool IsCaretBeforeText() const;
    void InsertLineAbove(QKeyEvent *event);
    void FinishComposing();
    bool HideComposedText();
    void FinishSelecting();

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
    int m_ReloadCount = 0;
    QString m_FontName;
    int m_FontSize = 10;
    int m_Height = INT_MAX;   // height of the viewport after it was last resized
    unsigned m_StruckOut = 0; // bit n is set if the text of style n is struck out
    // The text before the byte position m_StyledTo has been highlighted at least once. The lines from
    // m_CheckedLine (numbered from 0) on have not been edited since. They keep their colours, unless the
    // highlighter returns a new state for the line above them.
    long m_StyledTo = 0, m_CheckedLine = 0;
    TColor m_FontColor = clWindowText, m_Background = clWindow;
    QList<QColor> m_LineBackgrounds; // the index is the number of the Scintilla marker with this colour
    char fLastKey = 0;               // see TSynEditPlugin::GetKeyValue()
    bool fIsMouseEnter = false;
    bool m_bEditing = false, m_bReplacing = false, m_bLineNumbers = true;
    bool m_bComposing = false; // also true while HideComposedText() hides the text
    bool m_bComposedTextVisible = false;
    int m_PressedLine = 1; // line of the last mouse click; greater than LineCount() if it was below the text
    std::optional<QPointF> m_SelectingTo; // position of the mouse while its left button is pressed
    TChange m_Change;
    int m_ChangeCount = 0;   // edits made by the current command
    bool m_bChanged = false; // Changed() has not been emitted yet for the last edit
    // All line changes in the undo history, oldest first, and the number of changes that have not
    // been undone.
    TLineChanges m_LineChanges;
    size_t m_DoneChanges = 0;
    TLineChanges m_SinceSaved; // line changes since the text was loaded or saved, except undone changes
    // If the last edit of the current command has joined a line to the previous one: the position where they
    // were joined, and the change that removed the line.
    std::optional<std::pair<long, TLineChange>> m_Joined;
};
