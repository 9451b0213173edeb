#pragma once

#include "ide/project/FileChangeDetector.h"
#include "platform/controls/SynEdit.h"

class QTabWidget;
class QsciPrinter;

// One page of the main window's PageControl_Edit: the source editor together with the file that it shows.
// The page control owns the pages and is the only list of them. TEditorPages::OpenFileInPage opens one.
class TEditor : public TSynEdit {
    Q_OBJECT
public:
    // The new page is the active one. Null when its file cannot be read. A page that loads no file was never
    // saved. An empty font name, size or width gives the default.
    static TEditor *Create(QTabWidget *pages, const QString &caption, const QString &fileName, bool load,
                           const QString &fontName, int fontSize, int tabWidth);

    // Without a path, to the page's own file. False: the file and the page are as they were.
    [[nodiscard]] bool SaveToFile(const QString &path = {});
    // Keeps the caret and what is in view. Undo brings back what was typed and not saved. False when the file
    // cannot be read: the text is as it was.
    [[nodiscard]] bool LoadFromFile(const QString &path);
    // What leads from the lines of the page to those of its file, for what stands on them when the page goes.
    TLineChanges ChangesToFile();
    // Reads again what the IDE and its tools write. Undo does not bring the old text back, and a page that
    // was modified stays as it is.
    void Refresh();

    QString GetFileName() const { return m_asFileName; } // absolute; "Unit1" for a page without a file
    void SetFileName(const QString &fileName);
    // The file itself, by whatever links or letter case the name leads to it; "" while there is none.
    QString GetRealFile() const { return m_asRealFile; }
    // A name or a path. The tab shows the path's end, and a "*" before it while the page is modified.
    QString GetCaption() const { return m_asCaption; }
    void SetCaption(const QString &caption);
    void ShowCaption(); // anew, when the file may have gone or come back
    // Against the file: also when another program deleted it, or changed it and the user kept the page's
    // text.
    bool IsModified() const { return HasUnsavedEdits() || m_bTextKept || IsFileDeleted(); }
    bool HasUnsavedEdits() const { return isModified(); }
    bool IsFileDeleted() const; // another program deleted it

    // Nobody chose the file's name yet, so saving asks for one.
    bool IsNeverSaved() const { return m_bNeverSaved; }
    // Writes an empty file under the page's name. It goes when the page is saved under a chosen one.
    [[nodiscard]] bool CreatePlaceholder();
    void AdoptAsPlaceholder(); // the page's own file, which is one from an earlier day

    // The file holds a text that the page never held. One that is the page's own is no change.
    bool DetectFileChange();
    // The same, or undo took the text of others back that the file still holds: saving would replace it.
    bool DetectSaveConflict();
    bool TakeFileChange(); // the same, but once each time that somebody writes it
    void KeepText();       // the user does not want that of the file
    void ReportFileChangeAgain() { m_File.ReportAgain(); } // but does not replace it either

    void Undo() { undo(); }
    void Redo() { redo(); }
    void CopyToClipboard() { copy(); }
    void CutToClipboard() { cut(); }
    void PasteFromClipboard() { paste(); }
    void ClearSelection() { removeSelectedText(); }
    void SelectAll() { selectAll(); }
    bool CanUndo() const { return isUndoAvailable(); }
    bool CanRedo() const { return isRedoAvailable(); }
    bool CanCopy() const { return !SendScintilla(SCI_GETSELECTIONEMPTY); }
    bool CanCut() const { return CanCopy(); }

    QString GetLineText() const { return LineText(CaretY()); }
    QString GetSelText() const { return selectedText(); }
    void SetSelText(const QString &text); // nothing happens without a selection
    QString GetSelectedOrCaretWord() const;
    void GotoLine(int line) { SetCaretXY({1, line}); }

    bool Print(QsciPrinter &printer);

signals:
    void FileLeft(); // which stays behind: the page goes on with another one

private:
    explicit TEditor(QTabWidget *pages);
    void NoteFile(const QString &path, const TFileChangeDetector &file);

    QTabWidget *m_pPages;
    QString m_asFileName, m_asRealFile, m_asCaption, m_asPlaceholder;
    bool m_bNeverSaved = true;
    TFileChangeDetector m_File;
    bool m_bTextKept = false; // though the file holds another one
    int m_iFileReadings = 0;  // the ReadingCount of the text that the file holds
};
